// The drill, a special weapon. The player wins it with the crab that carries it, and shoots it
// once. It bounces off the edges and passes through all fish until the server makes it explode.
#include <algorithm>

#include "engine/core/PathPoint.h"
#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/node/MotionStreak.h"
#include "engine/node/Sprite.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Bullets.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Numbers.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/Pickup.h"
#include "module/kelpora/script/weapons/TimedButton.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/sdk/pb/Cmd.h"

namespace {

using Weapon = SeatRecord::Weapon;

constexpr double kGraceSeconds = 10;      // after its time is over, in case the server is late
constexpr double kMaxFlightSeconds = 60;  // in case the server never ends it
constexpr double kBlastSeconds = 1.2, kResultSeconds = 2.5;

// The id comes from the server's message, while the caller gives the time, because it means
// something different for an armed, a flying and an exploding drill.
Weapon drillWeapon(const Value& message, double secondsLeft) {
  return {.kind = Weapon::Drill, .id = message["drillId"].toInt(), .secondsLeft = secondsLeft};
}

// --- In flight ---

class Drill : public Node {
 public:
  const int64_t id;

  // A flight starts at shootTime and not at zero, so a player who enters late sees the drill where
  // it is by now. The muzzle depends on the heading, which is why heading_ is set first.
  Drill(Room& room, const SeatRecord& seat, const Value& shot)
      : id(shot["drillId"].toInt()), room_(room), isOwn_(seat.isSelf) {
    // The angle is the same on all screens, also on those that show the field upside down.
    heading_ = -float(shot["angle"].toDouble());
    from_ = room.fieldView.muzzle(seat.seatNumber, heading_);
    flightSeconds_ = secondsFromMillis(shot["shootTime"]);
    trail_ = &addChild(make<MotionStreak>("game/popup/picV213_game_guang.png", 50, 1));
    trail_->setBlend(Blend::Add);
    head_ = Ref(&showEffect("drillHead", *this, from_));
    const float offsetY = room.fieldView.isAtBottom(seat.seatNumber) ? 70 : -60;
    coinCounter_ = Ref(&showEffect("drillCounter", *this,
                                   room.fieldView.gunFoot(seat.seatNumber) + Vec2{0, offsetY}));
    scheduleUpdate([this](double seconds) { fly(seconds); });
    // This is the fallback if no blast arrives. endFlight() cancels it and sets a shorter time.
    runAction(sequence(wait(kMaxFlightSeconds), removeSelf()));
  }

  // Follows head_, so it also holds after announceBlast() has swapped the head for another effect,
  // and after endFlight() has hidden it.
  Vec2 position() const { return head_->getPosition(); }

  // Counts up from the amount shown last: after 300, a message with 500 runs from 300 to 500. A
  // message without gold leaves the counter alone.
  void showGold(const Value& gold) {
    if (gold.isNull()) return;
    effectPart(*coinCounter_, "amount")
        .runAction(countTo(1, std::exchange(shownGold_, gold.toInt()), gold.toInt()));
  }

  // Swaps the head for the bursting one, and does so once however often it is called. The drill
  // flies on, but from now on checkHits() reports nothing and the head is no longer turned. The
  // position is read before the old head is removed.
  void announceBlast() {
    if (std::exchange(isBlastAnnounced_, true)) return;
    const Vec2 headPosition = position();
    head_->removeFromParent();
    head_ = Ref(&showEffect("drillBursts", *this, headPosition));
  }

  // The drill explodes. The counter with the won coins stays visible for a moment.
  void endFlight() {
    unscheduleUpdate();
    head_->setVisible(false);
    // Drops the removal after kMaxFlightSeconds, which could otherwise come before the counter has
    // been visible long enough. The new removal follows after 1.2 + 2.5 = 3.7 seconds.
    stopAllActions();
    if (isOwn_) sounds().playEffect("BulletExplode");
    runAction(sequence(wait(kBlastSeconds + kResultSeconds), removeSelf()));
  }

 private:
  void fly(double seconds) {
    constexpr float kSpeed = 1000;
    flightSeconds_ += seconds;
    // The place is worked out from the muzzle and the whole flight time, not from the last frame,
    // so it doesn't depend on the frame rate. After 2.5 seconds the drill is 2500 points along its
    // bouncing path.
    const PathPoint pathPoint = pointAfterBounces(room_.fieldView.visibleArea(), from_, heading_,
                                                  kSpeed * float(flightSeconds_));
    head_->setPosition(pathPoint.position);
    trail_->setPosition(pathPoint.position);
    // The picture needs no turn at a heading of 90.
    if (!isBlastAnnounced_) head_->setRotation(90 - pathPoint.heading);
    checkHits(pathPoint.heading);
  }

