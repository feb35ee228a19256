/*
 * Derives the place of a fish from the room's clock and draws its effects and its end. swim()
 * turns the time since startsAt_ into a point of the path, lets turnTo() rotate or mirror the
 * fish, and returns false once it has left. freeze() and stun() both go through stop(), which
 * delays the path by moving startsAt_. Tints, pauses and hit shapes go through members_, which has
 * one entry even for a single fish. flee(), die() and spiralInto() first remove the effects, then
 * animate the node until it removes itself.
 */
#include "module/kelpora/script/fish/Fish.h"

#include <algorithm>
#include <cmath>

#include "engine/core/PathPoint.h"
#include "engine/node/Actions.h"
#include "engine/node/Particles.h"
#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/fish/FishBadge.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/Shake.h"

namespace {

constexpr int kHitTintTag = 1;  // of the action that tints a hit fish
constexpr int kBossRank = 2;
constexpr Color kHurtColor{255, 100, 100};
constexpr float kTurnSpeed = 8;  // per second; a half turn is 2

bool canBeMirrored(const FishKind& kind) {
  return kind.orientation == FishKind::Orientation::free ||
         kind.orientation == FishKind::Orientation::level;
}

// The place of a member in a formation that swims to the right, and the disc below the member.
struct MemberPlace {
  Vec2 offset;
  std::string discFigure;
};

MemberPlace memberPlace(int formationId, size_t memberIndex) {
  const Value &formations = tables().formations,
              &formationRecord = formations[std::to_string(formationId)];
  // A formation without a place for this member borrows the one of formation "0". The disc still
  // comes from its own record.
  const Value& point =
      (formationRecord["places"][memberIndex] ? formationRecord
                                              : formations["0"])["places"][memberIndex];
  return {{float(point[0].toDouble()), float(point[1].toDouble())},
          formationRecord["discs"][memberIndex].toText()};
}

// How much a bubble fish grows with its multiplier, in addition to the scale of its kind.
float growthOf(int64_t multiplier) {
  constexpr struct {
    int minMultiplier, multiplierStep;
    float growthPerStep;
  } kGrowthBands[] = {
      {60, 10, 0.036f}, {100, 5, 0.018f}, {120, 5, 0.0072f}, {180, 5, 0.0036f}, {250, 10, 0.0036f}};
  // Adds up the bands that the multiplier has passed, in whole steps only. For 125: 4 steps of
  // 0.036, 4 of 0.018 and 1 of 0.0072 give 0.2232. For 69 the division gives 0 steps, so no
  // growth.
  float growth = 0;
  for (size_t i = 0; i < std::size(kGrowthBands) && multiplier > kGrowthBands[i].minMultiplier;
       ++i) {
    const int64_t bandEnd = i + 1 < std::size(kGrowthBands)
                                ? std::min<int64_t>(multiplier, kGrowthBands[i + 1].minMultiplier)
                                : multiplier;
    growth += float((bandEnd - kGrowthBands[i].minMultiplier) / kGrowthBands[i].multiplierStep) *
              kGrowthBands[i].growthPerStep;
  }
  return growth;
}

void addSkeleton(Node& parent, const std::string& figureName, Vec2 position, Vec2 scale = {1, 1}) {
  auto& skeleton = parent.addChild(make<Skeleton>(tables().resources.figurePath(figureName)));
  skeleton.setPosition(position);
  skeleton.setScale(scale.x, scale.y);
  skeleton.play();
}

}  // namespace

