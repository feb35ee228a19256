#include "module/kelpora/script/fish/FishBody.h"

#include "engine/draw/Canvas.h"
#include "module/kelpora/script/data/Tables.h"

FishBody::FishBody(const FishKind& kind, Vec2 place, double from)
    : Skeleton(tables().resources.fishFigure(kind.figureName())), kind(kind), place(place) {
  setPosition(place + kind.imageOffset);
  grow(0);
  play("yourong", Play::Loop, 0, from);
}

void FishBody::grow(float more) {
  const float scale = kind.imageScale() + more;
  setScale(kind.isFishFlipX ? -scale : scale, scale);
}

double FishBody::die() {
  play("die", Play::Once);
  return SkeletonData::get(describeSelf())->movement("die").seconds;
}

// Light falls from above, however the fish lies.
void FishBody::drawTree(Canvas& canvas) {
  constexpr Color kShadow{0, 0, 0, 51};
  const Canvas::State own = canvas.state;
  canvas.state.map = Affine{.tx = kind.shadowOffset.x, .ty = kind.shadowOffset.y} * own.map;
  canvas.state.tint = own.tint * kShadow;
  Skeleton::drawTree(canvas);
  canvas.state = own;
  Skeleton::drawTree(canvas);
}
