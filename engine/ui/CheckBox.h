// A check box. A tap changes its state and calls onChange. setSelected() doesn't call it.
#pragma once

#include "engine/draw/Skin.h"
#include "engine/ui/Control.h"

class CheckBox : public Control {
 public:
  explicit CheckBox(std::string_view background = {}, std::string_view mark = {});

  // The mark is drawn over the background while selected.
  void setPictures(std::string_view background, std::string_view mark);
  void setSelected(bool isSelected) { isSelected_ = isSelected; }
  bool isSelected() const { return isSelected_; }
  std::function<void(bool isSelected)> onChange;

  std::string describeSelf() const override { return isSelected_ ? "on" : "off"; }

 protected:
  void handleClick() override;
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  Skin background_, mark_;
  bool isSelected_ = false;
};
