#include "module/kelpora/script/guns/Trigger.h"

#include <algorithm>

#include "engine/scene/Director.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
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

// 12 frames at 60 per second are often slightly shorter than 0.2 s.
constexpr double kToleranceSeconds = 0.002;

enum class AimMode { Ahead, AtFish, AtPoint };
AimMode aimMode(const SeatRecord& ownSeat) {
  if (ownSeat.runningProp == KelporaDef::ItemID::Prop_Lock) return AimMode::AtFish;
  if (ownSeat.runningProp != KelporaDef::ItemID::Prop_Violent) return AimMode::Ahead;
  return tables().skins.equipped(ownSeat.skinId).autoLock ? AimMode::AtFish : AimMode::AtPoint;
}

}  // namespace

Trigger::Trigger(Room& room) : room_(room), locks_(room) {
  setContentSize(FieldView::kField);
  const auto release = [this](const Touch& touch) {
    if (touchId_ != touch.id) return false;
    touchId_.reset();
    room_.roomData.firingTouch.reset();
    return true;
  };
  setTouchListener({.began = [this](const Touch& touch) { return handleTouch(touch); },
                    .moved = [this](const Touch& touch) { aim(touch); },
                    .ended =
                        [this, release](const Touch& touch) {
                          if (release(touch)) lifted(convertToNodeSpace(touch.point));
                        },
                    .cancelled = release});
  scheduleUpdate([this](double seconds) { update(seconds); });
}

void Trigger::onEnter() {
  auto& firingTouch = room_.roomData.firingTouch;
  const auto touch = firingTouch ? director().takeTouch(*firingTouch, *this) : std::nullopt;
  if (!touch) return firingTouch.reset();
  touchId_ = touch->id;
  aim(*touch);
}

// Only the last finger is used.
TouchClaim Trigger::handleTouch(const Touch& touch) {
  touchId_ = touch.id;
  touched();
  aim(touch);
  const SeatRecord* ownSeat = room_.ownSeat();
  auto& firingTouch = room_.roomData.firingTouch;
  firingTouch = touchHandler ? std::nullopt : touchId_;
  wasTapped_ = firingTouch && ownSeat && !ownSeat->weapon;
  if (const auto handler = touchHandler)  // a copy, because the call may replace it
    handler(convertToNodeSpace(touch.point));
  else if (ownSeat && aimMode(*ownSeat) == AimMode::AtFish)
    if (Fish* fish = room_.part<FishField>()->fishAt(convertToNodeSpace(touch.point)))
      locks_.lock(*fish);
  return TouchClaim::Yes;
}

// The point is never below the centre of the gun, so the gun can point to the side but not down.
void Trigger::aim(const Touch& touch) {
  if (touchId_ != touch.id) return;
  touchPoint_ = convertToNodeSpace(touch.point);
  const SeatRecord* ownSeat = room_.ownSeat();
  if (!ownSeat) return;
  touchPoint_->y = std::max(touchPoint_->y, room_.fieldView.center(ownSeat->seat).y);
  Gun* gun = room_.part<Guns>()->gun(ownSeat->seat);
  if (gun && aimMode(*ownSeat) != AimMode::AtFish)
    gun->turn(room_.fieldView.gunAngle(ownSeat->seat, *touchPoint_));
}

void Trigger::update(double seconds) {
  SeatRecord* ownSeat = room_.ownSeat();
  if (!ownSeat || !ownSeat->entered || room_.awaitsState() || !isConnected_) return;
  secondsSinceShot_ += seconds;
  aimMode(*ownSeat) == AimMode::AtFish ? void(aimAtFish(*ownSeat)) : locks_.pause();
  if (!isPulled(*ownSeat) || secondsSinceShot_ < ownSeat->fireInterval() - kToleranceSeconds)
    return;
  secondsSinceShot_ = 0;  // also after a shot that is refused below
  wasTapped_ = false;
  if (canShoot(*ownSeat)) shoot(*ownSeat);
  pulled();
}

bool Trigger::isPulled(const SeatRecord& ownSeat) const {
  if (ownSeat.weapon) return false;
  if (aimMode(ownSeat) == AimMode::AtFish || wasTapped_ || room_.roomData.firingTouch) return true;
  return room_.part<Guns>()->autoFire && aimMode(ownSeat) == AimMode::Ahead;
}

bool Trigger::canShoot(const SeatRecord& ownSeat) {
  const Zone& zone = room_.zone;
  if (zone.coinCheck && !ownSeat.canShoot(ownSeat.runningProp)) {
    room_.part<Relief>()->offerIfNeeded(ownSeat);
    return false;
  }
  if (zone.bulletCap && !room_.part<Bullets>()->canFire()) return false;
  const bool hasBullets = !zone.raceBullet || ownSeat.item(zone.raceBullet) > 0;
  if (!hasBullets && !hasWarned_) newTip("发射子弹数量不足");
  hasWarned_ = !hasBullets;
  return hasBullets;
}

std::vector<Fish*> Trigger::aimAtFish(const SeatRecord& ownSeat) {
  Gun& gun = *room_.part<Guns>()->gun(ownSeat.seat);
  const auto fish = locks_.chooseFish(gun.barrels());
  for (size_t i = 0; i < fish.size(); ++i)
    gun.turn(room_.fieldView.gunAngle(ownSeat.seat, fish[i]->aimPoint()), i);
  return fish;
}

void Trigger::shoot(SeatRecord& ownSeat) {
  const FieldView& fieldView = room_.fieldView;
  Gun& gun = *room_.part<Guns>()->gun(ownSeat.seat);
  if (aimMode(ownSeat) == AimMode::AtFish) {
    Value targets = Value::list();
    for (const Fish* fish : aimAtFish(ownSeat)) targets.push(fish->id);
    if (!targets.size()) return;
    const bool isLock = ownSeat.runningProp == KelporaDef::ItemID::Prop_Lock;
    cmd("kvor_special_bullet_fire_create", {{"lockFishId", targets}, {"isLock", isLock}});
  } else {
    const Vec2 goal = touchPoint_.value_or(fieldView.inFrontOf(ownSeat.seat, 500));
    const float degrees = fieldView.gunAngle(ownSeat.seat, goal);
    gun.turn(degrees);
    // The server's angles are clockwise, and y counts from the top.
    const Vec2 serverPoint = fieldView.toScreen(goal);
    if (aimMode(ownSeat) == AimMode::AtPoint)
      cmd("kvor_special_bullet_fire_create",
          {{"x", serverPoint.x}, {"y", FieldView::kField.height - serverPoint.y}});
    else
      cmd("kvor_bullet_create", {{"angle", -fieldView.toScreenAngle(degrees)}});
  }
  for (size_t barrel = 0; barrel < gun.barrels(); ++barrel) gun.kick(barrel);
  sounds().playEffect(tables().skins.equipped(ownSeat.skinId).fireSound);
  ownSeat.lastFireTime = VQTimeUtil::getCurrentServerTime();
}

REGISTER_ROOM_PART(Trigger, RoomLayer::Touch);

// The guns stop until the connection is back.
static const bool connectionLoss = Room::addHandlers({{"disconnect", [](Room& room, const Value&) {
                                                         room.part<Trigger>()->connectionLost();
                                                         room.part<Guns>()->autoFire = false;
                                                         if (SeatRecord* ownSeat = room.ownSeat())
                                                           ownSeat->propSecondsLeft = 0;
                                                       }}});