// The kind and the path must not be null and must outlive the fish, which keeps a reference and a
// pointer to them.
Fish::Fish(Room& room, const NewFish& newFish)
    : id(newFish.id),
      kind(*newFish.kind),
      type(newFish.type),
      prizeItemId(newFish.prizeItemId),
      isFormation(newFish.members.size() > 1),
      isSummoned(newFish.isSummoned),
      room_(room),
      path_(newFish.path),
      pathOffset_(newFish.pathOffset),
      startsAt_(newFish.startsAt),
      wasBossSignShown_(newFish.kind->rank < kBossRank) {
  const float backFigureScale = kind.size.width * 1.5f / 200;
  if (!kind.backFigure.empty())
    addSkeleton(*this, kind.backFigure, kind.backFigurePos, {backFigureScale, backFigureScale});
  // Without a list, the fish itself is the only member. A list of one is no formation either, but
  // its entry decides the body.
  if (newFish.members.empty()) addMember(kind, {}, "");
  for (size_t i = 0; i < newFish.members.size(); ++i) {
    const MemberPlace place = isFormation ? memberPlace(newFish.formationId, i) : MemberPlace{};
    addMember(*newFish.members[i].second, place.offset, place.discFigure);
  }
  if (!kind.frontFigure.empty()) addSkeleton(*this, kind.frontFigure, {0, -kind.size.height / 2});
  if (!kind.particle.file.empty()) {
    auto& sparks = addChild(make<Particles>("game/animation/" + kind.particle.file + ".plist"));
    sparks.setPosition(kind.particle.pos);
    sparks.setScale(kind.particle.scale);
  }
  if (kind.sign.itemId || kind.sign.bubblePos || !kind.sign.figure.empty() || kind.hasCoinCounter)
    badge_ = &addChild(make<FishBadge>(kind));
  if (newFish.multiplier) setMultiplier(newFish.multiplier);
  if (newFish.coinCounterValue) addToCoinCounter(newFish.coinCounterValue);

  // A fish whose path is already over when it is created would be reported as gone by the first
  // swim(). This lets it stay while it is in sight.
  swimsPastEnd_ = room.clock.now() - startsAt_ >= path_->duration();
  // Needs the members, halfLength_ and the badge, so it follows them. The check below needs the
  // position it sets.
  swim();
  if (isInField(0)) {  // a fish that starts on the screen fades in
    setOpacity(0);
    runAction(fadeIn(0.3));
  }
}

void Fish::addMember(const FishKind& kind, Vec2 offset, const std::string& discFigure) {
  Node& node = isFormation ? addChild(make<Node>()) : *this;
  if (isFormation) node.setPosition(offset);
  if (!discFigure.empty()) addSkeleton(node, discFigure, kind.discOffset);
  // Spreads the animations so that fish don't move in step, yet the same id gives the same start.
  // For id 5 the first member starts at 0.85, the second at 0.08.
  const double animationStartFraction =
      double((id * 37 + int64_t(members_.size()) * 23) % 100) / 100;
  members_.push_back({node, node.addChild(make<FishBody>(kind, animationStartFraction)), offset});
  // The farthest reach from the middle: a member 100 wide at offset -150 gives 200.
  halfLength_ = std::max(halfLength_, std::abs(offset.x) + kind.size.width / 2);
}

// --- Position ---

void Fish::adjustSwumSeconds(double swumSeconds) {
  constexpr double kMaxMessageDelay = 0.5;
  const double startsAt = room_.clock.now() - swumSeconds;
  // At clock 100 with 12 seconds swum, the start is 88. A stored 88.3 is kept, a stored 89 is
  // replaced.
  if (std::abs(startsAt - startsAt_) > kMaxMessageDelay) startsAt_ = startsAt;
}

bool Fish::isStopped() const { return room_.clock.now() - startsAt_ < stopPathTimeOnServer_; }

// The fish has swum on here since the server stopped it. It doesn't move back. Instead it stands
// still for longer.
void Fish::stop(double stoppedAt, double continuesAt) {
  // While it is stopped, another stop can only prolong the pause; the place where it stands is
  // kept.
  if (!isStopped()) {
    stopPathTimeOnScreen_ = std::max(room_.clock.now() - startsAt_, stopPathTimeOnScreen_);
    stopPathTimeOnServer_ = stoppedAt - startsAt_;
  }
  // Started at 100, stopped by the server at 105 until 110, told here at 106: the start becomes
  // 105. At 110 the path time is 5 again, and the fish, drawn at 6, moves on at 111.
  startsAt_ = std::max(startsAt_, continuesAt - stopPathTimeOnServer_);
}

