#include "module/kelpora/script/fish/Fish.h"

#include <algorithm>
#include <cmath>

#include "engine/action/Actions.h"
#include "engine/anim/Particles.h"
#include "engine/core/PathPoint.h"
#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/effects/Shake.h"
#include "module/kelpora/script/fish/FishBadge.h"
#include "module/kelpora/script/room/Room.h"

namespace {

constexpr int kFlinchTag = 1;  // of the action that tints a hit fish
constexpr int kBossRank = 2;
constexpr Color kHurtColor{255, 100, 100};
constexpr float kTurnSpeed = 8;  // per second; a half turn is 2

bool turnsRound(const FishKind& kind) {
  return kind.heading == FishKind::Heading::free || kind.heading == FishKind::Heading::level;
}

// The place of a member in its formation if this swims to the right, and the disc below the member.
struct MemberPlace {
  Vec2 offset;
  std::string disc;
};

MemberPlace memberPlace(int formation, size_t index) {
  const Value &formations = tables().formations, &found = formations[std::to_string(formation)];
  const Value& point = (found["places"][index] ? found : formations["0"])["places"][index];
  return {{float(point[0].toDouble()), float(point[1].toDouble())}, found["discs"][index].toText()};
}

// How much a bubble fish grows with its multiple, in addition to the scale of its kind.
float growthOf(int64_t score) {
  constexpr struct {
    int minScore, scoreStep;
    float growthPerStep;
  } kBands[] = {
      {60, 10, 0.036f}, {100, 5, 0.018f}, {120, 5, 0.0072f}, {180, 5, 0.0036f}, {250, 10, 0.0036f}};
  float growth = 0;
  for (size_t i = 0; i < std::size(kBands) && score > kBands[i].minScore; ++i) {
    const int64_t end =
        i + 1 < std::size(kBands) ? std::min<int64_t>(score, kBands[i + 1].minScore) : score;
    growth += float((end - kBands[i].minScore) / kBands[i].scoreStep) * kBands[i].growthPerStep;
  }
  return growth;
}

void addSkeleton(Node& parent, const std::string& name, Vec2 position, Vec2 scale = {1, 1}) {
  auto& skeleton = parent.addChild(make<Skeleton>(tables().resources.figure(name)));
  skeleton.setPosition(position);
  skeleton.setScale(scale.x, scale.y);
  skeleton.play();
}

}  // namespace

Fish::Fish(Room& room, const Spawn& spawn)
    : id(spawn.id),
      kind(*spawn.kind),
      type(spawn.type),
      prizeItem(spawn.prizeItem),
      isFormation(spawn.members.size() > 1),
      isSummoned(spawn.isSummoned),
      room_(room),
      path_(spawn.path),
      offset_(spawn.offset),
      startsAt_(spawn.startsAt),
      hadBossSign_(spawn.kind->rank < kBossRank) {
  const float ornamentScale = kind.size.width * 1.5f / 200;
  if (!kind.ornament.empty())
    addSkeleton(*this, kind.ornament, kind.kingPos, {ornamentScale, ornamentScale});
  if (spawn.members.empty()) addMember(kind, {}, "");
  for (size_t i = 0; i < spawn.members.size(); ++i) {
    const MemberPlace place = isFormation ? memberPlace(spawn.formation, i) : MemberPlace{};
    addMember(*spawn.members[i].second, place.offset, place.disc);
  }
  if (!kind.bossBackground.empty())
    addSkeleton(*this, kind.bossBackground, {0, -kind.size.height / 2});
  if (!kind.particle.file.empty()) {
    auto& sparks = addChild(make<Particles>("game/animation/" + kind.particle.file + ".plist"));
    sparks.setPosition(kind.particle.pos);
    sparks.setScale(kind.particle.scale);
  }
  if (kind.sign.item || kind.sign.ring || !kind.sign.figure.empty() || kind.coinCounter)
    badge_ = &addChild(make<FishBadge>(kind));
  if (spawn.score) setScore(spawn.score);
  if (spawn.monkeyCoin) addToCounter(spawn.monkeyCoin);

  swimsPastEnd_ = room.clock.now() - startsAt_ >= path_->duration();
  swim();
  if (isInField(0)) {  // a fish that starts on the screen fades in
    setOpacity(0);
    runAction(fadeIn(0.3));
  }
}

void Fish::addMember(const FishKind& kind, Vec2 offset, const std::string& disc) {
  Node& node = isFormation ? addChild(make<Node>()) : *this;
  if (isFormation) node.setPosition(offset);
  if (!disc.empty()) addSkeleton(node, disc, kind.discOffset);
  const double startFraction = double((id * 37 + int64_t(members_.size()) * 23) % 100) / 100;
  members_.push_back({node, node.addChild(make<FishBody>(kind, startFraction)), offset});
  halfLength_ = std::max(halfLength_, std::abs(offset.x) + kind.size.width / 2);
}

