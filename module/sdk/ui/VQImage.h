// A view that shows a picture, and has its size. The anchor point is in the middle. Add animations
// and child nodes to getImage().
#pragma once

#include "engine/node/Sprite.h"
#include "module/sdk/ui/VQView.h"

class Animation;

class VQImage : public VQView {
 public:
  explicit VQImage(std::string_view image = {});  // a file, or a part of a sheet

  void setImage(std::string_view image);
  // Stretches the picture with 9-slice scaling. Without a size, the view keeps its current one.
  void setScale9(std::string_view image, Size size = {}, Rect capInsets = {});
  Sprite& getImage() const { return *sprite_; }
  void playAnimationForever(Ref<Animation> animation);

  // These change only the picture. The opacity of the view is applied in addition.
  void setOpacity(int opacity) { sprite_->setOpacity(opacity); }
  void setFlippedX(bool flipped) { sprite_->setFlippedX(flipped); }
  void setFlippedY(bool flipped) { sprite_->setFlippedY(flipped); }

  void setContentSize(Size size) override;  // stretches the picture
  void relayout() override;

 private:
  void setSprite(Ref<Sprite> sprite);

  Ref<Sprite> sprite_;
};