bool Fish::swim() {
  const double now = room_.clock.now();
  if (marks_[Mark::Ice] && now >= iceEndsAt_) thaw();
  if (marks_[Mark::Stunned] && now >= stunEndsAt_) setMark(Mark::Stunned, false);
  // Holds the fish where it stood on the screen until the path time has caught up.
  const double pathTime = std::max(now - startsAt_, stopPathTimeOnScreen_);
  const PathPoint pathPoint = path_->pointAt(pathTime);
  setPosition(room_.fieldView.flipForOwnSeat(pathPoint.position + pathOffset_));
  turnTo(room_.fieldView.flipAngleForOwnSeat(pathPoint.heading));
  if (isInField(halfLength_)) hasBeenInView_ = true;
  // A negative margin shrinks the field, so the sign waits until the full length is inside.
  if (!wasBossSignShown_ && isInField(-halfLength_)) {
    wasBossSignShown_ = true;
    badge().showBossSign();
  }
  return pathTime < path_->duration() || (swimsPastEnd_ && isInField(halfLength_));
}

bool Fish::isInField(float margin) const {
  const auto [x, y] = getPosition();
  return x >= -margin && x <= FieldView::kFieldSize.width + margin && y >= -margin &&
         y <= FieldView::kFieldSize.height + margin;
}

// Mirrors the fish if it swims to the left, so that it is never upside down. The members of a
// formation are mirrored at their places. If they always stay upright, their places turn around the
// middle.
void Fish::turnTo(float heading) {
  // The remainder brings the heading to -180 to 180, so 350 counts as -10. Straight up or down
  // isn't left.
  const bool swimsLeft = std::abs(std::remainder(heading, 360.f)) > 90;
  const float targetFacing = swimsLeft && canBeMirrored(kind) ? -1 : 1;
  const double now = room_.clock.now();
  // A facing of 0 means that it was never set, and it then takes its target at once. Later a
  // change from 1 to -1 takes a quarter of a second. A clock that goes back counts as no time.
  const float maxFacingChange =
      facing_ ? std::max(float(now - facingUpdatedAt_), 0.f) * kTurnSpeed : 2;
  facingUpdatedAt_ = now;
  const bool turnsWithPath = kind.orientation == FishKind::Orientation::free;
  if (turnsWithPath) setRotation(-heading);
  if (isFormation && kind.orientation == FishKind::Orientation::upright)
    for (const Member& member : members_)
      member.node.setPosition(Vec2::fromAngle(heading) * member.offset.x +
                              Vec2::fromAngle(heading + 90) * member.offset.y);
  // Only the mirroring may be skipped here. Rotation and places follow the heading on every call,
  // so they come before.
  if (facing_ == targetFacing) return;
  if (badge_ && (facing_ < 0) != (targetFacing < 0)) badge_->setMirrored(targetFacing < 0);
  facing_ = facing_ ? std::clamp(targetFacing, facing_ - maxFacingChange, facing_ + maxFacingChange)
                    : targetFacing;
  // Never thinner than a tenth: a scale of 0 would leave the transform without an inverse, which
  // isTouchedAt() needs.
  const float mirrorScale = std::copysign(std::max(std::abs(facing_), 0.1f), facing_);
  if (!turnsWithPath) return setScale(mirrorScale, 1);
  // A fish that is rotated with its path would be upside down at 180 degrees, so it is mirrored in
  // height, not in width.
  for (const Member& member : members_) member.node.setScale(1, mirrorScale);
}

void Fish::moveTo(Vec2 position) {
  // The offset is added to the path before the flip for the own seat, so the difference is taken
  // in flipped points.
  pathOffset_ +=
      room_.fieldView.flipForOwnSeat(position) - room_.fieldView.flipForOwnSeat(getPosition());
  swimsPastEnd_ = true;
  setPosition(position);
}

void Fish::shiftTimes(double seconds) {
  // The two stop times are missing here because they count from the start of the path, not on the
  // clock.
  for (double* time : {&startsAt_, &iceEndsAt_, &stunEndsAt_, &facingUpdatedAt_}) *time += seconds;
}

// --- Aiming ---

