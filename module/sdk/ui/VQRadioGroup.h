// Check boxes of which at most one is on.
#pragma once

#include "module/sdk/ui/VQCheckBox.h"

class VQRadioGroup : public VQViewGroup {
 public:
  // A box is known by its id.
  VQCheckBox& addBox(Ref<VQCheckBox> box, int id);
  void check(int id);  // does not tell; an id that no box has leaves none checked
  VQCheckBox* getCheckedView() const;
  // A tap on the box that is on leaves it on, and tells too.
  void setOnCheckedChangeListener(std::function<void(int id)> listener) {
    onChange_ = std::move(listener);
  }

 private:
  std::function<void(int)> onChange_;
};
