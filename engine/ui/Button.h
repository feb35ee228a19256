// A button: up to three pictures and a caption.
#pragma once

#include "engine/draw/Skin.h"
#include "engine/node/Label.h"
#include "engine/ui/Control.h"

class Button : public Control {
 public:
  explicit Button(std::string_view normalPicture = {}, std::string_view pressedPicture = {},
                  std::string_view disabledPicture = {});

  // Without a pressed picture, the normal one is used. Without a disabled one, the normal one is
  // drawn in grey. The button is as large as the normal picture, unless setContentSize() is called.
  void setPictures(std::string_view normalPicture, std::string_view pressedPicture = {},
                   std::string_view disabledPicture = {});
  void setStretchedArea(Rect area);
  void setText(std::string_view text) { caption_->setText(text); }
  const std::string& getText() const { return caption_->getText(); }
  Label& caption() { return *caption_; }  // its font, colour, outline; centred unless moved
  void setContentSize(Size size) override;

  std::string describeSelf() const override { return getText(); }

 protected:
  bool isDrawnGrey() const override { return !isBright() && !disabledSkin_; }
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  void resize(Size size);

  Skin normalSkin_, pressedSkin_, disabledSkin_;
  Ref<Label> caption_;
  bool hasFixedSize_ = false;
};
