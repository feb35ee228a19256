// A view as large as its picture, centred on its position. Frame animations, skeletons and whatever
// else belongs to the picture go on getImage().
#pragma once

#include "engine/draw/Sprite.h"
#include "module/sdk/ui/VQView.h"

class Animation;

class VQImage : public VQView {
 public:
  explicit VQImage(std::string_view image = {});  // a file or a frame of a sheet

  void setImage(std::string_view image);
  // Stretched while its edges keep their shape: to that size, else to the one that the view has.
  void setScale9(std::string_view image, Size size = {}, Rect capInsets = {});
  Sprite& getImage() const { return *sprite_; }
  void playAnimationForever(Ref<Animation> animation);

  // These are for the picture alone; a fade of the view goes on top of its opacity.
  void setOpacity(int opacity) { sprite_->setOpacity(opacity); }
  void setFlippedX(bool flipped) { sprite_->setFlippedX(flipped); }
  void setFlippedY(bool flipped) { sprite_->setFlippedY(flipped); }

  void setContentSize(Size size) override;  // stretches the picture
  void relayout() override;

 private:
  void show(Ref<Sprite> sprite);

  Ref<Sprite> sprite_;
};
