// A group of check boxes. At most one of them is checked.
#pragma once

#include "module/sdk/ui/VQCheckBox.h"

class VQRadioGroup : public VQViewGroup {
 public:
  VQCheckBox& addBox(Ref<VQCheckBox> box, int id);
  void check(int id);  // doesn't call the listener; if no box has this id, none is checked
  VQCheckBox* getCheckedView() const;
  // The listener is also called if the player taps the box that is already checked.
  void setOnCheckedChangeListener(std::function<void(int id)> listener) {
    onChange_ = std::move(listener);
  }

 private:
  std::function<void(int)> onChange_;
};
