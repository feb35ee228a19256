// A dialog with a title, a text and up to three buttons. A button first calls its function and then
// closes the dialog. Other taps don't close it.
#pragma once

#include <vector>

#include "module/sdk/ui/VQDialogBase.h"

class VQDialog : public VQDialogBase {
 public:
  struct Button {
    std::string_view text;
    std::function<void()> onClick;
  };
  VQDialog(std::string_view title, std::string_view message, const std::vector<Button>& buttons,
           Params params = {});
};
