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

constexpr int kFlinch = 1;  // tag of the action that tints a hit fish
constexpr int kBoss = 2;    // the rank of bosses
constexpr Color kHurt{255, 100, 100};
constexpr float kTurnSpeed = 8;  // per second; a half turn is 2

bool turnsRound(const FishKind& kind) {
  return kind.heading == FishKind::Heading::free || kind.heading == FishKind::Heading::level;
}

// The place of a member in its formation if this swims to the right, and the disc below the member.
struct Berth {
  Vec2 place;
  std::string disc;
};

Berth berthIn(int formation, size_t number) {
  const Value &all = tables().formations, &wanted = all[std::to_string(formation)];
  const Value& place = (wanted["places"][number] ? wanted : all["0"])["places"][number];
  return {{float(place[0].toDouble()), float(place[1].toDouble())},
          wanted["discs"][number].toText()};
}

// How much a bubble fish grows with its multiple, in addition to the scale of its kind.
float growthOf(int64_t score) {
  constexpr struct {
    int above, step;
    float each;
  } kBands[] = {
      {60, 10, 0.036f}, {100, 5, 0.018f}, {120, 5, 0.0072f}, {180, 5, 0.0036f}, {250, 10, 0.0036f}};
  float growth = 0;
  for (size_t i = 0; i < std::size(kBands) && score > kBands[i].above; ++i) {
    const int64_t end =
        i + 1 < std::size(kBands) ? std::min<int64_t>(score, kBands[i + 1].above) : score;
    growth += float((end - kBands[i].above) / kBands[i].step) * kBands[i].each;
  }
  return growth;
}

void hang(Node& parent, const std::string& figure, Vec2 place, Vec2 scale = {1, 1}) {
  auto& art = parent.addChild(make<Skeleton>(tables().resources.figure(figure)));
  art.setPosition(place);
  art.setScale(scale.x, scale.y);
  art.play();
}

}  // namespace

Fish::Fish(Room& room, const Spawn& spawn)
    : id(spawn.id),
      kind(*spawn.kind),
      type(spawn.type),
      secondary(spawn.secondary),
      isFormation(spawn.members.size() > 1),
      summoned(spawn.summoned),
      room_(room),
      path_(spawn.path),
      offset_(spawn.offset),
      starts_(spawn.startsAt),
      isSigned_(spawn.kind->rank < kBoss) {
  const float ornament = kind.size.width * 1.5f / 200;
  if (!kind.ornament.empty()) hang(*this, kind.ornament, kind.kingPos, {ornament, ornament});
  if (spawn.members.empty()) addMember(kind, {}, "");
  for (size_t i = 0; i < spawn.members.size(); ++i) {
    const Berth berth = isFormation ? berthIn(spawn.formation, i) : Berth{};
    addMember(*spawn.members[i].second, berth.place, berth.disc);
  }
  if (!kind.bossBackground.empty()) hang(*this, kind.bossBackground, {0, -kind.size.height / 2});
  if (!kind.particle.file.empty()) {
    auto& sparks = addChild(make<Particles>("game/animation/" + kind.particle.file + ".plist"));
    sparks.setPosition(kind.particle.pos);
    sparks.setScale(kind.particle.scale);
  }
  if (kind.sign.item || kind.sign.ring || !kind.sign.figure.empty() || kind.coinCounter)
    badge_ = &addChild(make<FishBadge>(kind));
  if (spawn.score) setScore(spawn.score);
  if (spawn.monkeyCoin) addToCounter(spawn.monkeyCoin);

  runsOn_ = room.clock.now() - starts_ >= path_->duration();
  swim();
  if (isIn(0)) {  // a fish that starts on the screen fades in
    setOpacity(0);
    runAction(fadeIn(0.3));
  }
}

void Fish::addMember(const FishKind& kind, Vec2 berth, const std::string& disc) {
  Node& node = isFormation ? addChild(make<Node>()) : *this;
  if (isFormation) node.setPosition(berth);
  if (!disc.empty()) hang(node, disc, kind.discOffset);
  const double beat = double((id * 37 + int64_t(members_.size()) * 23) % 100) / 100;
  members_.push_back({node, node.addChild(make<FishBody>(kind, beat)), berth});
  halfLength_ = std::max(halfLength_, std::abs(berth.x) + kind.size.width / 2);
}

