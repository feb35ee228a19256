/*
 * Turns confirmed shots into bullets that wait, fly, hit fish and burst. A waiting bullet has a
 * negative secondsSinceLaunch, which update counts up until launch puts it at the muzzle. From
 * then on fly moves it in short steps and compares it with fish outlines that are collected once
 * per update. A hit runs through handleHit, which lets the bullet pass on, delays its end or calls
 * burst. The clock now_ and the times in nextShotAt_ keep the shots of each seat apart.
 */
#include "module/kelpora/script/guns/Bullets.h"

#include <algorithm>
#include <cmath>

#include "engine/core/PathPoint.h"
#include "engine/draw/Picture.h"
#include "engine/node/Actions.h"
#include "engine/node/Animation.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kMinWaitSeconds = 0.002;  // a shot that is due so soon is fired now
constexpr double kLongWaitSeconds = 0.25;  // if a shot waits longer, the next ones follow faster
// Other players' shots that would wait longer are skipped. Otherwise, after the program has stood
// still, their guns would fire all the old ones first.
constexpr double kMaxWaitSeconds = 2;
// Only in a fish wider than this does the player's own bullet fly on towards the middle before it
// bursts.
constexpr float kBigFishWidth = 200;
// The longest time that a bullet flies before its hits are checked. So a slow frame has several
// checks, and the bullet doesn't pass through small fish.
constexpr double kMaxStepSeconds = 1 / 30.;

// The player's own bullets are drawn over those of others, which are more transparent.
constexpr int kOtherNetZOrder = -2, kOwnNetZOrder = -1, kOtherBulletZOrder = 0,
              kOwnBulletZOrder = 1;
constexpr int kOtherBulletOpacity = 140, kOtherNetOpacity = 105;

// The corners must not be empty, since minmax needs at least one. The margin counts on both sides:
// x from 10 to 30 with a margin of 5 gives a left edge of 5 and a width of 30.
Rect boundsAround(std::span<const Vec2> corners, float margin = 0) {
  const auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
  const auto [bottom, top] = std::ranges::minmax(corners, {}, &Vec2::y);
  return {left.x - margin, bottom.y - margin, right.x - left.x + 2 * margin,
          top.y - bottom.y + 2 * margin};
}

}  // namespace

Bullets::Bullets(Room& room) : room_(room), mayHaveLostBullets_(room.roomData.hasReceivedState) {
  pictures().loadSheet("game/effect/bulletAtlas");
  // All net sheets are loaded here, because showNet later looks for the frames by name and loads
  // no sheet itself.
  for (const CannonSkin& skin : tables().skins.getRecords())
    pictures().loadSheet("game/effect/" + skin.bombAnim);
  room.cleared.connect(this, [this] {
    // The flag is only ever added to here, so a second clearing can't drop a request that is still
    // due.
    mayHaveLostBullets_ |= room_.awaitsState();
    clear();
  });
  // The last bullets of a race may have been lost without a hit, so the score has to be requested.
  room.playerSeated.connect(this, [this](const SeatRecord& seat) {
    // isSelf is tested first, so the arrival of another player doesn't use up the flag. The
    // exchange resets it, and one loss leads to one check.
    if (seat.isSelf && std::exchange(mayHaveLostBullets_, false)) requestScoreIfOutOfBullets();
  });
  scheduleUpdate([this](double seconds) { update(seconds); });
}

// --- Shots ---

void Bullets::fireConfirmedShots(const SeatRecord& seat, const std::vector<Shot>& shots) {
  double& nextShotAt = nextShotAt_.at(size_t(seat.seatNumber));
  const double shotAt = std::max(now_, nextShotAt), delay = shotAt - now_;
  // Returns before nextShotAt is moved on, so skipped shots don't make the queue longer. The
  // player's own shots are kept however long they wait.
  if (!seat.isSelf && delay > kMaxWaitSeconds) return;
  // Halving the interval shortens a long queue. With now_ at 10, nextShotAt at 10.4 and an
  // interval of 0.2, this shot leaves at 10.4 and the next may leave at 10.5 instead of 10.6.
  nextShotAt = shotAt + seat.fireInterval() * (delay > kLongWaitSeconds ? 0.5 : 1);

  const CannonSkin& skin = tables().skins.skinOrDefault(seat.skinId);
  const bool isInFury = seat.runningPropId == KelporaDef::ItemID::Prop_Violent;
  // All shots of one call share the same delay and so leave together; the interval is counted once
  // per call.
  for (const Shot& shot : shots) {
    Bullet& bullet = addChild(make<Bullet>(shot, seat.seatNumber, seat.cannonLevel, skin, isInFury),
                              seat.isSelf ? kOwnBulletZOrder : kOtherBulletZOrder, "Bullet");
    if (!seat.isSelf) bullet.setOpacity(kOtherBulletOpacity);
    bullet.secondsSinceLaunch = -delay;
    bullets_.emplace_back(&bullet);
    if (delay < kMinWaitSeconds) launch(bullet);
  }
}

