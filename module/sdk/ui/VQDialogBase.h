// A dialog over a scene. It dims what lies beneath and keeps every touch from it. A tap that
// nothing in it takes closes it, and so may the back key, which the newest of all who listen hears
// alone.
#pragma once

#include "module/sdk/ui/VQViewGroup.h"

class VQDialogBase : public VQViewGroup {
 public:
  struct Params {
    bool mask = true;          // it dims
    bool backKey = false;      // it hears the back key
    bool backKeyClose = true;  // and closes then
    std::function<void()> onDismissListener;
  };
  explicit VQDialogBase(Params params);

  void show(Node& root, int z = 0);   // in a scene, or in a group that fills one
  void dismiss(bool silent = false);  // silent: the listener is not told
  bool isShowing() const { return getParent(); }
  void setCanceledOnTouchOutside(bool canceled) { canceledOnTouchOutside_ = canceled; }

 private:
  const Params params_;
  bool canceledOnTouchOutside_ = true;
};
