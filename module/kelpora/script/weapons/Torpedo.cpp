#include "module/kelpora/script/weapons/Torpedo.h"

#include <algorithm>
#include <array>
#include <deque>
#include <limits>
#include <utility>

#include "engine/action/Actions.h"
#include "engine/core/Clock.h"
#include "engine/draw/Label.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kAnswer = 10;  // s that the server may take to report the blast

// All torpedoes in flight. The server's message about a blast names only the seat. So the torpedoes
// of a seat land in the order in which they were sent.
class Torpedoes : public Node {
 public:
  explicit Torpedoes(Room& room) : room_(room) {
    room.playerLeft.connect(this, [this](int seat) { underWay_.at(size_t(seat)).clear(); });
    // Reports the landing of torpedoes that were in flight when the previous view was replaced, or
    // whose landing the server hasn't confirmed.
    for (const Value& landing : std::exchange(room.roomData.torpedoes, {}))
      cmd("fish_torpedo_bomb", landing);
    roomEntry().beforeLeaving.connect(this,
                                      [this] { landOwn(std::numeric_limits<double>::max()); });
    // In the background nothing is animated, but the server's fish swim on.
    director().onBackgroundTick.connect(this, [this] { landOwn(steadySeconds()); });
  }

  // Whether a torpedo flies to this fish, or a player who uses the lock or the fury prop shoots at
  // it.
  bool isAimedAt(int64_t fish) const {
    for (size_t at = 0; at < underWay_.size(); ++at) {
      const SeatRecord* seat = room_.seat(int(at));
      if (seat && seat->runningProp && locked_[at] == fish) return true;
      if (std::ranges::count(underWay_[at], fish, &Torpedo::fish)) return true;
    }
    return false;
  }
  void shoots(const SeatRecord& seat, int64_t fish) { locked_.at(size_t(seat.seat)) = fish; }

  void send(const SeatRecord& seat, const Value& use) {
    const double seconds = secondsOf(use["animTime"]);
    const Torpedo sent{use["torpedoId"].toInt(), use["goldFishId"].toInt(),
                       room_.fieldView.toScreen(pointOf(use)), steadySeconds() + seconds};
    auto& torpedoes = underWay_.at(size_t(seat.seat));
    torpedoes.push_back(sent);
    if (seat.isSelf) room_.roomData.torpedoes.push_back(sent.landing());
    const RoomItem* item = tables().items.getRecordById(int(use["torpedoTypeId"].toInt()));
    torpedoes.back().flying = &fly(seat, sent, item ? item->torpedoAnim : "", seconds);
    // In case the server never reports the blast.
    performWithDelay(
        [&torpedoes, id = sent.id] {
          std::erase_if(torpedoes, [id](const Torpedo& one) { return one.id == id; });
        },
        seconds + kAnswer);
  }

  // Removes the torpedo that has exploded and returns its place, or `otherwise` if there is none.
  // The player's own torpedoes are removed only after their landing was reported to the server.
  Vec2 land(const SeatRecord& seat, Vec2 otherwise) {
    auto& torpedoes = underWay_.at(size_t(seat.seat));
    const auto first = std::ranges::find_if(
        torpedoes, [&seat](const Torpedo& one) { return !seat.isSelf || !one.flying; });
    if (first == torpedoes.end()) return otherwise;
    const Torpedo landed = *first;
    torpedoes.erase(first);
    std::erase(room_.roomData.torpedoes, landed.landing());
    if (landed.flying) landed.flying->removeFromParent();
    return landed.at;
  }

 private:
  struct Torpedo {
    int64_t id, fish;
    Vec2 at;       // where it lands
    double until;  // time of the landing, as steadySeconds()
    Weak<Node> flying = {};
    Value landing() const { return {{"torpedoId", id}, {"fishId", fish}}; }
  };