// The angle is chosen at departure, not when the shot was confirmed, so a shot that has waited
// still aims at where its fish is now. If the fish is gone, the shot's own degrees count, or its
// goal if it doesn't bounce.
void Bullets::launch(Bullet& bullet) {
  const FieldView& fieldView = room_.fieldView;
  const Shot& shot = bullet.shot;
  const Fish* target = room_.part<FishField>()->find(shot.targetId);
  const float degrees = target ? fieldView.gunAngle(bullet.seatNumber, target->aimPoint())
                        : shot.kind->bounces ? shot.degrees
                                             : fieldView.gunAngle(bullet.seatNumber, shot.goal);
  bullet.flyFrom(fieldView.muzzle(bullet.seatNumber, degrees), degrees);
  bullet.setVisible(true);
  // The player's own gun has already moved when the shot was requested.
  if (bullet.seatNumber != room_.roomData.ownSeatNumber)
    room_.part<Guns>()->showShot(bullet.seatNumber, degrees, shot.barrelIndex);
}

// Shots that still wait for their turn count as well, since they are in bullets_ from their
// confirmation on.
int Bullets::ownBulletsInFlight() const {
  return int(std::ranges::count_if(bullets_, [this](const Ref<Bullet>& bullet) {
    return bullet->seatNumber == room_.roomData.ownSeatNumber && bullet->shot.kind->countsForLimit;
  }));
}

bool Bullets::isBelowBulletLimit() const {
  return ownBulletsInFlight() < KelporaDef::SelfMaxExistNum;
}

void Bullets::clear() {
  for (const auto& bullet : std::exchange(bullets_, {})) bullet->removeFromParent();
  // Without this, the next shots would queue up behind bullets that no longer exist.
  nextShotAt_ = {};
}

// --- Flight ---

void Bullets::update(double seconds) {
  // The clock has to run on even without bullets, because nextShotAt_ is compared with it. If it
  // stopped, a seat's next shot would be held back by time that has long passed.
  now_ += seconds;
  if (bullets_.empty()) return;
  const auto hittableFish = findHittableFish();
  // burst erases from bullets_ during this loop, so it runs over a copy. The references in the
  // copy also keep a burst bullet alive for the getParent test below.
  for (const auto& bullet : std::vector(bullets_)) {
    const bool wasWaiting = bullet->secondsSinceLaunch < 0;
    bullet->secondsSinceLaunch += seconds;
    if (bullet->secondsSinceLaunch < -kMinWaitSeconds) continue;
    if (wasWaiting) launch(*bullet);
    // A bullet that was waiting flies only for the time since it was due: with 0.01 s left to wait
    // and a frame of 0.03 s, it flies 0.02 s. One launched slightly early flies 0 s.
    const double flightSeconds = wasWaiting ? std::max(bullet->secondsSinceLaunch, 0.) : seconds;
    // A frame of 0.05 s gives 1.5, rounded up to 2 steps of 0.025 s, or 25 points each at speed
    // 1000. The minimum of 1 prevents a division by zero.
    const double stepCount = std::max(1., std::ceil(flightSeconds / kMaxStepSeconds));
    // A burst bullet has no parent, which ends its remaining steps.
    for (int i = 0; i < int(stepCount) && bullet->getParent(); ++i)
      fly(*bullet, flightSeconds / stepCount, hittableFish);
  }
}

void Bullets::fly(Bullet& bullet, double seconds, const std::vector<HittableFish>& hittableFish) {
  // Steering comes before the move, so its turn isn't taken for a bounce. After a real bounce the
  // bullet gives up its target and can hit any fish.
  steer(bullet, seconds);
  if (bullet.flyAndCheckBounce(seconds, room_.fieldView.visibleArea())) bullet.shot.targetId = 0;
  // The bullet has already had its last hit and is on its way to the middle of that fish, so no
  // more hits are checked.
  if (bullet.secondsToBurst > 0) {
    if ((bullet.secondsToBurst -= seconds) <= 0) burst(bullet);
    return;
  }
  checkHits(bullet, hittableFish);
  // checkHits may have burst the bullet already; without the parent test a second net would open.
  if (bullet.isAtGoal() && bullet.getParent()) burst(bullet);
}

