// The box that explains a feature: its rules, numbered, on a page that scrolls.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class Node;

constexpr const char* kRulesTitle = "游戏规则";
void showRules(const std::vector<std::string>& lines, std::string_view title = kRulesTitle);
void fillRules(Node& box, const std::vector<std::string>& lines, std::string_view title);
