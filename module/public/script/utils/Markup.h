// Texts of the server, in which tags give parts a colour or a size of their own:
//   恭喜<font fontcolor=#ff3000>小渔夫</font>捕获黄金鲨！
#pragma once

#include <string>
#include <string_view>

#include "engine/ui/RichText.h"

void addMarkup(RichText& label, std::string_view text, const RichText::Style& style);
// In place of what it said before.
void setMarkup(RichText& label, std::string_view text, const RichText::Style& style);

// "#ff3000" or "ff3000".
Color markupColor(const std::string& text, Color otherwise);