// Turns the bullet towards its target, until it is very near or the target has left.
void Bullets::steer(Bullet& bullet, double seconds) const {
  if (!bullet.shot.kind->followsTarget || !bullet.shot.targetId) return;
  const Fish* target = room_.part<FishField>()->find(bullet.shot.targetId);
  if (!target || !target->hasBeenInView()) {
    // Without a target the bullet flies straight on and can hit other fish.
    bullet.shot.targetId = 0;
    return;
  }
  const Vec2 offset = target->aimPoint() - bullet.getPosition();
  // Each turn starts a new path from the present position. Nearer than one step, about 18 points
  // at speed 1100 and 60 frames a second, the heading is kept, or the bullet would fly past the
  // point and turn back.
  if (offset.length() > bullet.shot.kind->speed * float(seconds))
    bullet.flyFrom(bullet.getPosition(), headingOf(offset));
}

std::vector<Bullets::HittableFish> Bullets::findHittableFish() const {
  std::vector<HittableFish> hittableFish;
  for (const auto& [id, fish] : room_.part<FishField>()->allFish()) {
    if (!fish->hasBeenInView()) continue;
    // hitShapes is copied into the outline, so the conversion below leaves the fish's own shapes
    // unchanged.
    HittableFish candidate{fish.get(), fish->hitShapes(), {}};
    for (Shape& shape : candidate.outline) {
      for (Vec2& corner : shape.points) corner = fish->transformToParent().apply(corner);
      // The transform moves the points only; a radius is a length and has to be scaled separately.
      shape.radius *= fish->transformToParent().scale();
      candidate.bounds = candidate.bounds.united(boundsAround(shape.points, shape.radius));
    }
    hittableFish.push_back(std::move(candidate));
  }
  return hittableFish;
}

// --- Hits ---

bool Bullets::HittableFish::isTouchedBy(std::span<const Vec2> corners,
                                        const Rect& cornerBounds) const {
  // The boxes are compared first because that is cheap, and the exact shapes only when the boxes
  // overlap.
  return !cornerBounds.intersected(bounds).empty() &&
         std::ranges::any_of(outline, [&](const Shape& shape) {
           return shapesOverlap(corners, 0, shape.points, shape.radius);
         });
}

// Collects the outlines anew for each call, so the result fits the fish's present positions. The
// corners are points of the field, and there must be at least one.
std::vector<Fish*> Bullets::findTouchedFish(const std::vector<Vec2>& corners) const {
  const Rect bounds = boundsAround(corners);
  std::vector<Fish*> touched;
  for (const HittableFish& candidate : findHittableFish())
    if (candidate.isTouchedBy(corners, bounds)) touched.push_back(candidate.fish);
  return touched;
}

// Handles at most one new fish per step. The ids touched in the last step are left out, so a
// bullet on its way through a fish doesn't hit it again in each step.
void Bullets::checkHits(Bullet& bullet, const std::vector<HittableFish>& hittableFish) {
  const auto corners = bullet.hitCorners();
  const Rect bounds = boundsAround(corners);
  std::vector<int64_t> touchedIds;
  Fish* hitFish = nullptr;
  for (const HittableFish& candidate : hittableFish) {
    const int64_t id = candidate.fish->id;
    // A bullet with a target ignores all other fish, and they don't enter its list of touched fish
    // either.
    if ((bullet.shot.targetId && bullet.shot.targetId != id) ||
        !candidate.isTouchedBy(corners, bounds))
      continue;
    touchedIds.push_back(id);
    if (!hitFish && !std::ranges::count(bullet.touchedFishIds, id)) hitFish = candidate.fish;
  }
  // Stored before handleHit, which may burst the bullet. A fish that is no longer touched drops
  // out and could be hit again later.
  bullet.touchedFishIds = std::move(touchedIds);
  if (hitFish) handleHit(bullet, *hitFish);
}