Vec2 Fish::aimPoint() const {
  return isFormation ? getPosition() : transformToParent().apply(kind.aimPoint);
}

bool Fish::isTouchedAt(Vec2 point) const {
  const Vec2 localPoint = transformToParent().inverted().apply(point);
  return std::ranges::any_of(members_, [&](const Member& member) {
    return member.body.kind.touchCircles().touches(positionOf(member), 0, localPoint);
  });
}

std::vector<Shape> Fish::hitShapes() const {
  std::vector<Shape> shapes;
  for (const Member& member : members_)
    for (Shape shape : member.body.kind.hitShapes) {
      for (Vec2& corner : shape.points) corner += positionOf(member);
      shapes.push_back(std::move(shape));
    }
  return shapes;
}

// --- Hits and effects ---

void Fish::tint(Color color) {
  for (const Member& member : members_) member.body.setColor(color);
}

void Fish::showHit() {
  // Further hits during the tint don't restart it, so under steady fire the color still returns.
  if (getActionByTag(kHitTintTag)) return;
  tint(kHurtColor);
  runAction(sequence(wait(0.2), call([this] { tint({}); })), kHitTintTag);
}

void Fish::addToCoinCounter(int64_t coins) {
  if (badge_ && kind.hasCoinCounter) badge_->addGatheredCoins(coins);
}

void Fish::raiseCoinCounterTo(int64_t coins) {
  if (badge_ && kind.hasCoinCounter) badge_->raiseGatheredCoinsTo(coins);
}

FishBadge& Fish::badge() {
  if (!badge_) {
    badge_ = &addChild(make<FishBadge>(kind));
    // turnTo() tells the badge only about changes of side, so a badge added later must be given
    // the present one.
    badge_->setMirrored(facing_ < 0);
  }
  return *badge_;
}

void Fish::setMultiplier(int64_t multiplier) {
  badge().setMultiplier(multiplier);
  for (const Member& member : members_) member.body.setExtraScale(growthOf(multiplier));
}

void Fish::freeze(double frozenAt, double thawsAt) {
  stop(frozenAt, thawsAt);
  // A shorter freeze must not end a longer one.
  iceEndsAt_ = std::max(iceEndsAt_, thawsAt);
  setMark(Mark::Ice);
  for (const Member& member : members_) member.body.setPaused(true);
}

void Fish::thaw() {
  setMark(Mark::Ice, false);
  for (const Member& member : members_) member.body.setPaused(false);
}

void Fish::stun(double seconds) {
  const double now = room_.clock.now();
  stop(now, now + seconds);
  stunEndsAt_ = now + seconds;
  swimsPastEnd_ = true;
  setMark(Mark::Stunned);
}

void Fish::setMark(Mark mark, bool isOn) {
  Node*& markNode = marks_[mark];
  // A null node means that the mark is off. Setting the same state twice does nothing, so marks
  // don't pile up and thaw() may be called without ice.
  if (isOn == (markNode != nullptr)) return;
  if (!isOn) return std::exchange(markNode, nullptr)->removeFromParent();
  markNode = &addChild(make<Node>(), 1);
  for (const Member& member : members_) {
    const FishKind& kind = member.body.kind;
    const Vec2 position = positionOf(member) + member.body.getPosition();
    const Vec2 markScale{kind.markScale, kind.markScale};
    const float starsScale = std::min(kind.size.width / 150, 1.f);
    switch (mark) {
      case Mark::Ice:  // on each member of a formation; other marks only once
        // A scale of 0 in the kind is replaced by one from its size: 320 wide gives 2.
        addSkeleton(*markNode, "bingdongxiaoguo", position + kind.icePos,
                    {kind.iceScale.x ? kind.iceScale.x : kind.size.width / 160,
                     kind.iceScale.y ? kind.iceScale.y : kind.size.height / 120});
        continue;
      case Mark::Stunned:
        return addSkeleton(*markNode, "game/animation/hook/dizzy/yg_xy",
                           position + kind.dizzyStarsOffset, {starsScale, starsScale});
      case Mark::Hook:
        return addSkeleton(*markNode, "game/animation/hook/circle", position, markScale);
      case Mark::Torpedo:
        return addSkeleton(*markNode, "miaozhun", position, markScale);
      case Mark::Wanted:
        return addSkeleton(*markNode, "game/targetIndicator", position);
    }
  }
}

