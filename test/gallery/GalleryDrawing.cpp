/*
 * Shows four ways to cut a picture: by a rectangle, by the shape of another picture, by the
 * inverse of such a shape, and by a shape with an alpha threshold. Each sample is built completely
 * and hung into its own box.
 */
#include "engine/node/Clip.h"
#include "engine/ui/Widgets.h"
#include "test/gallery/Gallery.h"

namespace {

Ref<Sprite> spriteAt(std::string_view picture, Vec2 position, float scale = 1) {
  auto sprite = make<Sprite>(picture);
  sprite->setPosition(position);
  sprite->setScale(scale);
  return sprite;
}

}  // namespace

void fillClips(Node& page) {
  auto clip = make<ClipNode>(Size{200, 120});
  clip->addChild(spriteAt("wheel.png", {100, 60}));
  // addChild returns the added node, so this moves the clip within the box and not the box.
  page.child("Box_clip").addChild(clip).setPosition(20, 20);

  auto star = make<StencilNode>(spriteAt("star.png", {120, 80}, 2));
  star->addChild(spriteAt("wheel.png", {120, 80}, 0.5f));
  page.child("Box_stencil").addChild(star);

  // A dark overlay with a hole.
  auto& scene = page.child("Box_hole");
  // Added before the overlay, so that the fish lies under it and shows through the hole.
  scene.addChild(spriteAt("fish_1.png", {120, 80}));
  auto hole = make<StencilNode>(spriteAt("coin.png", {150, 90}, 1.2f));
  hole->setInverted(true);
  auto dark = make<Panel>(Size{240, 160});
  dark->setFill({0, 0, 0, 200});
  hole->addChild(dark);
  scene.addChild(hole);

  // The stencil is only the middle of the light, which is opaque enough.
  auto lightMiddle = make<StencilNode>(spriteAt("light.png", {120, 80}, 0.4f));
  lightMiddle->setAlphaThreshold(0.5f);
  lightMiddle->addChild(spriteAt("wheel.png", {120, 80}, 0.5f));
  page.child("Box_threshold").addChild(lightMiddle);
}