void Bullets::reportHit(const Bullet& bullet, const Fish& fish) const {
  cmd("kvor_bullet_bomb", {{"fishId", fish.id}, {"bulletId", bullet.shot.id}});
  // This runs before handleHit counts the hit, so 0 means that the bullet won't pass through this
  // fish and is spent.
  if (bullet.shot.passThroughsLeft <= 0) requestScoreIfOutOfBullets();
}

void Bullets::requestScoreIfOutOfBullets() const {
  const Zone& zone = room_.zone;
  // The zone is tested first, so outside such races the seat isn't looked at. In them the player
  // must have a seat.
  if (zone.requestsScore && !room_.ownSeat()->itemCount(zone.raceBulletId)) cmd("fish_match_score");
}

// The hit is reported and shown before it is decided whether the bullet goes on. The share for the
// coin counter loses its fraction: level 10 at factor 1 gives 0.9 and adds 0, level 100 at factor
// 2 adds 18.
void Bullets::handleHit(Bullet& bullet, Fish& fish) {
  const bool isOwn = bullet.seatNumber == room_.roomData.ownSeatNumber;
  if (isOwn) reportHit(bullet, fish);
  fish.showHit();
  // 9 % of the cost of the shot.
  if (fish.kind.hasCoinCounter)
    fish.addToCoinCounter(int64_t(bullet.cannonLevel * bullet.shot.costFactor * 9 / 100));
  // The target is dropped so that a bullet passing through can hit other fish. The id is kept for
  // burst, which may move the net onto this fish.
  bullet.shot.targetId = 0;
  bullet.lastHitFishId = fish.id;
  // With 2 passes left, the first and second hits leave 1 and 0 and show a small net; the third
  // gives -1 and ends the flight. With 0, the first hit ends it.
  if (--bullet.shot.passThroughsLeft >= 0) return showNet(bullet, bullet.getPosition(), 0.6f);

  // The player's own net opens over the middle of a big fish, not at its edge.
  const float distanceToMiddle =
      (fish.aimPoint() - bullet.getPosition()).dot(Vec2::fromAngle(bullet.heading()));
  // The distance is measured along the heading, so it is negative once the middle is behind the
  // bullet, which then bursts at once. At 150 points and speed 1000 it flies on for 0.15 s.
  if (isOwn && fish.kind.size.width > kBigFishWidth && distanceToMiddle > 0)
    bullet.secondsToBurst = distanceToMiddle / bullet.shot.kind->speed;
  else
    burst(bullet);
}

void Bullets::burst(Bullet& bullet) {
  // A bullet that has followed its fish opens its net over it.
  const Fish* hitFish = bullet.shot.kind->followsTarget
                            ? room_.part<FishField>()->find(bullet.lastHitFishId)
                            : nullptr;
  // Moved before showNet reads the position. If the fish has left, the net opens where the bullet
  // is.
  if (hitFish) bullet.setPosition(hitFish->aimPoint());
  showNet(bullet, bullet.getPosition());
  if (bullet.seatNumber == room_.roomData.ownSeatNumber) sounds().playEffect("BulletExplode");
  bullet.removeFromParent();
  // Erased last, since the reference in bullets_ keeps the bullet alive after it has left its
  // parent.
  std::erase(bullets_, &bullet);
}

void Bullets::showNet(const Bullet& bullet, Vec2 position, float scale) {
  const CannonSkin& skin = bullet.skin;
  if (skin.bombAnim.empty()) return;
  // A reference into the map, so the animation made at the first use is stored and shared by later
  // nets of the same name.
  Ref<Animation>& animation = netAnimations_[skin.bombAnim];
  if (!animation)
    animation = make<Animation>(skin.bombAnim + "_%02d.png", 0, 30, 1. / skin.bombFrameSpeed);
  const bool isOwn = bullet.seatNumber == room_.roomData.ownSeatNumber;
  auto& net =
      addChild(make<Sprite>(animation->frames.front()), isOwn ? kOwnNetZOrder : kOtherNetZOrder);
  if (isOwn)
    showEffect("hit", *this, position);
  else
    net.setOpacity(kOtherNetOpacity);
  net.setPosition(position);
  net.setScale(skin.bombScale * scale);
  // A bullet flying straight up, at heading 90, leaves the net unturned.
  net.setRotation(90 - bullet.heading());
  // The net isn't in bullets_, so clear doesn't touch it; it removes itself after its animation.
  net.runAction(sequence(animate(animation), removeSelf()));
}

REGISTER_ROOM_PART(Bullets, RoomLayer::Bullets);
