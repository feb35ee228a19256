// A check box with a text next to it.
#pragma once

#include <array>

#include "engine/draw/Skin.h"
#include "module/sdk/ui/VQLabel.h"
#include "module/sdk/ui/VQViewGroup.h"

class VQCheckBox : public VQViewGroup {
 public:
  struct Images {
    std::string_view on, off, pressedOn, pressedOff;
  };
  struct Params {
    Images images;
    VQLabel::Params label;
    bool on = false;  // only how it looks at first; isSelected() is false until it is changed
  };
  explicit VQCheckBox(const Params& params);

  bool isSelected() const { return isSelected_; }
  void setChecked(bool checked);  // doesn't call the listener
  void setOnCheckedChangeListener(std::function<void()> listener) {
    onChange_ = std::move(listener);
  }
  void setLabelOffset(float x);

  void relayout() override;
  std::string describeSelf() const override { return showsCheckedImage_ ? "on" : "off"; }

 protected:
  void draw(Canvas& canvas) override;

 private:
  std::array<Skin, 4> skins_;  // in the order of Images
  Ref<VQLabel> label_;
  float labelOffset_ = 0;
  bool isSelected_ = false, showsCheckedImage_;
  std::function<void()> onChange_;
};
