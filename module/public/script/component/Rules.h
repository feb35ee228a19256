// The box that explains a feature: its rules, numbered, on a page that scrolls.
#pragma once

#include <string>
#include <string_view>
#include <vector>

void showRules(const std::vector<std::string>& lines, std::string_view title = "游戏规则");