// --- Position ---

void Fish::correctStart(double seconds) {
  constexpr double kOnItsWay = 0.5;
  const double starts = room_.clock.now() - seconds;
  if (std::abs(starts - starts_) > kOnItsWay) starts_ = starts;
}

bool Fish::isStopped() const { return room_.clock.now() - starts_ < stoppedAt_; }

// The fish has swum on here since the server stopped it. It doesn't move back. Instead it stands
// still for longer.
void Fish::stop(double since, double until) {
  if (!isStopped()) {
    shownAt_ = std::max(room_.clock.now() - starts_, shownAt_);
    stoppedAt_ = since - starts_;
  }
  starts_ = std::max(starts_, until - stoppedAt_);
}

bool Fish::swim() {
  const double now = room_.clock.now();
  if (marks_[Mark::Ice] && now >= iceUntil_) thaw();
  if (marks_[Mark::Stars] && now >= starsUntil_) setMark(Mark::Stars, false);
  const double seconds = std::max(now - starts_, shownAt_);
  const PathPoint travel = path_->at(seconds);
  setPosition(room_.fieldView.toScreen(travel.position + offset_));
  turn(room_.fieldView.toScreenAngle(travel.heading));
  if (isIn(halfLength_)) seen_ = true;
  if (!isSigned_ && isIn(-halfLength_)) {
    isSigned_ = true;
    badge().showBossSign();
  }
  return seconds < path_->duration() || (runsOn_ && isIn(halfLength_));
}

bool Fish::isIn(float margin) const {
  const auto [x, y] = getPosition();
  return x >= -margin && x <= FieldView::kField.width + margin && y >= -margin &&
         y <= FieldView::kField.height + margin;
}

// Mirrors the fish if it swims to the left, so that it is never upside down. The members of a
// formation are mirrored at their places. If they always stay upright, their places turn around the
// middle.
void Fish::turn(float heading) {
  const bool left = std::abs(std::remainder(heading, 360.f)) > 90;
  const float side = left && turnsRound(kind) ? -1 : 1;
  const double now = room_.clock.now();
  const float step = facing_ ? std::max(float(now - turned_), 0.f) * kTurnSpeed : 2;
  turned_ = now;
  const bool free = kind.heading == FishKind::Heading::free;
  if (free) setRotation(-heading);
  if (isFormation && kind.heading == FishKind::Heading::upright)
    for (const Member& member : members_)
      member.node.setPosition(Vec2::fromAngle(heading) * member.berth.x +
                              Vec2::fromAngle(heading + 90) * member.berth.y);
  if (facing_ == side) return;
  if (badge_ && (facing_ < 0) != (side < 0)) badge_->face(side < 0);
  facing_ = facing_ ? std::clamp(side, facing_ - step, facing_ + step) : side;
  const float shown = std::copysign(std::max(std::abs(facing_), 0.1f), facing_);
  if (!free) return setScale(shown, 1);
  for (const Member& member : members_) member.node.setScale(1, shown);
}

void Fish::moveTo(Vec2 place) {
  offset_ += room_.fieldView.toScreen(place) - room_.fieldView.toScreen(getPosition());
  runsOn_ = true;
  setPosition(place);
}

void Fish::shift(double seconds) {
  for (double* time : {&starts_, &iceUntil_, &starsUntil_, &turned_}) *time += seconds;
}

// --- Aiming ---

Vec2 Fish::aim() const { return isFormation ? getPosition() : toParent().apply(kind.aim); }

bool Fish::isTouchedAt(Vec2 point) const {
  const Vec2 here = toParent().inverted().apply(point);
  return std::ranges::any_of(members_, [&](const Member& member) {
    return member.body.kind.touchCircles().meet(placeOf(member), 0, here);
  });
}

std::vector<Shape> Fish::outline() const {
  std::vector<Shape> all;
  for (const Member& member : members_)
    for (Shape shape : member.body.kind.crash) {
      for (Vec2& corner : shape.points) corner += placeOf(member);
      all.push_back(std::move(shape));
    }
  return all;
}

// --- Hits and effects ---

void Fish::tint(Color color) {
  for (const Member& member : members_) member.body.setColor(color);
}

