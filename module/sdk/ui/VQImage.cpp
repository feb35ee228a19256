/*
 * Shows one sprite, centred in a view that takes over its size. Both ways of setting a picture end
 * in setSprite(), which replaces the old sprite.
 */
#include "module/sdk/ui/VQImage.h"

#include "engine/node/Actions.h"
#include "engine/node/Animation.h"
#include "module/sdk/ui/Scale9.h"

VQImage::VQImage(std::string_view image) {
  setAnchorPoint({0.5f, 0.5f});
  setImage(image);
}

void VQImage::setImage(std::string_view image) { setSprite(make<Sprite>(image)); }

void VQImage::setScale9(std::string_view image, Size size, Rect capInsets) {
  // Without a size the current one is kept, and if that is empty too, the sprite's own.
  if (size.empty()) size = getContentSize();
  auto sprite = make<Sprite>(image, size);
  sprite->setStretchedArea(stretchedArea(image, capInsets));
  if (!size.empty()) sprite->setContentSize(size);
  setSprite(sprite);
}

void VQImage::setSprite(Ref<Sprite> sprite) {
  if (sprite_) removeChild(*sprite_);
  sprite_ = sprite;
  addChild(sprite);
  VQView::setContentSize(sprite->getContentSize());
  relayout();
}

void VQImage::playAnimationForever(Ref<Animation> animation) {
  // The action runs on the current sprite, so a picture set later doesn't have it.
  sprite_->runAction(repeatForever(animate(std::move(animation))));
}

void VQImage::setContentSize(Size size) {
  sprite_->setContentSize(size);
  VQView::setContentSize(size);
}

void VQImage::relayout() {
  sprite_->setPosition(getContentSize().width / 2, getContentSize().height / 2);
}