  // Ends the flights that should have landed by then. The server relies on this client's reports.
  void landOwn(double by) {
    const SeatRecord* own = room_.ownSeat();
    if (!own) return;
    for (const Torpedo& torpedo : underWay_.at(size_t(own->seat))) {
      if (!torpedo.flying || torpedo.until > by) continue;
      torpedo.flying->removeFromParent();
      cmd("fish_torpedo_bomb", torpedo.landing());
    }
  }

  Vec2 follow(int seat, int64_t id) {
    auto& torpedoes = underWay_.at(size_t(seat));
    const auto torpedo = std::ranges::find(torpedoes, id, &Torpedo::id);
    if (torpedo == torpedoes.end()) return FieldView::kMiddle;
    if (const Fish* fish = room_.part<FishField>()->find(torpedo->fish)) torpedo->at = fish->aim();
    return torpedo->at;
  }

  // Flies to the side and off the screen, and then straight down on the fish.
  Node& fly(const SeatRecord& seat, const Torpedo& torpedo, const std::string& look,
            double seconds) {
    auto& flying = addChild(make<Skeleton>(tables().resources.figure("hedantou")));
    flying.play(look, Skeleton::Play::Loop);
    const float up = room_.fieldView.toMiddle(seat.seat).y;
    const Vec2 from = room_.fieldView.foot(seat.seat) + Vec2{60, 10},
               off = from + Vec2{0, 1280 * up};
    const bool isLeft = follow(seat.seat, torpedo.id).x >= from.x;  // at first away from the fish
    const Vec2 aside = from + Vec2{isLeft ? -400.f : 400.f, 200 * up};
    flying.setPosition(from);
    flying.setRotation(up * (isLeft ? -153 : -27));
    const auto rises = ease(Ease::In, bezierTo(0.6 * seconds, from, aside, off), 0.5f);
    const auto turns = ease(Ease::In, rotateTo(0.6 * seconds, up * (isLeft ? -70 : -110)), 0.5f);
    const auto dive = [=, this, &flying, seat = seat.seat, isOwn = seat.isSelf] {
      const Vec2 goal = follow(seat, torpedo.id);
      flying.setPositionX(goal.x);
      flying.setRotation(up * 90);
      const auto hit = [=, this] {
        follow(seat, torpedo.id);
        if (isOwn) cmd("fish_torpedo_bomb", torpedo.landing());
      };
      flying.runAction(
          sequence(ease(Ease::In, moveTo(0.4 * seconds, goal), 0.5f), call(hit), removeSelf()));
    };
    flying.runAction(sequence(spawn(rises, turns), call(dive)));
    return flying;
  }

  Room& room_;
  std::array<std::deque<Torpedo>, 4> underWay_;
  std::array<int64_t, 4> locked_{};  // the fish that each seat has shot at last
};
REGISTER_ROOM_PART(Torpedoes, RoomLayer::Drops);

// --- The blast ---