// --- Position ---

void Fish::correctStart(double seconds) {
  constexpr double kMaxMessageDelay = 0.5;
  const double startsAt = room_.clock.now() - seconds;
  if (std::abs(startsAt - startsAt_) > kMaxMessageDelay) startsAt_ = startsAt;
}

bool Fish::isStopped() const { return room_.clock.now() - startsAt_ < stoppedPathTime_; }

// The fish has swum on here since the server stopped it. It doesn't move back. Instead it stands
// still for longer.
void Fish::stop(double since, double until) {
  if (!isStopped()) {
    shownPathTime_ = std::max(room_.clock.now() - startsAt_, shownPathTime_);
    stoppedPathTime_ = since - startsAt_;
  }
  startsAt_ = std::max(startsAt_, until - stoppedPathTime_);
}

bool Fish::swim() {
  const double now = room_.clock.now();
  if (marks_[Mark::Ice] && now >= iceUntil_) thaw();
  if (marks_[Mark::Stars] && now >= starsUntil_) setMark(Mark::Stars, false);
  const double pathTime = std::max(now - startsAt_, shownPathTime_);
  const PathPoint pathPoint = path_->at(pathTime);
  setPosition(room_.fieldView.toScreen(pathPoint.position + offset_));
  turn(room_.fieldView.toScreenAngle(pathPoint.heading));
  if (isInField(halfLength_)) wasSeen_ = true;
  if (!hadBossSign_ && isInField(-halfLength_)) {
    hadBossSign_ = true;
    badge().showBossSign();
  }
  return pathTime < path_->duration() || (swimsPastEnd_ && isInField(halfLength_));
}

bool Fish::isInField(float margin) const {
  const auto [x, y] = getPosition();
  return x >= -margin && x <= FieldView::kField.width + margin && y >= -margin &&
         y <= FieldView::kField.height + margin;
}

// Mirrors the fish if it swims to the left, so that it is never upside down. The members of a
// formation are mirrored at their places. If they always stay upright, their places turn around the
// middle.
void Fish::turn(float heading) {
  const bool swimsLeft = std::abs(std::remainder(heading, 360.f)) > 90;
  const float side = swimsLeft && turnsRound(kind) ? -1 : 1;
  const double now = room_.clock.now();
  const float maxStep = facing_ ? std::max(float(now - turnedAt_), 0.f) * kTurnSpeed : 2;
  turnedAt_ = now;
  const bool isFree = kind.heading == FishKind::Heading::free;
  if (isFree) setRotation(-heading);
  if (isFormation && kind.heading == FishKind::Heading::upright)
    for (const Member& member : members_)
      member.node.setPosition(Vec2::fromAngle(heading) * member.offset.x +
                              Vec2::fromAngle(heading + 90) * member.offset.y);
  if (facing_ == side) return;
  if (badge_ && (facing_ < 0) != (side < 0)) badge_->setMirrored(side < 0);
  facing_ = facing_ ? std::clamp(side, facing_ - maxStep, facing_ + maxStep) : side;
  const float scale = std::copysign(std::max(std::abs(facing_), 0.1f), facing_);
  if (!isFree) return setScale(scale, 1);
  for (const Member& member : members_) member.node.setScale(1, scale);
}

void Fish::moveTo(Vec2 position) {
  offset_ += room_.fieldView.toScreen(position) - room_.fieldView.toScreen(getPosition());
  swimsPastEnd_ = true;
  setPosition(position);
}

void Fish::shiftTimes(double seconds) {
  for (double* time : {&startsAt_, &iceUntil_, &starsUntil_, &turnedAt_}) *time += seconds;
}

// --- Aiming ---

Vec2 Fish::aimPoint() const { return isFormation ? getPosition() : toParent().apply(kind.aim); }

bool Fish::isTouchedAt(Vec2 point) const {
  const Vec2 ownPoint = toParent().inverted().apply(point);
  return std::ranges::any_of(members_, [&](const Member& member) {
    return member.body.kind.touchCircles().touches(positionOf(member), 0, ownPoint);
  });
}

std::vector<Shape> Fish::outline() const {
  std::vector<Shape> shapes;
  for (const Member& member : members_)
    for (Shape shape : member.body.kind.crash) {
      for (Vec2& corner : shape.points) corner += positionOf(member);
      shapes.push_back(std::move(shape));
    }
  return shapes;
}