void Fish::flinch() {
  if (getActionByTag(kFlinch)) return;
  tint(kHurt);
  runAction(sequence(wait(0.2), call([this] { tint({}); })), kFlinch);
}

void Fish::addToCounter(int64_t coins) {
  if (badge_ && kind.coinCounter) badge_->addCoins(coins);
}

void Fish::raiseCounterTo(int64_t all) {
  if (badge_ && kind.coinCounter) badge_->countCoins(all);
}

FishBadge& Fish::badge() {
  if (!badge_) {
    badge_ = &addChild(make<FishBadge>(kind));
    badge_->face(facing_ < 0);
  }
  return *badge_;
}

void Fish::setScore(int64_t score) {
  badge().setScore(score);
  for (const Member& member : members_) member.body.grow(growthOf(score));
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
  runsOn_ = true;
  setMark(Mark::Stars);
}

void Fish::setMark(Mark mark, bool on) {
  Node*& worn = marks_[mark];
  if (on == (worn != nullptr)) return;
  if (!on) return std::exchange(worn, nullptr)->removeFromParent();
  worn = &addChild(make<Node>(), 1);
  for (const Member& member : members_) {
    const FishKind& kind = member.body.kind;
    const Vec2 body = placeOf(member) + member.body.getPosition();
    const Vec2 marked{kind.markScale, kind.markScale};
    const float small = std::min(kind.size.width / 150, 1.f);
    switch (mark) {
      case Mark::Ice:  // on each member of a formation; other marks only once
        hang(*worn, "bingdongxiaoguo", body + kind.icePos,
             {kind.iceScale.x ? kind.iceScale.x : kind.size.width / 160,
              kind.iceScale.y ? kind.iceScale.y : kind.size.height / 120});
        continue;
      case Mark::Stars:
        return hang(*worn, "game/animation/hook/dizzy/yg_xy", body + kind.dizzyStars,
                    {small, small});
      case Mark::Hook:
        return hang(*worn, "game/animation/hook/circle", body, marked);
      case Mark::Torpedo:
        return hang(*worn, "miaozhun", body, marked);
      case Mark::Wanted:
        return hang(*worn, "game/targetIndicator", body);
    }
  }
}

// --- Its end ---

void Fish::undress() {
  stopAllActions();
  setOpacity(255);
  tint({});
  thaw();
  for (const auto& [mark, worn] : marks_) setMark(mark, false);
}

// To the left on all screens.
void Fish::flee() {
  constexpr double kSeconds = 2;
  constexpr float kSpeed = 800;
  undress();
  if (kind.heading == FishKind::Heading::free) {
    runAction(rotateTo(0.25, std::copysign(180.f, getRotation())));
    for (const Member& member : members_) member.node.runAction(scaleTo(0.25, 1, -1));
  } else if (kind.heading == FishKind::Heading::level) {
    runAction(scaleTo(0.25, -1, 1));
  }
  if (badge_ && turnsRound(kind)) badge_->face(true);
  runAction(sequence(moveBy(kSeconds, {-kSpeed * float(kSeconds), 0}), removeSelf()));
}

void Fish::die(double delay) {
  undress();
  const double red = std::min(delay, 0.5);
  runAction(sequence(wait(delay - red), call([this] { tint(kHurt); }), wait(red),
                     call([this] { end(); })));
}

void Fish::end() {
  using Death = FishKind::Death;
  tint({});
  if (badge_) badge_->setVisible(false);
  if (kind.point > 20)
    for (const Member& member : members_)
      showEffect(kind.point < 50 ? "kill" : "bigKill", *getParent(),
                 isFormation ? toParent().apply(placeOf(member)) : aim());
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
  constexpr float kPull = 180, kShrink = 0.3f, kCircle = 120, kSpin = 600;  // per second
  undress();
  scheduleUpdate([this, hole](double seconds) {
    const auto time = float(seconds);
    const Vec2 way = getPosition() - hole;
    const float left = way.length() - kPull * time;
    if (left < 3) return removeFromParent();
    setPosition(hole + Vec2::fromAngle(headingOf(way) + kCircle * time) * left);
    setRotation(getRotation() + kSpin * time);
    setScale(getScaleX() * (1 - kShrink * time), getScaleY() * (1 - kShrink * time));
  });
}