// --- Its end ---

void Fish::removeEffects() {
  // This also drops a running fade-in and the pending end of a hit tint, so opacity and color must
  // be reset by hand.
  stopAllActions();
  setOpacity(255);
  tint({});
  thaw();
  for (const auto& [mark, node] : marks_) setMark(mark, false);
}

// To the left on all screens.
void Fish::flee() {
  constexpr double kFleeSeconds = 2;
  constexpr float kFleeSpeed = 800;
  removeEffects();
  if (kind.orientation == FishKind::Orientation::free) {
    // Turns to 180 or -180, whichever has the sign of the present rotation: from -30 that is 150
    // degrees instead of 210.
    runAction(rotateTo(0.25, std::copysign(180.f, getRotation())));
    for (const Member& member : members_) member.node.runAction(scaleTo(0.25, 1, -1));
  } else if (kind.orientation == FishKind::Orientation::level) {
    runAction(scaleTo(0.25, -1, 1));
  }
  if (badge_ && canBeMirrored(kind)) badge_->setMirrored(true);
  runAction(sequence(moveBy(kFleeSeconds, {-kFleeSpeed * float(kFleeSeconds), 0}), removeSelf()));
}

void Fish::die(double delay) {
  removeEffects();
  // The red phase is the last part of the delay: for 2 seconds it waits 1.5, then is red for 0.5.
  // A delay of 0.3 is red throughout.
  const double redSeconds = std::min(delay, 0.5);
  runAction(sequence(wait(delay - redSeconds), call([this] { tint(kHurtColor); }), wait(redSeconds),
                     call([this] { showDeath(); })));
}

void Fish::showDeath() {
  using Death = FishKind::Death;
  tint({});
  if (badge_) badge_->setVisible(false);
  if (kind.baseValue > 20)
    for (const Member& member : members_)
      showEffect(kind.baseValue < 50 ? "kill" : "bigKill", *getParent(),
                 isFormation ? transformToParent().apply(positionOf(member)) : aimPoint());
  if (kind.baseValue >= 50) shake(room_, 0.09, 4);
  double deathSeconds = 0;
  if (kind.death == Death::own)
    for (const Member& member : members_) deathSeconds = member.body.playDeath();
  // Kinds without an animation of their own, or with one of no length, go on to the ends below.
  if (deathSeconds)
    return void(runAction(sequence(wait(deathSeconds), fadeOut(0.2), removeSelf())));
  if (kind.death == Death::silent) return removeFromParent();
  for (const Member& member : members_)
    member.node.runAction(sequence(scaleBy(0.2, 2.5f), scaleTo(0.3, 0)));
  // As long as the growing and shrinking of the members together, 0.2 + 0.3.
  runAction(sequence(wait(0.5), removeSelf()));
}

void Fish::spiralInto(Vec2 holePosition) {
  // Per second.
  constexpr float kPullSpeed = 180, kShrinkRate = 0.3f, kCircleSpeed = 120, kSpinSpeed = 600;
  removeEffects();
  scheduleUpdate([this, holePosition](double seconds) {
    const auto frameSeconds = float(seconds);
    const Vec2 offset = getPosition() - holePosition;
    const float distance = offset.length() - kPullSpeed * frameSeconds;
    // Also catches a step that would pass the hole and make the distance negative. From 543 points
    // away this takes about 3 seconds.
    if (distance < 3) return removeFromParent();
    setPosition(holePosition +
                Vec2::fromAngle(headingOf(offset) + kCircleSpeed * frameSeconds) * distance);
    setRotation(getRotation() + kSpinSpeed * frameSeconds);
    // Scales what is there, so a mirrored fish keeps its negative sign while it shrinks.
    setScale(getScaleX() * (1 - kShrinkRate * frameSeconds),
             getScaleY() * (1 - kShrinkRate * frameSeconds));
  });
}
