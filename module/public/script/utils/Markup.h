// Shows texts from the server that contain tags for colours and font sizes:
//   恭喜<font fontcolor=#ff3000>小渔夫</font>捕获黄金鲨！
#pragma once

#include <string>
#include <string_view>

#include "engine/ui/RichText.h"

void addMarkup(RichText& label, std::string_view text, const RichText::Style& style);
// The same, but replaces the previous text.
void setMarkup(RichText& label, std::string_view text, const RichText::Style& style);

// "#ff3000" or "ff3000".
Color markupColor(const std::string& text, Color fallback);