// The effect of an item that explodes immediately; null for torpedoes.
const char* blastOf(int64_t item) {
  switch (item) {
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
  const int64_t type = caught.message["torpedoTypeId"].toInt();
  const bool isDivine = type == Grow::TORPEDO_POSEIDON_ID || type == Grow::TORPEDO_SUPRE;
  const Vec2 at =
      blastOf(type) ? caught.from : room.part<Torpedoes>()->land(caught.seat, caught.from);
  double after = 0;
  for (const Vec2 beside : {Vec2{0, 250}, Vec2{-200, -200}, Vec2{200, -200}}) {
    caught.coins().performWithDelay(
        [&room, isDivine, place = at + beside] {
          showEffect(isDivine ? "divineTorpedo" : "torpedo", *room.part<Coins>(), place);
        },
        after);
    after += 0.3;
  }
  const Value scores = itemsOf(caught.message["addGrowId"], caught.message["addGrowValue"]);
  if (scores.size()) showPlate(room, caught.seat.seat, "big 39", scores[0]["value"].toInt());
  if (caught.seat.isSelf) showBigWin(room, caught.message["torpedoGold"].toInt());
}

const bool catches =
    Catch::addRules({.name = "fish_torpedo_bomb",
                     .fish = "fishIds",
                     .win = "torpedoGold",
                     .level = "",
                     .skill = "",
                     .items = ""},
                    {{.plate = false, .bounty = false, .tasks = false, .showMore = explode}});

const bool uses = Room::addHandlers({
    {"fish_use_torpedo",
     [](Room& room, SeatRecord& seat, const Value& use) {
       const int64_t item = use["torpedoTypeId"].toInt();
       if (seat.isSelf) {
         seat.setItem(int(item), use["torpedoCnt"].toInt());
         seat.lastFireTime = VQTimeUtil::getCurrentServerTime();
         HeldWeapons& hand = *room.part<HeldWeapons>();
         if (hand.aimed() == HeldWeapons::AimKind::Torpedo) hand.stopAiming();
       }
       if (item == Grow::GOLDEN_CUDGEL_ID) sounds().playEffect("GoldenCudgelBtn");
       if (const char* blast = blastOf(item))
         showEffect(blast, *room.part<Coins>(), FieldView::kMiddle);
       else
         room.part<Torpedoes>()->send(seat, use);
     }},
    {"fish_use_torpedo_fail",
     [](Room& room, const Value&) { room.part<HeldWeapons>()->answered(); }},
    {"kvor_special_bullet_fire_create",
     [](Room& room, const Value& shot) {
       if (const SeatRecord* seat = room.seat(int(shot["seat"].toInt(-1))))
         room.part<Torpedoes>()->shoots(*seat, shot["lockFishId"][0].toInt());
     }},
});

// --- Aiming ---

// Shows the torpedo's name, which flies out of the corner at the player's gun. After that it shows
// what to do.
Ref<Node> promptOf(Room& room, int item) {
  const int seat = room.ownSeat()->seat;
  const Vec2 foot = room.fieldView.foot(seat);
  auto prompt = make<Node>();
  Node& glow = showEffect("overload", *prompt, {});
  const auto follow = [&room, &glow, seat](double) {  // at the end of the barrel
    if (const Gun* gun = room.part<Guns>()->gun(seat))
      glow.setPosition(room.fieldView.muzzle(seat, gun->degrees()));
  };
  glow.scheduleUpdate(follow);
  follow(0);
  const RoomItem* torpedo = tables().items.getRecordById(item);
  Node& layout = prompt->addChild(loadLayout("kelpora/res/weapons/Prompt.csb"));
  auto& word = static_cast<Label&>(layout.child("Text_prompt"));
  word.setText(torpedo ? torpedo->name : "");
  word.setPosition(room.fieldView.isLeft(seat) ? 0 : FieldView::kField.width, 0);
  word.runAction(sequence(moveTo(0.5, foot + Vec2{0, 220}), wait(1), call([&word] {
                            word.setText("点击黄金鱼发射");
                            word.runAction(repeatForever(sequence(fadeOut(0.5), fadeIn(0.5))));
                          })));
  return prompt;
}

}  // namespace

void aimTorpedo(Room& room, int item) {
  const Ref<Node> prompt = promptOf(room, item);
  FishField& field = *room.part<FishField>();
  const auto send = [&room, &field, item](Vec2 point) {
    const Fish* fish = field.fishAt(point, FishField::isTorpedoTarget);
    if (!fish) return false;
    if (room.part<Torpedoes>()->isAimedAt(fish->id)) {
      newTip("亲，该黄金鱼已被其他玩家锁定，请更换目标黄金鱼");
      return false;
    }
    cmd("fish_use_torpedo", {{"torpedoTypeId", item}, {"goldFishId", fish->id}});
    return true;
  };
  const auto end = [&field, prompt] {
    prompt->removeFromParent();
    field.showTargets(false, false);
  };
  HeldWeapons& hand = *room.part<HeldWeapons>();
  hand.startAiming({.what = HeldWeapons::AimKind::Torpedo, .touched = send, .ended = end});
  hand.addChild(prompt, 30);
  field.showTargets(false, true);
}
