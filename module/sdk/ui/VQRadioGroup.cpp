/*
 * Keeps the boxes of a group exclusive by comparing their tags with the chosen id. A tap runs the
 * same check() as a call from code, and then also tells the listener.
 */
#include "module/sdk/ui/VQRadioGroup.h"

#include "engine/ui/Control.h"

VQCheckBox& VQRadioGroup::addBox(Ref<VQCheckBox> box, int id) {
  VQCheckBox& addedBox = addView(std::move(box), 0, id);
  addedBox.setOnCheckedChangeListener([this, id] {
    check(id);
    callIfSet(onChange_, id);
  });
  return addedBox;
}

void VQRadioGroup::check(int id) {
  for (auto& child : getChildren())
    if (auto* box = dynamic_cast<VQCheckBox*>(child.get())) box->setChecked(box->getTag() == id);
}

VQCheckBox* VQRadioGroup::getCheckedView() const {
  for (auto& child : getChildren())
    if (auto* box = dynamic_cast<VQCheckBox*>(child.get()); box && box->isSelected()) return box;
  return nullptr;
}
