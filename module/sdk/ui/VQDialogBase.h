// The base class of dialogs. A dialog dims the scene and blocks its touches. A tap outside of the
// dialog's content closes it, and so can the back key. Only the newest key listener gets a key.
#pragma once

#include "module/sdk/ui/VQViewGroup.h"

class VQDialogBase : public VQViewGroup {
 public:
  struct Params {
    bool mask = true;          // dims the scene
    bool backKey = false;      // handles the back key
    bool backKeyClose = true;  // the back key closes the dialog; if false, it does nothing
    std::function<void()> onDismissListener;
  };
  explicit VQDialogBase(Params params);

  void show(Node& root, int zOrder = 0);  // `root` is a scene, or a group that fills one
  void dismiss(bool silent = false);      // if silent, the listener isn't called
  bool isShowing() const { return getParent(); }
  void setCanceledOnTouchOutside(bool canceled) { canceledOnTouchOutside_ = canceled; }

 private:
  const Params params_;
  bool canceledOnTouchOutside_ = true;
};
