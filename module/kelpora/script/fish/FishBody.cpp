#include "module/kelpora/script/fish/FishBody.h"

#include "engine/draw/Canvas.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"

FishBody::FishBody(const FishKind& kind, double from)
    : Skeleton(tables().resources.fishFigure(kind.figureName())), kind(kind) {
  setPosition(kind.imageOffset);
  grow(0);
  play("yourong", Play::Loop, 0, from);
  if (std::ranges::count(SkeletonData::get(describeSelf())->movements, "special",
                         &SkeletonAnimation::name))
    showOff();
}

// Some kinds have a special animation. It is played after every few rounds of the normal one.
void FishBody::showOff() {
  on(Event::Complete, [this](const std::string& movement) {
    constexpr int kBeats = 7;
    if (movement == "special")
      play("yourong", Play::Loop);
    else if (movement == "yourong" && ++beats_ % kBeats == 0)
      play("special", Play::Once);
  });
}

void FishBody::grow(float more) {
  const float scale = kind.imageScale() + more;
  setScale(kind.isFishFlipX ? -scale : scale, scale);
}

double FishBody::die() {
  play("die", Play::Once);
  return SkeletonData::get(describeSelf())->movement("die").seconds;
}

// The shadow is always below the fish on the screen, even if the fish is turned.
void FishBody::drawTree(Canvas& canvas) {
  constexpr Color kShadow{0, 0, 0, 51};
  const Canvas::State before = canvas.state;
  canvas.state.transform =
      Affine{.tx = kind.shadowOffset.x, .ty = kind.shadowOffset.y} * before.transform;
  canvas.state.tint = before.tint * kShadow;
  Skeleton::drawTree(canvas);
  canvas.state = before;
  Skeleton::drawTree(canvas);
}
