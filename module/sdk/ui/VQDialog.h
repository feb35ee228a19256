// A dialog of a title, a text and up to three buttons, one below the other. A button acts first and
// closes the dialog then.
#pragma once

#include <vector>

#include "module/sdk/ui/VQDialogBase.h"

class VQDialog : public VQDialogBase {
 public:
  struct Button {
    std::string_view text;
    std::function<void()> act;
  };
  VQDialog(std::string_view title, std::string_view message, const std::vector<Button>& buttons,
           Params params = {});
};
