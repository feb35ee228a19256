/*
 * Turns touches into shots in two stages. The touch callbacks only record the finger, the aimed
 * point and a pending tap, and turn the gun; update then decides in each frame whether a shot is
 * wanted, due and payable, and shoot sends it to the server. currentTouchId_ is the finger that
 * aims, while firingTouchId in the room data is the one that fires and can pass to the next
 * Trigger. If the gun aims at fish, Locks picks them and the finger only chooses which fish to
 * lock.
 */
#include "module/kelpora/script/guns/Trigger.h"

#include <algorithm>

#include "engine/scene/Director.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Bullets.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Relief.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// A shot may leave this much too early: 12 frames at 60 per second are often slightly shorter than
// 0.2 s.
constexpr double kToleranceSeconds = 0.002;

enum class AimMode { InDirection, AtFish, AtPoint };
// The lock prop always follows fish. The fury follows them only with a skin that has autoLock;
// otherwise it fires at the touched point. Without either prop, just the direction counts.
AimMode aimMode(const SeatRecord& ownSeat) {
  if (ownSeat.runningPropId == KelporaDef::ItemID::Prop_Lock) return AimMode::AtFish;
  if (ownSeat.runningPropId != KelporaDef::ItemID::Prop_Violent) return AimMode::InDirection;
  return tables().skins.skinOrDefault(ownSeat.skinId).autoLock ? AimMode::AtFish : AimMode::AtPoint;
}

}  // namespace

bool aimsAtFish(const SeatRecord& ownSeat) { return aimMode(ownSeat) == AimMode::AtFish; }

Trigger::Trigger(Room& room) : room_(room), locks_(room) {
  setContentSize(FieldView::kFieldSize);
  // Returns false for a finger that a later one has replaced, so lifting it neither stops the fire
  // nor emits fingerLifted. A cancelled touch is released without that signal.
  const auto releaseTouch = [this](const Touch& touch) {
    if (currentTouchId_ != touch.id) return false;
    currentTouchId_.reset();
    room_.roomData.firingTouchId.reset();
    return true;
  };
  setTouchListener({.began = [this](const Touch& touch) { return handleTouch(touch); },
                    .moved = [this](const Touch& touch) { aim(touch); },
                    .ended =
                        [this, releaseTouch](const Touch& touch) {
                          if (releaseTouch(touch)) fingerLifted(convertToNodeSpace(touch.point));
                        },
                    .cancelled = releaseTouch});
  scheduleUpdate([this](double seconds) { update(seconds); });
}

// After a reconnect, the finger that fired in the previous Room goes on firing here.
void Trigger::onEnter() {
  auto& firingTouchId = room_.roomData.firingTouchId;
  const auto touch = firingTouchId ? director().takeOverTouch(*firingTouchId, *this) : std::nullopt;
  // If there is no touch to take over, the id must go, or wantsToShoot would keep firing without a
  // finger.
  if (!touch) return firingTouchId.reset();
  currentTouchId_ = touch->id;
  aim(*touch);
}

// Only the last finger is used.
TouchClaim Trigger::handleTouch(const Touch& touch) {
  currentTouchId_ = touch.id;
  touched(convertToNodeSpace(touch.point));
  aim(touch);
  const SeatRecord* ownSeat = room_.ownSeat();
  auto& firingTouchId = room_.roomData.firingTouchId;
  // With an override the id is empty, so holding the finger down doesn't fire either.
  firingTouchId = touchOverride ? std::nullopt : currentTouchId_;
  // No tap is stored during a special weapon: wantsToShoot refuses then, and the tap would wait
  // and fire after the weapon has ended.
  hasPendingTap_ = firingTouchId && ownSeat && !ownSeat->specialWeapon;
  if (const auto handler = touchOverride)  // a copy, because the call may replace it
    handler(convertToNodeSpace(touch.point));
  else if (ownSeat && aimMode(*ownSeat) == AimMode::AtFish)
    if (Fish* fish = room_.part<FishField>()->fishAt(convertToNodeSpace(touch.point)))
      locks_.lockOn(*fish);
  return TouchClaim::Yes;
}

// The point is never below the centre of the gun, so the gun can point to the side but not down.
void Trigger::aim(const Touch& touch) {
  if (currentTouchId_ != touch.id) return;
  aimedPoint_ = convertToNodeSpace(touch.point);
  const SeatRecord* ownSeat = room_.ownSeat();
  if (!ownSeat) return;
  aimedPoint_->y = std::max(aimedPoint_->y, room_.fieldView.gunCenter(ownSeat->seatNumber).y);
  Gun* gun = room_.part<Guns>()->gun(ownSeat->seatNumber);
  // While the gun follows fish, the point is still stored above, but turning to it would pull the
  // barrels off their targets.
  if (gun && aimMode(*ownSeat) != AimMode::AtFish)
    gun->turnTo(room_.fieldView.gunAngle(ownSeat->seatNumber, *aimedPoint_));
}

