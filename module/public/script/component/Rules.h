// A window with the rules of a feature, as a numbered list that scrolls. A line that ends with "："
// is a heading.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class Node;

constexpr const char* kRulesTitle = "游戏规则";
enum class MaskTap { Ignored, Closes };  // a tap next to the window
void showRules(const std::vector<std::string>& lines, std::string_view title = kRulesTitle,
               MaskTap maskTap = MaskTap::Ignored);
void fillRules(Node& window, const std::vector<std::string>& lines, std::string_view title);
