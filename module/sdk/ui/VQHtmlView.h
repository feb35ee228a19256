// Shows a short HTML text: paragraphs, and colours with <font style="color:#ffe9a8">. A long text
// can be scrolled.
#pragma once

#include <string>

#include "module/sdk/ui/VQScrollView.h"

class VQHtmlView : public VQScrollView {
 public:
  VQHtmlView(Size viewSize, const std::string& html);
};
