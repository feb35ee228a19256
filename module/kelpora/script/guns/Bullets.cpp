#include "module/kelpora/script/guns/Bullets.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/anim/Animation.h"
#include "engine/core/PathPoint.h"
#include "engine/draw/Picture.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kNow = 0.002;  // s; a shot that is due so soon is fired now
constexpr double kMostWait = 0.25;
constexpr float kBigFish = 200;

// The player's own bullets are drawn over those of others, which are more transparent.
constexpr int kOtherNet = -2, kOwnNet = -1, kOtherBullet = 0, kOwnBullet = 1;
constexpr int kOtherBulletSeen = 140, kOtherNetSeen = 105;

Rect boxAround(std::span<const Vec2> corners, float r = 0) {
  const auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
  const auto [low, high] = std::ranges::minmax(corners, {}, &Vec2::y);
  return {left.x - r, low.y - r, right.x - left.x + 2 * r, high.y - low.y + 2 * r};
}

}  // namespace

Bullets::Bullets(Room& room) : room_(room), isBack_(room.roomData.started) {
  pictures().loadSheet("game/effect/bulletAtlas");
  for (const CannonSkin& skin : tables().skins.getRecords())
    pictures().loadSheet("game/effect/" + skin.bombAnim);
  room.cleared.connect(this, [this] {
    isBack_ |= room_.awaitsState();
    clear();
  });
  // The last bullets of a race may have been lost without a hit, so the score has to be requested.
  room.playerSeated.connect(this, [this](const SeatRecord& seat) {
    if (seat.isSelf && std::exchange(isBack_, false)) requestScore();
  });
  scheduleUpdate([this](double seconds) { update(seconds); });
}

// --- Shots ---

void Bullets::shoot(const SeatRecord& seat, const std::vector<Shot>& shots) {
  double& next = nextTurn_.at(size_t(seat.seat));
  const double turn = std::max(time_, next), wait = turn - time_;
  next = turn + seat.fireInterval() * (wait > kMostWait ? 0.5 : 1);

  const CannonSkin& skin = tables().skins.worn(seat.skinId);
  const bool inFury = seat.runningProp == KelporaDef::ItemID::Prop_Violent;
  for (const Shot& shot : shots) {
    Bullet& bullet = addChild(make<Bullet>(shot, seat.seat, seat.cannonLevel, skin, inFury),
                              seat.isSelf ? kOwnBullet : kOtherBullet, "Bullet");
    if (!seat.isSelf) bullet.setOpacity(kOtherBulletSeen);
    bullet.age = -wait;
    flying_.emplace_back(&bullet);
    if (wait < kNow) leave(bullet);
  }
}

void Bullets::leave(Bullet& bullet) {
  const FieldView& sight = room_.fieldView;
  const Shot& shot = bullet.shot;
  const Fish* target = room_.part<FishField>()->find(shot.target);
  const float degrees = target               ? sight.aim(bullet.seat, target->aim())
                        : shot.kind->bounces ? shot.degrees
                                             : sight.aim(bullet.seat, shot.goal);
  bullet.start(sight.muzzle(bullet.seat, degrees), degrees);
  bullet.setVisible(true);
  // The player's own gun has already moved when the shot was requested.
  if (bullet.seat != room_.roomData.selfSeat)
    room_.part<Guns>()->fired(bullet.seat, degrees, shot.barrel);
}

int Bullets::ownInFlight() const {
  return int(std::ranges::count_if(flying_, [this](const Ref<Bullet>& bullet) {
    return bullet->seat == room_.roomData.selfSeat && bullet->shot.kind->isCounted;
  }));
}

bool Bullets::mayFire() const { return ownInFlight() < KelporaDef::SelfMaxExistNum; }

void Bullets::clear() {
  for (const auto& bullet : std::exchange(flying_, {})) bullet->removeFromParent();
  nextTurn_ = {};
}

// --- Flight ---

void Bullets::update(double seconds) {
  time_ += seconds;
  if (flying_.empty()) return;
  const auto targets = this->targets();
  for (const auto& bullet : std::vector(flying_)) {
    const bool waited = bullet->age < 0;
    bullet->age += seconds;
    if (bullet->age < -kNow) continue;
    if (waited) leave(*bullet);
    const double flies = waited ? std::max(bullet->age, 0.) : seconds;
    follow(*bullet, flies);
    if (bullet->fly(flies, room_.fieldView.visibleArea())) bullet->shot.target = 0;
    if (bullet->burstsIn > 0) {
      if ((bullet->burstsIn -= flies) <= 0) burst(*bullet);
      continue;
    }
    meet(*bullet, targets);
    if (bullet->isAtGoal() && bullet->getParent()) burst(*bullet);
  }
}

// Turns the bullet towards its target, until it is very near or the target has left.
void Bullets::follow(Bullet& bullet, double seconds) const {
  if (!bullet.shot.kind->follows || !bullet.shot.target) return;
  const Fish* target = room_.part<FishField>()->find(bullet.shot.target);
  if (!target || !target->isInView()) {
    bullet.shot.target = 0;
    return;
  }
  const Vec2 way = target->aim() - bullet.getPosition();
  if (way.length() > bullet.shot.kind->speed * float(seconds))
    bullet.start(bullet.getPosition(), headingOf(way));
}

