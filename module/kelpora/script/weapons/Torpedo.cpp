/*
 * Keeps a queue of flying torpedoes for each seat, animates them and matches them with the blasts
 * that the server reports. A touch while aiming sends only a request; the flight starts with the
 * server's notice. When one of the player's own torpedoes lands, this client reports it, and the
 * server's message of the same name then removes it from the queue and shows the explosion. The
 * reports also stay in the room's data until that message comes, so they survive a change of the
 * view. Items that explode immediately never enter a queue.
 */
#include "module/kelpora/script/weapons/Torpedo.h"

#include <algorithm>
#include <array>
#include <deque>
#include <limits>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "engine/scene/Director.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kReplyTimeout = 10;  // until the server reports the blast

// All torpedoes in flight. The server's message about a blast names only the seat. So the torpedoes
// of a seat land in the order in which they were sent.
class Torpedoes : public Node {
 public:
  // The old reports are taken out of the room's data before they are sent again. Their torpedoes
  // aren't in the new queues, so removeLanded couldn't delete them later. When a player leaves,
  // only his records are cleared. A torpedo of his that is still rising then dives on the middle
  // of the field.
  explicit Torpedoes(Room& room) : room_(room) {
    room.playerLeft.connect(
        this, [this](int seatNumber) { torpedoesBySeat_.at(size_t(seatNumber)).clear(); });
    // Reports the landing of torpedoes that were in flight when the previous view was replaced, or
    // whose landing the server hasn't confirmed.
    for (const Value& landingReport : std::exchange(room.roomData.torpedoLandingReports, {}))
      cmd("fish_torpedo_bomb", landingReport);
    roomEntry().onBeforeLeaving.connect(
        this, [this] { landOwnTorpedoes(std::numeric_limits<double>::max()); });
    // In the background nothing is animated, but the server's fish swim on.
    director().onBackgroundTick.connect(this, [this] { landOwnTorpedoes(steadySeconds()); });
  }

  // Whether a torpedo flies to this fish, or a player who uses the lock or the fury prop shoots at
  // it.
  bool isAimedAt(int64_t fishId) const {
    for (size_t seatNumber = 0; seatNumber < torpedoesBySeat_.size(); ++seatNumber) {
      const SeatRecord* seat = room_.seat(int(seatNumber));
      // The locked fish is not reset when the prop ends, so it counts only while a prop is
      // running. Otherwise the fish would stay blocked for torpedoes.
      if (seat && seat->runningPropId && lockedFishIds_[seatNumber] == fishId) return true;
      if (std::ranges::count(torpedoesBySeat_[seatNumber], fishId, &Torpedo::fishId)) return true;
    }
    return false;
  }
  void setLockedFish(const SeatRecord& seat, int64_t fishId) {
    lockedFishIds_.at(size_t(seat.seatNumber)) = fishId;
  }

  void launch(const SeatRecord& seat, const Value& notice) {
    const double flightSeconds = secondsFromMillis(notice["animTime"]);
    const Torpedo torpedo{notice["torpedoId"].toInt(), notice["goldFishId"].toInt(),
                          room_.fieldView.flipForOwnSeat(serverPointOf(notice)),
                          steadySeconds() + flightSeconds};
    auto& torpedoes = torpedoesBySeat_.at(size_t(seat.seatNumber));
    // Must come before startFlight, which looks the torpedo up in the queue by its id to find its
    // goal.
    torpedoes.push_back(torpedo);
    if (seat.isSelf) room_.roomData.torpedoLandingReports.push_back(torpedo.landingReport());
    const RoomItem* item = tables().items.getRecordById(int(notice["torpedoTypeId"].toInt()));
    // The node is stored in the queued copy, since `torpedo` itself is constant and is used only
    // for its values.
    torpedoes.back().node =
        &startFlight(seat, torpedo, item ? item->torpedoAnim : "", flightSeconds);
    // In case the server never reports the blast.
    performWithDelay(
        [&torpedoes, id = torpedo.id] {
          // Searches by id, because other torpedoes may have left the queue in the meantime. With
          // an animTime of 2000 this runs after 12 seconds, and it changes nothing if the blast
          // was reported before.
          std::erase_if(torpedoes, [id](const Torpedo& other) { return other.id == id; });
        },
        flightSeconds + kReplyTimeout);
  }

