/*
 * Plays the animations of a fish and draws it twice, first as a shadow and then normally. The
 * constructor starts the looping swim animation, and an event handler inserts the special one for
 * kinds that have it. The showFish() functions don't use this class, but put a plain skeleton into
 * a window.
 */
#include "module/kelpora/script/fish/FishBody.h"

#include <algorithm>

#include "engine/core/Log.h"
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
  // Only completed swim rounds are counted, so the special animation follows rounds 7, 14, 21 and
  // so on. Its own end restarts the loop. "die" matches neither branch, so nothing replaces the
  // death animation.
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
  // The offset is multiplied from the left, outside the fish's own rotation and flip.
  canvas.state.transform =
      Affine{.tx = kind.shadowOffset.x, .ty = kind.shadowOffset.y} * previousState.transform;
  canvas.state.tint = previousState.tint * kShadowColor;
  Skeleton::drawTree(canvas);
  // Without this the fish itself would be drawn dark and shifted too.
  canvas.state = previousState;
  Skeleton::drawTree(canvas);
}

void showFish(Node& parent, int kindId, Size size) {
  const FishKind* fish = tables().fish.getRecordById(kindId);
  if (fish) return showFish(parent, fish->name, size);
  // An id of 0 means no fish and isn't an error.
  if (kindId) logError("fish.json has no fish with the id %d", kindId);
}

void showFish(Node& parent, std::string_view fishName, Size size) {
  const FishKind* fish = tables().fish.getRecordByName(fishName);
  if (!fish) return logError("fish.json has no fish named %s", std::string(fishName).c_str());
  const Ref<Node> figure = make<Skeleton>(tables().resources.fishFigurePath(fish->figureName()));
  const Rect bounds = figure->getCascadeBoundingBox();  // including all its parts
  // The smaller ratio makes both sides fit: bounds of 400 x 200 in a size of 100 x 100 give 0.25.
  const float scale = std::min(size.width / bounds.width, size.height / bounds.height);
  figure->setScale(scale);
  figure->setPosition(bounds.center() * -scale);
  parent.addChild(figure);
}