void Trigger::update(double seconds) {
  SeatRecord* ownSeat = room_.ownSeat();
  if (!ownSeat || !ownSeat->hasFullRecord || room_.awaitsState() || !isConnected_) return;
  secondsSinceShot_ += seconds;
  // Done in each frame, not just for a shot, so that the barrels follow moving fish and the marks
  // disappear as soon as the mode changes.
  if (aimMode(*ownSeat) == AimMode::AtFish)
    aimAtFish(*ownSeat);
  else
    locks_.pause();
  // With an interval of 0.2 s, 12 frames that add up to 0.1995 s pass the limit of 0.198 s.
  // Without the tolerance, the shot would wait for a 13th frame.
  if (!wantsToShoot(*ownSeat) || secondsSinceShot_ < ownSeat->fireInterval() - kToleranceSeconds)
    return;
  // A refused shot is thus tried again after a full interval, not in the next frame.
  secondsSinceShot_ = 0;  // also after a shot that is refused below
  hasPendingTap_ = false;
  if (canShootOrWarn(*ownSeat)) shoot(*ownSeat);
  shotAttempted();
}

bool Trigger::wantsToShoot(const SeatRecord& ownSeat) const {
  if (ownSeat.specialWeapon) return false;
  // Locked guns need no touch. The fury with a free aim needs a finger or a tap, because auto-fire
  // below applies only to plain shots.
  if (aimMode(ownSeat) == AimMode::AtFish || hasPendingTap_ || room_.roomData.firingTouchId)
    return true;
  return room_.part<Guns>()->isAutoFireOn && aimMode(ownSeat) == AimMode::InDirection;
}

bool Trigger::canShootOrWarn(const SeatRecord& ownSeat) {
  const Zone& zone = room_.zone;
  if (zone.shotsCostCoins && !ownSeat.canPayShot(ownSeat.runningPropId)) {
    room_.part<Relief>()->offerIfNeeded(ownSeat);
    return false;
  }
  if (zone.limitsBullets && !room_.part<Bullets>()->isBelowBulletLimit()) return false;
  const bool hasBullets = !zone.raceBulletId || ownSeat.itemCount(zone.raceBulletId) > 0;
  if (aimsAtFish(ownSeat)) return hasBullets;  // a locked gun fires by itself: no message
  // One message for each shortage: the flag is set with the first refused shot and cleared by the
  // next check that finds bullets.
  if (!hasBullets && !hasWarnedAboutBullets_) newTip("发射子弹数量不足");
  hasWarnedAboutBullets_ = !hasBullets;
  return hasBullets;
}

std::vector<Fish*> Trigger::aimAtFish(const SeatRecord& ownSeat) {
  Gun& gun = *room_.part<Guns>()->gun(ownSeat.seatNumber);
  // The result is either empty or has one fish per barrel, so index i is both the fish and its
  // barrel. If it is empty, the barrels keep their angles.
  const auto fish = locks_.chooseFish(gun.barrelCount());
  for (size_t i = 0; i < fish.size(); ++i)
    gun.turnTo(room_.fieldView.gunAngle(ownSeat.seatNumber, fish[i]->aimPoint()), i);
  return fish;
}

void Trigger::shoot(SeatRecord& ownSeat) {
  const FieldView& fieldView = room_.fieldView;
  Gun& gun = *room_.part<Guns>()->gun(ownSeat.seatNumber);
  if (aimMode(ownSeat) == AimMode::AtFish) {
    Value targets = Value::list();
    // The order of the ids is the order of the barrels; handlePropShot reads them back by the same
    // index.
    for (const Fish* fish : aimAtFish(ownSeat)) targets.push(fish->id);
    // Without fish nothing is sent, and there is no recoil or sound, but the interval has already
    // started again.
    if (!targets.size()) return;
    const bool isLock = ownSeat.runningPropId == KelporaDef::ItemID::Prop_Lock;
    cmd("kvor_special_bullet_fire_create", {{"lockFishId", targets}, {"isLock", isLock}});
  } else {
    // Before the first touch, the gun fires straight ahead.
    const Vec2 goal = aimedPoint_.value_or(fieldView.inFrontOf(ownSeat.seatNumber, 500));
    const float degrees = fieldView.gunAngle(ownSeat.seatNumber, goal);
    gun.turnTo(degrees);
    // The server's angles are clockwise, and y counts from the top.
    const Vec2 flippedGoal = fieldView.flipForOwnSeat(goal);
    if (aimMode(ownSeat) == AimMode::AtPoint)
      cmd("kvor_special_bullet_fire_create",
          {{"x", flippedGoal.x}, {"y", FieldView::kFieldSize.height - flippedGoal.y}});
    else
      cmd("kvor_bullet_create", {{"angle", -fieldView.flipAngleForOwnSeat(degrees)}});
  }
  // Recoil and sound don't wait for the server. The bullet and its cost follow when the server's
  // message reaches the handlers in Shots.cpp.
  for (size_t barrel = 0; barrel < gun.barrelCount(); ++barrel) gun.showRecoil(barrel);
  sounds().playEffect(tables().skins.skinOrDefault(ownSeat.skinId).fireSound);
  ownSeat.lastShotAt = VQTimeUtil::getCurrentServerTime();
}

REGISTER_ROOM_PART(Trigger, RoomLayer::Touch);

// The guns stop until the connection is back.
static const bool areHandlersAdded =
    Room::addHandlers({{"disconnect", [](Room& room, const Value&) {
                          // From now on update() returns early. Nothing in this Trigger sets the
                          // flag back, so firing needs the Trigger of a new Room.
                          room.part<Trigger>()->stopUntilReconnect();
                          room.part<Guns>()->isAutoFireOn = false;
                          if (SeatRecord* ownSeat = room.ownSeat()) ownSeat->propSecondsLeft = 0;
                        }}});