  // Removes the torpedo that has exploded and returns its place, or `fallback` if there is none.
  // The player's own torpedoes are removed only after their landing was reported to the server.
  Vec2 removeLanded(const SeatRecord& seat, Vec2 fallback) {
    auto& torpedoes = torpedoesBySeat_.at(size_t(seat.seatNumber));
    // For another seat this is the oldest torpedo. For the player's own seat it is the oldest one
    // whose node is gone, which means that it has landed. If the first is still flying and the
    // second has landed, the second is taken.
    const auto found = std::ranges::find_if(
        torpedoes, [&seat](const Torpedo& torpedo) { return !seat.isSelf || !torpedo.node; });
    if (found == torpedoes.end()) return fallback;
    // Copied, because the erase destroys the element in the queue.
    const Torpedo landedTorpedo = *found;
    torpedoes.erase(found);
    // The server has confirmed this landing, so a later view must not report it again.
    std::erase(room_.roomData.torpedoLandingReports, landedTorpedo.landingReport());
    // Another player's torpedo may still be flying here when its blast arrives. Its flight is cut
    // short.
    if (landedTorpedo.node) landedTorpedo.node->removeFromParent();
    return landedTorpedo.goal;
  }

 private:
  struct Torpedo {
    int64_t id, fishId;
    Vec2 goal;       // where it lands
    double landsAt;  // time of the landing, as steadySeconds()
    // Becomes empty when the node is destroyed. For the player's own torpedoes this is the sign
    // that the landing was reported.
    Weak<Node> node = {};
    // Built from the ids alone, so the same torpedo always gives an equal value. That is how
    // removeLanded finds the stored report.
    Value landingReport() const { return {{"torpedoId", id}, {"fishId", fishId}}; }
  };

  // Ends the flights that should have landed by then. The server relies on this client's reports.
  void landOwnTorpedoes(double latestLandingAt) {
    const SeatRecord* ownSeat = room_.ownSeat();
    if (!ownSeat) return;
    for (const Torpedo& torpedo : torpedoesBySeat_.at(size_t(ownSeat->seatNumber))) {
      // A torpedo without a node has been reported already. At a clock time of 100, one that lands
      // at 98 is ended and one that lands at 103 flies on.
      if (!torpedo.node || torpedo.landsAt > latestLandingAt) continue;
      // Removing the node also stops its actions, so the dive can't report the same landing a
      // second time. The record stays in the queue until the server's blast.
      torpedo.node->removeFromParent();
      cmd("fish_torpedo_bomb", torpedo.landingReport());
    }
  }

  // Follows the fish as long as it is in the field. After that the last known place remains. The
  // result is stored, because removeLanded returns it as the centre of the blast. The middle of
  // the field is used only if the record itself is gone.
  Vec2 updateGoal(int seatNumber, int64_t torpedoId) {
    auto& torpedoes = torpedoesBySeat_.at(size_t(seatNumber));
    const auto found = std::ranges::find(torpedoes, torpedoId, &Torpedo::id);
    if (found == torpedoes.end()) return FieldView::kMiddle;
    if (const Fish* fish = room_.part<FishField>()->find(found->fishId))
      found->goal = fish->aimPoint();
    return found->goal;
  }

  // Flies to the side and off the screen, and then straight down on the fish.
  Node& startFlight(const SeatRecord& seat, const Torpedo& torpedo, const std::string& animation,
                    double flightSeconds) {
    auto& node = addChild(make<Skeleton>(tables().resources.figurePath("hedantou")));
    node.play(animation, Skeleton::Play::Loop);
    // The sign mirrors the whole path, so that seats on opposite sides both send the torpedo
    // across the field.
    const float directionY = room_.fieldView.directionToMiddle(seat.seatNumber).y;
    const Vec2 from = room_.fieldView.gunFoot(seat.seatNumber) + Vec2{60, 10},
               offScreenPoint = from + Vec2{0, 1280 * directionY};
    // At first away from the fish.
    const bool startsToLeft = updateGoal(seat.seatNumber, torpedo.id).x >= from.x;
    // If the start is at x = 300 and the fish at x = 800, the curve bends toward x = -100 before
    // it leaves the screen.
    const Vec2 curvePoint = from + Vec2{startsToLeft ? -400.f : 400.f, 200 * directionY};
    node.setPosition(from);
    node.setRotation(directionY * (startsToLeft ? -153 : -27));
    // The rise takes 60% of the time and the dive 40%: 3 and 2 seconds of a flight of 5. Together
    // they must give flightSeconds, because the stored landing time is based on it.
    const auto rise =
        ease(Ease::In, bezierTo(0.6 * flightSeconds, from, curvePoint, offScreenPoint), 0.5f);
    const auto turn = ease(
        Ease::In, rotateTo(0.6 * flightSeconds, directionY * (startsToLeft ? -70 : -110)), 0.5f);
    // Keeps the seat number and a copy of the torpedo, not a reference into the queue, whose
    // elements can be erased during the flight.
    const auto dive = [=, this, &node, seatNumber = seat.seatNumber, isOwn = seat.isSelf] {
      // Asks for the goal again, because the fish has swum on during the rise.
      const Vec2 goal = updateGoal(seatNumber, torpedo.id);
      // Only x changes. The node is still off the screen, so the jump to the side isn't seen and
      // the dive is vertical.
      node.setPositionX(goal.x);
      node.setRotation(directionY * 90);
      // The fish may have moved during the dive too, so the place of the blast is updated once
      // more. Only the owner's client reports the landing.
      const auto reportHit = [=, this] {
        updateGoal(seatNumber, torpedo.id);
        if (isOwn) cmd("fish_torpedo_bomb", torpedo.landingReport());
      };
      // The node removes itself after the report. This marks the torpedo as landed before the
      // server's answer is handled.
      node.runAction(sequence(ease(Ease::In, moveTo(0.4 * flightSeconds, goal), 0.5f),
                              call(reportHit), removeSelf()));
    };
    node.runAction(sequence(together(rise, turn), call(dive)));
    return node;
  }