// --- Hits and effects ---

void Fish::tint(Color color) {
  for (const Member& member : members_) member.body.setColor(color);
}

void Fish::flinch() {
  if (getActionByTag(kFlinchTag)) return;
  tint(kHurtColor);
  runAction(sequence(wait(0.2), call([this] { tint({}); })), kFlinchTag);
}

void Fish::addToCounter(int64_t coins) {
  if (badge_ && kind.coinCounter) badge_->addCoins(coins);
}

void Fish::raiseCounterTo(int64_t coins) {
  if (badge_ && kind.coinCounter) badge_->raiseCoinsTo(coins);
}

FishBadge& Fish::badge() {
  if (!badge_) {
    badge_ = &addChild(make<FishBadge>(kind));
    badge_->setMirrored(facing_ < 0);
  }
  return *badge_;
}

void Fish::setScore(int64_t score) {
  badge().setScore(score);
  for (const Member& member : members_) member.body.setGrowth(growthOf(score));
}

void Fish::freeze(double since, double until) {
  stop(since, until);
  iceUntil_ = std::max(iceUntil_, until);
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
  starsUntil_ = now + seconds;
  swimsPastEnd_ = true;
  setMark(Mark::Stars);
}

void Fish::setMark(Mark mark, bool isOn) {
  Node*& markNode = marks_[mark];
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
        addSkeleton(*markNode, "bingdongxiaoguo", position + kind.icePos,
                    {kind.iceScale.x ? kind.iceScale.x : kind.size.width / 160,
                     kind.iceScale.y ? kind.iceScale.y : kind.size.height / 120});
        continue;
      case Mark::Stars:
        return addSkeleton(*markNode, "game/animation/hook/dizzy/yg_xy", position + kind.dizzyStars,
                           {starsScale, starsScale});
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
  stopAllActions();
  setOpacity(255);
  tint({});
  thaw();
  for (const auto& [mark, worn] : marks_) setMark(mark, false);
}

// To the left on all screens.
void Fish::flee() {
  constexpr double kFleeSeconds = 2;
  constexpr float kSpeed = 800;
  removeEffects();
  if (kind.heading == FishKind::Heading::free) {
    runAction(rotateTo(0.25, std::copysign(180.f, getRotation())));
    for (const Member& member : members_) member.node.runAction(scaleTo(0.25, 1, -1));
  } else if (kind.heading == FishKind::Heading::level) {
    runAction(scaleTo(0.25, -1, 1));
  }
  if (badge_ && turnsRound(kind)) badge_->setMirrored(true);
  runAction(sequence(moveBy(kFleeSeconds, {-kSpeed * float(kFleeSeconds), 0}), removeSelf()));
}

void Fish::die(double delay) {
  removeEffects();
  const double redSeconds = std::min(delay, 0.5);
  runAction(sequence(wait(delay - redSeconds), call([this] { tint(kHurtColor); }), wait(redSeconds),
                     call([this] { showDeath(); })));
}

void Fish::showDeath() {
  using Death = FishKind::Death;
  tint({});
  if (badge_) badge_->setVisible(false);
  if (kind.point > 20)
    for (const Member& member : members_)
      showEffect(kind.point < 50 ? "kill" : "bigKill", *getParent(),
                 isFormation ? toParent().apply(positionOf(member)) : aimPoint());
  if (kind.point >= 50) shake(room_, 0.09, 4);
  double seconds = 0;
  if (kind.death == Death::own)
    for (const Member& member : members_) seconds = member.body.die();
  if (seconds) return void(runAction(sequence(wait(seconds), fadeOut(0.2), removeSelf())));
  if (kind.death == Death::silent) return removeFromParent();
  for (const Member& member : members_)
    member.node.runAction(sequence(scaleBy(0.2, 2.5f), scaleTo(0.3, 0)));
  runAction(sequence(wait(0.5), removeSelf()));
}

void Fish::sink(Vec2 hole) {
  constexpr float kPullSpeed = 180, kShrinkRate = 0.3f, kCircleSpeed = 120,
                  kSpinSpeed = 600;  // per second
  removeEffects();
  scheduleUpdate([this, hole](double seconds) {
    const auto time = float(seconds);
    const Vec2 offset = getPosition() - hole;
    const float distance = offset.length() - kPullSpeed * time;
    if (distance < 3) return removeFromParent();
    setPosition(hole + Vec2::fromAngle(headingOf(offset) + kCircleSpeed * time) * distance);
    setRotation(getRotation() + kSpinSpeed * time);
    setScale(getScaleX() * (1 - kShrinkRate * time), getScaleY() * (1 - kShrinkRate * time));
  });
}
