// A dialog with a turning wheel and a text, while something takes long.
#pragma once

#include "module/sdk/ui/VQDialogBase.h"

struct ProgressDialog : VQDialogBase {
  explicit ProgressDialog(std::string_view text = "提示", Params params = {});
};