  Room& room_;
  // Seat numbers go from 0 to 3. at() throws for others.
  std::array<std::deque<Torpedo>, 4> torpedoesBySeat_;
  std::array<int64_t, 4> lockedFishIds_{};  // the fish that each seat has shot at last
};
REGISTER_ROOM_PART(Torpedoes, RoomLayer::Drops);

// --- The blast ---

// The effect of an item that explodes immediately; null for torpedoes.
const char* immediateBlastEffect(int64_t itemId) {
  // The callers also use the result to tell the two groups of items apart, so an item that
  // explodes immediately needs a case here.
  switch (itemId) {
    case Grow::GOLDEN_CUDGEL_ID:
      return "goldenCudgel";
    case Grow::Nine_Thunder_Jade:
      return "nineThunders";
    case Grow::Tonifying_God_stone:
      return "skyStone";
    case Grow::YunLong_Jade:
      return "cloudDragon";
    default:
      return nullptr;
  }
}

void explode(Catch& caught) {
  Room& room = caught.room;
  const int64_t itemId = caught.message["torpedoTypeId"].toInt();
  const bool isDivine = itemId == Grow::TORPEDO_POSEIDON_ID || itemId == Grow::TORPEDO_SUPRE;
  // removeLanded must not be called for an item that explodes immediately. It has no entry in the
  // queue, and the call could remove a real torpedo of the same seat.
  const Vec2 blastPosition = immediateBlastEffect(itemId) ? caught.position
                                                          : room.part<Torpedoes>()->removeLanded(
                                                                caught.seat, caught.position);
  double delay = 0;
  // Three explosions form a triangle around the place, at 0, 0.3 and 0.6 seconds.
  for (const Vec2 offset : {Vec2{0, 250}, Vec2{-200, -200}, Vec2{200, -200}}) {
    caught.coinsLayer().performWithDelay(
        [&room, isDivine, position = blastPosition + offset] {
          showEffect(isDivine ? "divineTorpedo" : "torpedo", *room.part<Coins>(), position);
        },
        delay);
    delay += 0.3;
  }
  const Value addedItems = itemsOf(caught.message["addGrowId"], caught.message["addGrowValue"]);
  // Only the first added item is shown on the plate.
  if (addedItems.size())
    showWinPlate(room, caught.seat.seatNumber, "big 39", addedItems[0]["value"].toInt());
  if (caught.seat.isSelf) showBigWin(room, caught.message["torpedoGold"].toInt());
}

// The usual win plate is off, because explode shows its own.
const bool areRulesAdded = Catch::addRules({.name = "fish_torpedo_bomb",
                                            .fishField = "fishIds",
                                            .wonCoinsField = "torpedoGold",
                                            .cannonLevelField = "",
                                            .skillField = "",
                                            .itemsField = ""},
                                           {{.showsWinPlate = false,
                                             .countsForBounty = false,
                                             .countsForTasks = false,
                                             .extraStep = explode}});

