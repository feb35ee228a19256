// A window with the rules of a feature, as a numbered list that scrolls. A line that ends with "："
// is a heading.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class Node;

constexpr const char* kRulesTitle = "游戏规则";
void showRules(const std::vector<std::string>& lines, std::string_view title = kRulesTitle);
void fillRules(Node& window, const std::vector<std::string>& lines, std::string_view title);