  // Only the player who shot the drill reports the touched fish to the server.
  void checkHits(float heading) {
    constexpr float kHalfSize = 36;
    const Vec2 forward = Vec2::fromAngle(heading) * kHalfSize, sideways{-forward.y, forward.x};
    // The four corners go round a square with sides of 72 points, turned with the heading.
    const auto touchedFish = room_.part<Bullets>()->findTouchedFish(
        {position() + forward + sideways, position() + forward - sideways,
         position() - forward - sideways, position() - forward + sideways});
    std::vector<int64_t> touchedIds;
    for (Fish* fish : touchedFish) {
      touchedIds.push_back(fish->id);
      // A fish counts when the touch begins, not in every frame of it. If the last frame touched 4
      // and 5 and this one touches 5 and 6, only 6 is new. Fish 5 counts again if it loses contact
      // and is touched later.
      if (std::ranges::count(previousTouchedIds_, fish->id)) continue;
      fish->showHit();
      if (isBlastAnnounced_) continue;
      showEffect("drillHit", *this, fish->aimPoint());
      if (isOwn_) cmd("fish_drill_crash", {{"drillId", id}, {"fishId", fish->id}});
    }
    // Keeps all fish touched in this frame, not just the new ones. Otherwise a fish in lasting
    // contact would count again every second frame.
    previousTouchedIds_ = std::move(touchedIds);
  }

