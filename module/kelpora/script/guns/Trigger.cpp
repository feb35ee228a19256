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
constexpr double kSlack = 0.002;

enum class Aims { Ahead, AtFish, AtPoint };
Aims aims(const SeatRecord& own) {
  if (own.runningProp == KelporaDef::ItemID::Prop_Lock) return Aims::AtFish;
  if (own.runningProp != KelporaDef::ItemID::Prop_Violent) return Aims::Ahead;
  return tables().skins.worn(own.skinId).autoLock ? Aims::AtFish : Aims::AtPoint;
}

}  // namespace

Trigger::Trigger(Room& room) : room_(room), locks_(room) {
  setContentSize(FieldView::kField);
  const auto up = [this](const Touch& touch) {
    if (finger_ != touch.id) return false;
    finger_.reset();
    room_.roomData.firingFinger.reset();
    return true;
  };
  setTouchListener({.began = [this](const Touch& touch) { return began(touch); },
                    .moved = [this](const Touch& touch) { aim(touch); },
                    .ended =
                        [this, up](const Touch& touch) {
                          if (up(touch)) lifted(convertToNodeSpace(touch.point));
                        },
                    .cancelled = up});
  scheduleUpdate([this](double seconds) { update(seconds); });
}

void Trigger::onEnter() {
  auto& trigger = room_.roomData.firingFinger;
  const auto touch = trigger ? director().takeTouch(*trigger, *this) : std::nullopt;
  if (!touch) return trigger.reset();
  finger_ = touch->id;
  aim(*touch);
}

// Only the last finger is used.
TouchClaim Trigger::began(const Touch& touch) {
  finger_ = touch.id;
  touched();
  aim(touch);
  const SeatRecord* own = room_.ownSeat();
  auto& trigger = room_.roomData.firingFinger;
  trigger = touchHandler ? std::nullopt : finger_;
  wasTapped_ = trigger && own && !own->weapon;
  if (const auto act = touchHandler)  // a copy, because the call may replace it
    act(convertToNodeSpace(touch.point));
  else if (own && aims(*own) == Aims::AtFish)
    if (Fish* fish = room_.part<FishField>()->fishAt(convertToNodeSpace(touch.point)))
      locks_.take(*fish);
  return TouchClaim::Yes;
}

// The point is never below the centre of the gun, so the gun can point to the side but not down.
void Trigger::aim(const Touch& touch) {
  if (finger_ != touch.id) return;
  point_ = convertToNodeSpace(touch.point);
  const SeatRecord* own = room_.ownSeat();
  if (!own) return;
  point_->y = std::max(point_->y, room_.fieldView.center(own->seat).y);
  Gun* gun = room_.part<Guns>()->gun(own->seat);
  if (gun && aims(*own) != Aims::AtFish) gun->turn(room_.fieldView.aim(own->seat, *point_));
}

void Trigger::update(double seconds) {
  SeatRecord* own = room_.ownSeat();
  if (!own || !own->entered || room_.awaitsState() || !hasLine_) return;
  sinceShot_ += seconds;
  aims(*own) == Aims::AtFish ? void(follow(*own)) : locks_.rest();
  if (!isPulled(*own) || sinceShot_ < own->fireInterval() - kSlack) return;
  sinceShot_ = 0;  // also after a shot that is refused below
  wasTapped_ = false;
  if (mayShoot(*own)) shoot(*own);
  pulled();
}

bool Trigger::isPulled(const SeatRecord& own) const {
  if (own.weapon) return false;
  if (aims(own) == Aims::AtFish || wasTapped_ || room_.roomData.firingFinger) return true;
  return room_.part<Guns>()->autoFire && aims(own) == Aims::Ahead;
}

bool Trigger::mayShoot(const SeatRecord& own) {
  const Zone& zone = room_.zone;
  if (zone.coinCheck && !own.canShoot(own.runningProp)) {
    room_.part<Relief>()->offer(own);
    return false;
  }
  if (zone.bulletCap && !room_.part<Bullets>()->mayFire()) return false;
  const bool hasBullets = !zone.raceBullet || own.item(zone.raceBullet) > 0;
  if (!hasBullets && !hasWarned_) newTip("发射子弹数量不足");
  hasWarned_ = !hasBullets;
  return hasBullets;
}

std::vector<Fish*> Trigger::follow(const SeatRecord& own) {
  Gun& gun = *room_.part<Guns>()->gun(own.seat);
  const auto fish = locks_.aim(gun.barrels());
  for (size_t i = 0; i < fish.size(); ++i)
    gun.turn(room_.fieldView.aim(own.seat, fish[i]->aim()), i);
  return fish;
}

void Trigger::shoot(SeatRecord& own) {
  const FieldView& sight = room_.fieldView;
  Gun& gun = *room_.part<Guns>()->gun(own.seat);
  if (aims(own) == Aims::AtFish) {
    Value targets = Value::list();
    for (const Fish* fish : follow(own)) targets.push(fish->id);
    if (!targets.size()) return;
    const bool isLock = own.runningProp == KelporaDef::ItemID::Prop_Lock;
    cmd("kvor_special_bullet_fire_create", {{"lockFishId", targets}, {"isLock", isLock}});
  } else {
    const Vec2 at = point_.value_or(sight.inFrontOf(own.seat, 500));
    const float degrees = sight.aim(own.seat, at);
    gun.turn(degrees);
    // The server's angles are clockwise, and y counts from the top.
    const Vec2 place = sight.toScreen(at);
    if (aims(own) == Aims::AtPoint)
      cmd("kvor_special_bullet_fire_create",
          {{"x", place.x}, {"y", FieldView::kField.height - place.y}});
    else
      cmd("kvor_bullet_create", {{"angle", -sight.toScreenAngle(degrees)}});
  }
  for (size_t barrel = 0; barrel < gun.barrels(); ++barrel) gun.kick(barrel);
  sounds().playEffect(tables().skins.worn(own.skinId).fireSound);
  own.lastFireTime = VQTimeUtil::getCurrentServerTime();
}

REGISTER_ROOM_PART(Trigger, RoomLayer::Touch);

// The guns stop until the connection is back.
static const bool line = Room::addHandlers({{"disconnect", [](Room& room, const Value&) {
                                               room.part<Trigger>()->connectionLost();
                                               room.part<Guns>()->autoFire = false;
                                               if (SeatRecord* own = room.ownSeat())
                                                 own->skillTime = 0;
                                             }}});
