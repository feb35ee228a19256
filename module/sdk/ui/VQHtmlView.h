// A short text of paragraphs, in which <font style="color:#ffe9a8"> gives a part a colour of its
// own. It scrolls when it is long.
#pragma once

#include <string>

#include "module/sdk/ui/VQScrollView.h"

class VQHtmlView : public VQScrollView {
 public:
  VQHtmlView(Size viewSize, const std::string& html);
};