  Room& room_;
  const bool isOwn_;
  Vec2 from_;
  float heading_;
  double flightSeconds_;
  Ref<Node> head_, coinCounter_;
  // The trail is a child of this node, which keeps it alive, so a plain pointer is enough. The
  // head can be replaced during the flight.
  MotionStreak* trail_;
  int64_t shownGold_ = 0;
  bool isBlastAnnounced_ = false;
  std::vector<int64_t> previousTouchedIds_;
};

// Null if nobody has the seat or no drill flies for it. The cast relies on the figure stored under
// Weapon::Drill being a Drill, as launchDrill() stores it.
Drill* findFlyingDrill(Room& room, const Value& message) {
  const int64_t seatNumber = message["seat"].toInt();
  return room.seat(int(seatNumber)) ? static_cast<Drill*>(room.part<HeldWeapons>()->weaponFigure(
                                          int(seatNumber), Weapon::Drill))
                                    : nullptr;
}

// The weapon gets the same time limit as the flight of its figure. Storing the figure is what lets
// later messages find this drill through findFlyingDrill().
Drill& launchDrill(Room& room, SeatRecord& seat, const Value& shot) {
  HeldWeapons& weapons = *room.part<HeldWeapons>();
  weapons.setFired(seat, drillWeapon(shot, kMaxFlightSeconds));
  Drill& drill = weapons.addChild(make<Drill>(room, seat, shot));
  weapons.setWeaponFigure(seat.seatNumber, Weapon::Drill, drill);
  return drill;
}

// --- Before the shot ---

void addFireButton(Room& room, Node& weaponNode, int seatNumber, const Weapon& drill) {
  Node& button = weaponNode.addChild(loadLayout("kelpora/res/weapons/DrillFire.csb"));
  button.setPosition(room.fieldView.inFrontOf(seatNumber, 26));
  // The button leaves out the grace time, so it runs out 10 seconds before the weapon does. The
  // gun is looked up when the shot is made, for its angle at that moment. The angle is sent
  // negated and Drill negates it again: a gun at 60 sends -60 and the drill flies at 60.
  setUpTimedButton(button, drill.secondsLeft - kGraceSeconds, [&room, seatNumber, id = drill.id] {
    if (const Gun* gun = room.part<Guns>()->gun(seatNumber))
      cmd("fish_drill_shoot", {{"drillId", id}, {"angle", -gun->degrees()}});
  });
}

// The time runs from the server's message on, even while the drill waits for another weapon to end.
void armDrill(Room& room, SeatRecord& seat, const Value& drillRecord, double elapsed = 0) {
  // A record of the drill that is already in flight must not arm it a second time. A drill with
  // another id is armed as usual.
  if (const Drill* flyingDrill = findFlyingDrill(room, drillRecord);
      flyingDrill && flyingDrill->id == drillRecord["drillId"].toInt())
    return;
  // With a residueTime of 20000 and nothing elapsed, the weapon lasts 20 + 10 = 30 seconds.
  const Weapon weapon = drillWeapon(
      drillRecord, secondsFromMillis(drillRecord["residueTime"]) - elapsed + kGraceSeconds);
  room.part<HeldWeapons>()->arm(seat, weapon, [&](Node& node) {
    if (seat.isSelf) addFireButton(room, node, seat.seatNumber, weapon);
  });
}

void giveDrill(Catch& caught) {
  Room& room = caught.room;
  // If `dead` is false, the crab was caught earlier, and the server sends its unused drill again.
  if (!caught.message["dead"].toBool()) return armDrill(room, caught.seat, caught.message);
  auto icon = make<Sprite>("game/popup/picV212_game_bit.png");
  const int seatNumber = caught.seat.seatNumber;
  if (!room.fieldView.isAtBottom(seatNumber)) icon->setRotation(180);
  flyToOwner(room, caught.seat, icon, caught.position, room.fieldView.inFrontOf(seatNumber, 130),
             kFishDeathSeconds, [&room, drillRecord = caught.message](SeatRecord& seat) {
               armDrill(room, seat, drillRecord, kPickupSeconds);
             });
}

// --- Catches ---

void showDrillHit(Catch& caught) {
  payBossCatch(caught);
  if (Drill* drill = findFlyingDrill(caught.room, caught.message))
    drill->showGold(caught.message["drillGold"]);
}

// Ends the flight, keeps the weapon marked as fired while blast and result are visible, and shows
// gold and win plate when the blast effect calls back. If this screen has no flying drill, the
// blast is shown in the middle of the field.
void showBlast(Catch& caught) {
  payBossCatch(caught);
  Room& room = caught.room;
  const Value& message = caught.message;
  Drill* flyingDrill = findFlyingDrill(room, message);
  if (flyingDrill) flyingDrill->endFlight();
  room.part<HeldWeapons>()->setFired(caught.seat,
                                     drillWeapon(message, kBlastSeconds + kResultSeconds));
  const Vec2 position = flyingDrill ? flyingDrill->position() : FieldView::kMiddle;
  showEffect(
      "drillBlast", *room.part<HeldWeapons>(), position,
      [&room, message, seatNumber = caught.seat.seatNumber, cannonLevel = caught.cannonLevel] {
        // The drill is looked up again, because the node found above may be gone when the effect
        // calls back.
        if (Drill* drill = findFlyingDrill(room, message)) drill->showGold(message["drillGold"]);
        const FishKind* drillCrab = tables().fish.getRecordByName("bitfish");
        const int64_t coins = message["drillGold"].toInt();
        if (drillCrab)
          showWinPlate(room, {.seatNumber = seatNumber,
                              .fishKind = *drillCrab,
                              .coins = coins,
                              .cannonLevel = cannonLevel});
      });
}

// Setting this constant registers the rules before any message needs them. In the rules for the
// bomb, the fish die when the blast time is over, and the usual win plate is off because
// showBlast() shows its own.
const bool areRulesAdded =
    Catch::addRules({.name = "fish_drill_info",
                     .fishField = "drillId",
                     .cannonLevelField = "",
                     .skillField = ""},
                    {{.hasFlyingCoins = false,
                      .itemDelay = 0.5,
                      .showsWinPlate = false,
                      .beforeShowing = clearWonCoins,
                      .extraStep = giveDrill}}) &&
    Catch::addRules({.name = "fish_drill_crash", .cannonLevelField = "drillMulti"},
                    {{.countsForBounty = false, .extraStep = showDrillHit}}) &&
    Catch::addRules(
        {.name = "fish_drill_bomb", .fishField = "fishIds", .cannonLevelField = "drillMulti"},
        {{.firstDiesAfter = kBlastSeconds,
          .othersDieAfter = kBlastSeconds,
          .showsWinPlate = false,
          .countsForBounty = false,
          .extraStep = showBlast}});

const bool areHandlersAdded = Room::addHandlers({
    {"fish_drill_shoot",
     [](Room& room, SeatRecord& seat, const Value& shot) { launchDrill(room, seat, shot); }},
    // This drill was already in flight when the player entered. The seat holds no drill, so its gun
    // can shoot.
    {"fish_drill_shoot_info",
     [](Room& room, SeatRecord& seat, const Value& shot) {
       Drill& drill = launchDrill(room, seat, shot);
       drill.showGold(shot["drillGold"]);
       // If the blast was already announced, its message won't reach this player, so the drill is
       // switched to the bursting head here.
       if (shot.has("bombTime")) drill.announceBlast();
     }},
    {"fish_drill_shoot_fail",
     [](Room& room, const Value&) {
       // Only a drill still waiting for its shot is taken away. One that is already fired, or
       // another weapon, stays.
       SeatRecord* ownSeat = room.ownSeat();
       if (ownSeat && ownSeat->specialWeapon.kind == Weapon::Drill &&
           !ownSeat->specialWeapon.isFired)
         room.part<HeldWeapons>()->disarm(*ownSeat, ownSeat->specialWeapon);
     }},
    {"fish_drill_begin_bomb",
     [](Room& room, const Value& message) {
       if (Drill* drill = findFlyingDrill(room, message)) drill->announceBlast();
     }},
});

}  // namespace
