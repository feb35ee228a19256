// A button with a picture for each state and an optional text. If there is no picture for the
// pressed or disabled state, the normal one is dimmed. With both opacities 0 it is an invisible
// area that can be tapped.
#pragma once

#include <array>

#include "engine/draw/Skin.h"
#include "module/sdk/ui/VQLabel.h"
#include "module/sdk/ui/VQViewGroup.h"

class VQButton : public VQViewGroup {
 public:
  struct Images {
    std::string_view normal, highlight, disable;
    bool scale9 = false;  // 9-slice scaling, see Scale9.h
    Rect capInsets;       // the part that is stretched; by default the middle third
  };
  struct Params {
    Images images;
    Size viewSize;  // by default the size of the normal picture, or of the text without a picture
    std::string_view text;
    float fontSize = 24;
    Color color;
    int normalOpacity = 255, highlightOpacity = 200;
  };
  explicit VQButton(const Params& params);

  void setButtonImage(State state, std::string_view image);
  void setText(std::string_view text) { label_->setText(text); }
  VQLabel& getLabel() const { return *label_; }
  void setSelect(bool isSelected) { isSelected_ = isSelected; }  // looks pressed
  bool isSelect() const { return isSelected_; }

  void relayout() override;
  std::string describeSelf() const override { return label_->getText(); }

 protected:
  void draw(Canvas& canvas) override;

 private:
  std::array<Skin, 3> skins_;  // by state
  const bool usesScale9_;
  const Rect capInsets_;
  const int normalOpacity_, highlightOpacity_;
  Ref<VQLabel> label_;
  bool isSelected_ = false;
};
