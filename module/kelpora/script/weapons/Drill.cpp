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

constexpr double kGrace = 10;    // s after its time is over, in case the server is late
constexpr double kLongest = 60;  // s of flight, in case the server never ends it
constexpr double kBlast = 1.2, kAfterBlast = 2.5;

Weapon drill(const Value& message, double seconds) {
  return {.kind = Weapon::Drill, .id = message["drillId"].toInt(), .seconds = seconds};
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
    const float side = room.fieldView.isBelow(seat.seat) ? 70 : -60;
    counter_ =
        Ref(&showEffect("drillCounter", *this, room.fieldView.foot(seat.seat) + Vec2{0, side}));
    scheduleUpdate([this](double seconds) { fly(seconds); });
    runAction(sequence(wait(kLongest), removeSelf()));
  }

  Vec2 place() const { return head_->getPosition(); }

  void count(const Value& gold) {
    if (gold.isNull()) return;
    effectPart(*counter_, "amount")
        .runAction(countTo(1, std::exchange(gold_, gold.toInt()), gold.toInt()));
  }

  void turnRed() {
    if (std::exchange(isRed_, true)) return;
    const Vec2 at = place();
    head_->removeFromParent();
    head_ = Ref(&showEffect("drillBursts", *this, at));
  }

  // The counter with the won coins stays visible for a moment.
  void burst() {
    unscheduleUpdate();
    head_->setVisible(false);
    stopAllActions();
    if (isOwn_) sounds().playEffect("BulletExplode");
    runAction(sequence(wait(kBlast + kAfterBlast), removeSelf()));
  }

 private:
  void fly(double seconds) {
    constexpr float kSpeed = 1000;
    age_ += seconds;
    const PathPoint now =
        travelBounce(room_.fieldView.visibleArea(), from_, heading_, kSpeed * float(age_));
    head_->setPosition(now.position);
    trail_->setPosition(now.position);
    if (!isRed_) head_->setRotation(90 - now.heading);
    touch(now.heading);
  }

  // Only the player who shot the drill reports the touched fish to the server.
  void touch(float heading) {
    constexpr float kHalf = 36;
    const Vec2 ahead = Vec2::fromAngle(heading) * kHalf, aside{-ahead.y, ahead.x};
    const auto met = room_.part<Bullets>()->met({place() + ahead + aside, place() + ahead - aside,
                                                 place() - ahead - aside, place() - ahead + aside});
    std::vector<int64_t> inside;
    for (Fish* fish : met) {
      inside.push_back(fish->id);
      if (std::ranges::count(inside_, fish->id)) continue;
      fish->flinch();
      if (isRed_) continue;
      showEffect("drillHit", *this, fish->aim());
      if (isOwn_) cmd("fish_drill_crash", {{"drillId", id}, {"fishId", fish->id}});
    }
    inside_ = std::move(inside);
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
  std::vector<int64_t> inside_;
};

Drill* find(Room& room, const Value& message) {
  const int64_t seat = message["seat"].toInt();
  return room.seat(int(seat))
             ? static_cast<Drill*>(room.part<HeldWeapons>()->flight(int(seat), Weapon::Drill))
             : nullptr;
}

Drill& launch(Room& room, SeatRecord& seat, const Value& shot) {
  HeldWeapons& hand = *room.part<HeldWeapons>();
  hand.fire(seat, drill(shot, kLongest));
  Drill& flying = hand.addChild(make<Drill>(room, seat, shot));
  hand.setFlight(seat.seat, Weapon::Drill, flying);
  return flying;
}

// --- Before the shot ---

void addButton(Room& room, Node& held, int seat, const Weapon& drill) {
  Node& button = held.addChild(loadLayout("kelpora/res/weapons/DrillFire.csb"));
  button.setPosition(room.fieldView.inFrontOf(seat, 26));
  pressAfter(button, drill.seconds - kGrace, [&room, seat, id = drill.id] {
    if (const Gun* gun = room.part<Guns>()->gun(seat))
      cmd("fish_drill_shoot", {{"drillId", id}, {"angle", -gun->degrees()}});
  });
}

// The time runs from the server's message on, even while the drill waits for another weapon to end.
void arm(Room& room, SeatRecord& seat, const Value& won, double passed = 0) {
  if (const Drill* flying = find(room, won); flying && flying->id == won["drillId"].toInt()) return;
  const Weapon weapon = drill(won, secondsOf(won["residueTime"]) - passed + kGrace);
  room.part<HeldWeapons>()->arm(seat, weapon, [&](Node& held) {
    if (seat.isSelf) addButton(room, held, seat.seat, weapon);
  });
}

void give(Catch& caught) {
  Room& room = caught.room;
  if (!caught.message["dead"].toBool()) return arm(room, caught.seat, caught.message);
  auto icon = make<Sprite>("game/popup/picV212_game_bit.png");
  const int seat = caught.seat.seat;
  if (!room.fieldView.isBelow(seat)) icon->setRotation(180);
  flyToHand(room, caught.seat, icon, caught.from, room.fieldView.inFrontOf(seat, 130), kAfterFish,
            [&room, won = caught.message](SeatRecord& seat) { arm(room, seat, won, kPickedUp); });
}

// --- Catches ---

void touch(Catch& caught) {
  payBoss(caught);
  if (Drill* drill = find(caught.room, caught.message)) drill->count(caught.message["drillGold"]);
}

void blast(Catch& caught) {
  payBoss(caught);
  Room& room = caught.room;
  const Value& message = caught.message;
  Drill* flying = find(room, message);
  if (flying) flying->burst();
  room.part<HeldWeapons>()->fire(caught.seat, drill(message, kBlast + kAfterBlast));
  const Vec2 at = flying ? flying->place() : FieldView::kMiddle;
  showEffect("drillBlast", *room.part<HeldWeapons>(), at,
             [&room, message, seat = caught.seat.seat, level = caught.level] {
               if (Drill* drill = find(room, message)) drill->count(message["drillGold"]);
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
                      .showMore = give}}) &&
    Catch::addRules({.name = "fish_drill_crash", .level = "drillMulti"},
                    {{.bounty = false, .showMore = touch}}) &&
    Catch::addRules({.name = "fish_drill_bomb", .fish = "fishIds", .level = "drillMulti"},
                    {{.firstDiesAfter = kBlast,
                      .othersDieAfter = kBlast,
                      .plate = false,
                      .bounty = false,
                      .showMore = blast}});

const bool shots = Room::addHandlers({
    {"fish_drill_shoot",
     [](Room& room, SeatRecord& seat, const Value& shot) { launch(room, seat, shot); }},
    // This drill was already in flight when the player entered. The seat holds no drill, so its gun
    // can shoot.
    {"fish_drill_shoot_info",
     [](Room& room, SeatRecord& seat, const Value& shot) {
       Drill& drill = launch(room, seat, shot);
       drill.count(shot["drillGold"]);
       if (shot["bombTime"].toInt() > 0) drill.turnRed();
     }},
    {"fish_drill_shoot_fail",
     [](Room& room, const Value&) {
       SeatRecord* own = room.ownSeat();
       if (own && own->weapon.kind == Weapon::Drill && !own->weapon.fired)
         room.part<HeldWeapons>()->disarm(*own, own->weapon);
     }},
    {"fish_drill_begin_bomb",
     [](Room& room, const Value& message) {
       if (Drill* drill = find(room, message)) drill->turnRed();
     }},
});

}  // namespace
