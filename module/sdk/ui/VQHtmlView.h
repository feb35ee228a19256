// A short text with marks, <font style="font-size:24px;color:#ffe9a8">like this</font>, that
// scrolls when it is long. <p> and <br> begin a line; marks that it does not know are left out.
#pragma once

#include "module/sdk/ui/VQScrollView.h"

class VQHtmlView : public VQScrollView {
 public:
  VQHtmlView(Size viewSize, std::string_view html);
};
