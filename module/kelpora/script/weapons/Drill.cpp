// The drill, a special weapon. The player wins it with the crab that carries it, and shoots it
// once. It bounces off the edges and passes through all fish until the server makes it explode.
#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/anim/MotionStreak.h"
#include "engine/core/PathPoint.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/effects/Numbers.h"
#include "module/kelpora/script/guns/Bullets.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/Pickup.h"
#include "module/kelpora/script/weapons/TimedButton.h"
#include "module/sdk/pb/Cmd.h"

namespace {

using Weapon = SeatRecord::Weapon;

constexpr double kGraceSeconds = 10;      // after its time is over, in case the server is late
constexpr double kMaxFlightSeconds = 60;  // in case the server never ends it
constexpr double kBlastSeconds = 1.2, kResultSeconds = 2.5;

Weapon drillWeapon(const Value& message, double seconds) {
  return {.kind = Weapon::Drill, .id = message["drillId"].toInt(), .secondsLeft = seconds};
}

// --- In flight ---

class Drill : public Node {
 public:
  const int64_t id;

  Drill(Room& room, const SeatRecord& seat, const Value& shot)
      : id(shot["drillId"].toInt()), room_(room), isOwn_(seat.isSelf) {
    // The angle is the same on all screens, also on those that show the field upside down.
    heading_ = -float(shot["angle"].toDouble());
    from_ = room.fieldView.muzzle(seat.seat, heading_);
    age_ = secondsOf(shot["shootTime"]);
    trail_ = &addChild(make<MotionStreak>("game/popup/picV213_game_guang.png", 50, 1));
    trail_->setBlend(Blend::Add);
    head_ = Ref(&showEffect("drillHead", *this, from_));
    const float offsetY = room.fieldView.isBelow(seat.seat) ? 70 : -60;
    counter_ =
        Ref(&showEffect("drillCounter", *this, room.fieldView.foot(seat.seat) + Vec2{0, offsetY}));
    scheduleUpdate([this](double seconds) { fly(seconds); });
    runAction(sequence(wait(kMaxFlightSeconds), removeSelf()));
  }

  Vec2 position() const { return head_->getPosition(); }

  void showGold(const Value& gold) {
    if (gold.isNull()) return;
    effectPart(*counter_, "amount")
        .runAction(countTo(1, std::exchange(gold_, gold.toInt()), gold.toInt()));
  }

  void turnRed() {
    if (std::exchange(isRed_, true)) return;
    const Vec2 headPosition = position();
    head_->removeFromParent();
    head_ = Ref(&showEffect("drillBursts", *this, headPosition));
  }

  // The counter with the won coins stays visible for a moment.
  void burst() {
    unscheduleUpdate();
    head_->setVisible(false);
    stopAllActions();
    if (isOwn_) sounds().playEffect("BulletExplode");
    runAction(sequence(wait(kBlastSeconds + kResultSeconds), removeSelf()));
  }

 private:
  void fly(double seconds) {
    constexpr float kSpeed = 1000;
    age_ += seconds;
    const PathPoint pathPoint =
        travelBounce(room_.fieldView.visibleArea(), from_, heading_, kSpeed * float(age_));
    head_->setPosition(pathPoint.position);
    trail_->setPosition(pathPoint.position);
    if (!isRed_) head_->setRotation(90 - pathPoint.heading);
    checkHits(pathPoint.heading);
  }

  // Only the player who shot the drill reports the touched fish to the server.
  void checkHits(float heading) {
    constexpr float kHalfSize = 36;
    const Vec2 forward = Vec2::fromAngle(heading) * kHalfSize, sideways{-forward.y, forward.x};
    const auto touchedFish = room_.part<Bullets>()->touchedFish(
        {position() + forward + sideways, position() + forward - sideways,
         position() - forward - sideways, position() - forward + sideways});
    std::vector<int64_t> touchedIds;
    for (Fish* fish : touchedFish) {
      touchedIds.push_back(fish->id);
      if (std::ranges::count(touchedIds_, fish->id)) continue;
      fish->flinch();
      if (isRed_) continue;
      showEffect("drillHit", *this, fish->aimPoint());
      if (isOwn_) cmd("fish_drill_crash", {{"drillId", id}, {"fishId", fish->id}});
    }
    touchedIds_ = std::move(touchedIds);
  }