const bool areHandlersAdded = Room::addHandlers({
    {"fish_use_torpedo",
     [](Room& room, SeatRecord& seat, const Value& notice) {
       const int64_t itemId = notice["torpedoTypeId"].toInt();
       if (seat.isSelf) {
         seat.setItemCount(int(itemId), notice["torpedoCnt"].toInt());
         // A torpedo counts as a shot, although the gun doesn't fire.
         seat.lastShotAt = VQTimeUtil::getCurrentServerTime();
         HeldWeapons& weapons = *room.part<HeldWeapons>();
         // Aiming ends here and not at the touch, so the player can choose again if the server
         // refuses.
         if (weapons.aimKind() == HeldWeapons::AimKind::Torpedo) weapons.stopAiming();
       }
       if (itemId == Grow::GOLDEN_CUDGEL_ID) sounds().playEffect("GoldenCudgelBtn");
       // Only the opening effect is shown now. The explosions follow with the message about the
       // blast.
       if (const char* effect = immediateBlastEffect(itemId))
         showEffect(effect, *room.part<Coins>(), FieldView::kMiddle);
       else
         room.part<Torpedoes>()->launch(seat, notice);
     }},
    {"fish_use_torpedo_fail",
     [](Room& room, const Value&) { room.part<HeldWeapons>()->handleRefusal(); }},
    {"kvor_special_bullet_fire_create",
     [](Room& room, const Value& shot) {
       // A missing seat becomes -1, so it isn't mistaken for seat 0. Of several locked fish only
       // the first is remembered.
       if (const SeatRecord* seat = room.seat(int(shot["seat"].toInt(-1))))
         room.part<Torpedoes>()->setLockedFish(*seat, shot["lockFishId"][0].toInt());
     }},
});

// --- Aiming ---

// Shows the torpedo's name, which flies out of the corner at the player's gun. After that it shows
// what to do.
Ref<Node> makePrompt(Room& room, int itemId) {
  // The player must have a seat.
  const int seatNumber = room.ownSeat()->seatNumber;
  const Vec2 gunFoot = room.fieldView.gunFoot(seatNumber);
  auto prompt = make<Node>();
  Node& glow = showEffect("overload", *prompt, {});
  const auto followBarrel = [&room, &glow, seatNumber](double) {  // at the end of the barrel
    if (const Gun* gun = room.part<Guns>()->gun(seatNumber))
      glow.setPosition(room.fieldView.muzzle(seatNumber, gun->degrees()));
  };
  glow.scheduleUpdate(followBarrel);
  // Places the glow for the first frame, before any update has run.
  followBarrel(0);
  const RoomItem* torpedo = tables().items.getRecordById(itemId);
  Node& layout = prompt->addChild(loadLayout("kelpora/res/weapons/Prompt.csb"));
  auto& label = static_cast<Label&>(layout.child("Text_prompt"));
  label.setText(torpedo ? torpedo->name : "");
  // Starts in the lower corner on the player's side. The name arrives above the gun after half a
  // second and stays for one more before the instruction replaces it.
  label.setPosition(room.fieldView.isLeft(seatNumber) ? 0 : FieldView::kFieldSize.width, 0);
  label.runAction(sequence(moveTo(0.5, gunFoot + Vec2{0, 220}), wait(1), call([&label] {
                             label.setText("点击黄金鱼发射");
                             label.runAction(repeatForever(sequence(fadeOut(0.5), fadeIn(0.5))));
                           })));
  return prompt;
}

}  // namespace

void aimTorpedo(Room& room, int itemId) {
  const Ref<Node> prompt = makePrompt(room, itemId);
  FishField& field = *room.part<FishField>();
  // False means that this touch has sent nothing: there was no suitable fish, or another torpedo
  // or a locked gun is already aimed at it.
  const auto requestLaunch = [&room, &field, itemId](Vec2 point) {
    const Fish* fish = field.fishAt(point, FishField::isTorpedoTarget);
    if (!fish) return false;
    if (room.part<Torpedoes>()->isAimedAt(fish->id)) {
      newTip("亲，该黄金鱼已被其他玩家锁定，请更换目标黄金鱼");
      return false;
    }
    cmd("fish_use_torpedo", {{"torpedoTypeId", itemId}, {"goldFishId", fish->id}});
    return true;
  };
  // This callback holds a reference to the prompt, so the prompt exists until aiming ends.
  const auto removePrompt = [&field, prompt] {
    prompt->removeFromParent();
    field.showHookAndTorpedoTargets(false, false);
  };
  HeldWeapons& weapons = *room.part<HeldWeapons>();
  // Comes before the prompt and the marks on the fish are shown. If it ends an earlier torpedo
  // aim, the callback of that aim hides the marks, and the new ones would be lost.
  weapons.startAiming(
      {.kind = HeldWeapons::AimKind::Torpedo, .onTouch = requestLaunch, .onEnd = removePrompt});
  weapons.addChild(prompt, 30);
  field.showHookAndTorpedoTargets(false, true);
}
