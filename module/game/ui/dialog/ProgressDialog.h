// Something takes a while: a wheel that turns, and what it is.
#pragma once

#include "module/sdk/ui/VQDialogBase.h"

struct ProgressDialog : VQDialogBase {
  explicit ProgressDialog(std::string_view text = "提示", Params params = {});
};
