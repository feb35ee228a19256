#include "engine/draw/Clip.h"
#include "engine/ui/Widgets.h"
#include "test/gallery/Gallery.h"

namespace {

Ref<Sprite> at(std::string_view picture, Vec2 place, float scale = 1) {
  auto sprite = make<Sprite>(picture);
  sprite->setPosition(place);
  sprite->setScale(scale);
  return sprite;
}

}  // namespace

void fillClips(Node& page) {
  auto window = make<ClipNode>(Size{200, 120});
  window->addChild(at("wheel.png", {100, 60}));
  page.child("Box_clip").addChild(window).setPosition(20, 20);

  auto star = make<StencilNode>(at("star.png", {120, 80}, 2));
  star->addChild(at("wheel.png", {120, 80}, 0.5f));
  page.child("Box_stencil").addChild(star);

  // A dark overlay with a hole.
  auto& scene = page.child("Box_hole");
  scene.addChild(at("fish_1.png", {120, 80}));
  auto hole = make<StencilNode>(at("coin.png", {150, 90}, 1.2f));
  hole->setInverted(true);
  auto dark = make<Panel>(Size{240, 160});
  dark->setFill({0, 0, 0, 200});
  hole->addChild(dark);
  scene.addChild(hole);

  // The stencil is only the middle of the light, which is opaque enough.
  auto strong = make<StencilNode>(at("light.png", {120, 80}, 0.4f));
  strong->setAlphaThreshold(0.5f);
  strong->addChild(at("wheel.png", {120, 80}, 0.5f));
  page.child("Box_threshold").addChild(strong);
}
