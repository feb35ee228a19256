#include "module/kelpora/script/fish/FishBody.h"

#include "engine/draw/Canvas.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"

FishBody::FishBody(const FishKind& kind, double startFraction)
    : Skeleton(tables().resources.fishFigurePath(kind.figureName())), kind(kind) {
  setPosition(kind.imageOffset);
  setExtraScale(0);
  play("yourong", Play::Loop, 0, startFraction);
  if (std::ranges::count(SkeletonData::get(describeSelf())->animations, "special",
                         &SkeletonAnimation::name))
    repeatSpecialAnimation();
}

// Some kinds have a special animation. It is played after every few rounds of the normal
// one, "yourong" (swimming).
void FishBody::repeatSpecialAnimation() {
  on(Event::Complete, [this](const std::string& animation) {
    constexpr int kRoundsPerSpecial = 7;
    if (animation == "special")
      play("yourong", Play::Loop);
    else if (animation == "yourong" && ++normalRounds_ % kRoundsPerSpecial == 0)
      play("special", Play::Once);
  });
}

void FishBody::setExtraScale(float extraScale) {
  const float scale = kind.imageScale() + extraScale;
  setScale(kind.isFishFlipX ? -scale : scale, scale);
}

double FishBody::playDeath() {
  play("die", Play::Once);
  return SkeletonData::get(describeSelf())->animation("die").durationSeconds;
}

// The shadow is always below the fish on the screen, even if the fish is turned.
void FishBody::drawTree(Canvas& canvas) {
  constexpr Color kShadowColor{0, 0, 0, 51};
  const Canvas::State previousState = canvas.state;
  canvas.state.transform =
      Affine{.tx = kind.shadowOffset.x, .ty = kind.shadowOffset.y} * previousState.transform;
  canvas.state.tint = previousState.tint * kShadowColor;
  Skeleton::drawTree(canvas);
  canvas.state = previousState;
  Skeleton::drawTree(canvas);
}