  Room& room_;
  const bool isOwn_;
  Vec2 from_;
  float heading_;
  double age_;
  Ref<Node> head_, counter_;
  MotionStreak* trail_;
  int64_t gold_ = 0;
  bool isRed_ = false;
  std::vector<int64_t> touchedIds_;
};

Drill* findDrill(Room& room, const Value& message) {
  const int64_t seat = message["seat"].toInt();
  return room.seat(int(seat))
             ? static_cast<Drill*>(room.part<HeldWeapons>()->flight(int(seat), Weapon::Drill))
             : nullptr;
}

Drill& launch(Room& room, SeatRecord& seat, const Value& shot) {
  HeldWeapons& weapons = *room.part<HeldWeapons>();
  weapons.fire(seat, drillWeapon(shot, kMaxFlightSeconds));
  Drill& flying = weapons.addChild(make<Drill>(room, seat, shot));
  weapons.setFlight(seat.seat, Weapon::Drill, flying);
  return flying;
}

// --- Before the shot ---

void addButton(Room& room, Node& node, int seat, const Weapon& drill) {
  Node& button = node.addChild(loadLayout("kelpora/res/weapons/DrillFire.csb"));
  button.setPosition(room.fieldView.inFrontOf(seat, 26));
  pressAfter(button, drill.secondsLeft - kGraceSeconds, [&room, seat, id = drill.id] {
    if (const Gun* gun = room.part<Guns>()->gun(seat))
      cmd("fish_drill_shoot", {{"drillId", id}, {"angle", -gun->degrees()}});
  });
}

// The time runs from the server's message on, even while the drill waits for another weapon to end.
void arm(Room& room, SeatRecord& seat, const Value& prize, double elapsed = 0) {
  if (const Drill* flying = findDrill(room, prize);
      flying && flying->id == prize["drillId"].toInt())
    return;
  const Weapon weapon =
      drillWeapon(prize, secondsOf(prize["residueTime"]) - elapsed + kGraceSeconds);
  room.part<HeldWeapons>()->arm(seat, weapon, [&](Node& node) {
    if (seat.isSelf) addButton(room, node, seat.seat, weapon);
  });
}

void giveDrill(Catch& caught) {
  Room& room = caught.room;
  if (!caught.message["dead"].toBool()) return arm(room, caught.seat, caught.message);
  auto icon = make<Sprite>("game/popup/picV212_game_bit.png");
  const int seat = caught.seat.seat;
  if (!room.fieldView.isBelow(seat)) icon->setRotation(180);
  flyToHand(room, caught.seat, icon, caught.from, room.fieldView.inFrontOf(seat, 130),
            kFishDeathSeconds, [&room, prize = caught.message](SeatRecord& seat) {
              arm(room, seat, prize, kPickupSeconds);
            });
}

// --- Catches ---

void showTouch(Catch& caught) {
  payBoss(caught);
  if (Drill* drill = findDrill(caught.room, caught.message))
    drill->showGold(caught.message["drillGold"]);
}

void showBlast(Catch& caught) {
  payBoss(caught);
  Room& room = caught.room;
  const Value& message = caught.message;
  Drill* flying = findDrill(room, message);
  if (flying) flying->burst();
  room.part<HeldWeapons>()->fire(caught.seat, drillWeapon(message, kBlastSeconds + kResultSeconds));
  const Vec2 position = flying ? flying->position() : FieldView::kMiddle;
  showEffect("drillBlast", *room.part<HeldWeapons>(), position,
             [&room, message, seat = caught.seat.seat, level = caught.level] {
               if (Drill* drill = findDrill(room, message)) drill->showGold(message["drillGold"]);
               const FishKind* crab = tables().fish.getRecordByName("bitfish");
               const int64_t coins = message["drillGold"].toInt();
               if (crab)
                 showPlate(room, {.seat = seat, .kind = *crab, .coins = coins, .level = level});
             });
}

const bool catches =
    Catch::addRules({.name = "fish_drill_info", .fish = "drillId", .level = "", .skill = ""},
                    {{.coins = false,
                      .itemsAfter = 0.5,
                      .plate = false,
                      .prepare = payNothing,
                      .showMore = giveDrill}}) &&
    Catch::addRules({.name = "fish_drill_crash", .level = "drillMulti"},
                    {{.countsForBounty = false, .showMore = showTouch}}) &&
    Catch::addRules({.name = "fish_drill_bomb", .fish = "fishIds", .level = "drillMulti"},
                    {{.firstDiesAfter = kBlastSeconds,
                      .othersDieAfter = kBlastSeconds,
                      .plate = false,
                      .countsForBounty = false,
                      .showMore = showBlast}});

const bool shots = Room::addHandlers({
    {"fish_drill_shoot",
     [](Room& room, SeatRecord& seat, const Value& shot) { launch(room, seat, shot); }},
    // This drill was already in flight when the player entered. The seat holds no drill, so its gun
    // can shoot.
    {"fish_drill_shoot_info",
     [](Room& room, SeatRecord& seat, const Value& shot) {
       Drill& drill = launch(room, seat, shot);
       drill.showGold(shot["drillGold"]);
       if (shot["bombTime"].toInt() > 0) drill.turnRed();
     }},
    {"fish_drill_shoot_fail",
     [](Room& room, const Value&) {
       SeatRecord* ownSeat = room.ownSeat();
       if (ownSeat && ownSeat->weapon.kind == Weapon::Drill && !ownSeat->weapon.fired)
         room.part<HeldWeapons>()->disarm(*ownSeat, ownSeat->weapon);
     }},
    {"fish_drill_begin_bomb",
     [](Room& room, const Value& message) {
       if (Drill* drill = findDrill(room, message)) drill->turnRed();
     }},
});

}  // namespace