std::vector<Bullets::Target> Bullets::targets() const {
  std::vector<Target> targets;
  for (const auto& [id, fish] : room_.part<FishField>()->all()) {
    if (!fish->isInView()) continue;
    Target target{fish.get(), fish->outline(), {}};
    for (Shape& shape : target.outline) {
      for (Vec2& corner : shape.points) corner = fish->toParent().apply(corner);
      shape.radius *= fish->toParent().scale();
      target.box = target.box.united(boxAround(shape.points, shape.radius));
    }
    targets.push_back(std::move(target));
  }
  return targets;
}

// --- Hits ---

bool Bullets::Target::isMetBy(std::span<const Vec2> corners, const Rect& around) const {
  return !around.intersected(box).empty() && std::ranges::any_of(outline, [&](const Shape& shape) {
    return ::shapesOverlap(corners.data(), corners.size(), 0, shape.points.data(),
                           shape.points.size(), shape.radius);
  });
}

std::vector<Fish*> Bullets::met(const std::vector<Vec2>& corners) const {
  const Rect around = boxAround(corners);
  std::vector<Fish*> met;
  for (const Target& target : targets())
    if (target.isMetBy(corners, around)) met.push_back(target.fish);
  return met;
}

void Bullets::meet(Bullet& bullet, const std::vector<Target>& targets) {
  const auto corners = bullet.corners();
  const Rect box = boxAround(corners);
  std::vector<int64_t> inside;
  Fish* struck = nullptr;
  for (const Target& target : targets) {
    const int64_t id = target.fish->id;
    if ((bullet.shot.target && bullet.shot.target != id) || !target.isMetBy(corners, box)) continue;
    inside.push_back(id);
    if (!struck && !std::ranges::count(bullet.inside, id)) struck = target.fish;
  }
  bullet.inside = std::move(inside);
  if (struck) strike(bullet, *struck);
}

void Bullets::report(const Bullet& bullet, const Fish& fish) const {
  cmd("kvor_bullet_bomb", {{"fishId", fish.id}, {"bulletId", bullet.shot.id}});
  if (bullet.shot.passes <= 0) requestScore();
}

void Bullets::requestScore() const {
  const Zone& zone = room_.zone;
  if (zone.asksScore && !room_.ownSeat()->item(zone.raceBullet)) cmd("fish_match_score");
}

void Bullets::strike(Bullet& bullet, Fish& fish) {
  const bool isOwn = bullet.seat == room_.roomData.selfSeat;
  if (isOwn) report(bullet, fish);
  fish.flinch();
  // 9 % of the cost of the shot.
  if (fish.kind.coinCounter) fish.addToCounter(int64_t(bullet.level * bullet.shot.cost * 9 / 100));
  bullet.shot.target = 0;
  bullet.struck = fish.id;
  if (--bullet.shot.passes >= 0) return showNet(bullet, bullet.getPosition(), 0.6f);

  // The player's own net opens over the middle of a big fish, not at its edge.
  const float depth = (fish.aim() - bullet.getPosition()).dot(Vec2::fromAngle(bullet.heading()));
  if (isOwn && fish.kind.size.width > kBigFish && depth > 0)
    bullet.burstsIn = depth / bullet.shot.kind->speed;
  else
    burst(bullet);
}

void Bullets::burst(Bullet& bullet) {
  // A bullet that has followed its fish opens its net over it.
  const Fish* caught =
      bullet.shot.kind->follows ? room_.part<FishField>()->find(bullet.struck) : nullptr;
  if (caught) bullet.setPosition(caught->aim());
  showNet(bullet, bullet.getPosition());
  if (bullet.seat == room_.roomData.selfSeat) sounds().playEffect("BulletExplode");
  bullet.removeFromParent();
  std::erase(flying_, &bullet);
}

void Bullets::showNet(const Bullet& bullet, Vec2 place, float scale) {
  const CannonSkin& skin = bullet.skin;
  if (skin.bombAnim.empty()) return;
  Ref<Animation>& frames = nets_[skin.bombAnim];
  if (!frames)
    frames = make<Animation>(skin.bombAnim + "_%02d.png", 0, 30, 1. / skin.bombFrameSpeed);
  const bool isOwn = bullet.seat == room_.roomData.selfSeat;
  auto& net = addChild(make<Sprite>(frames->frames.front()), isOwn ? kOwnNet : kOtherNet);
  isOwn ? void(showEffect("hit", *this, place)) : net.setOpacity(kOtherNetSeen);
  net.setPosition(place);
  net.setScale(skin.bombScale * scale);
  net.setRotation(90 - bullet.heading());
  net.runAction(sequence(animate(frames), removeSelf()));
}

REGISTER_ROOM_PART(Bullets, RoomLayer::Bullets);
