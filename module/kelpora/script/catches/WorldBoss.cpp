/*
 * Follows the hunt for the world boss in one room: messages of the server change the hunt's record
 * in the room data, the bar with the boss's life, and the effects for hits and for the kill.
 * Arrival and life messages count only while the hunt is active, which the start message sets in
 * zones that have a world boss. The fish must be in the field before its arrival is handled,
 * because the life bar is shown only for a fish that can be found there. Stopping the hunt resets
 * the record, hides the bar and lets the phoenixes flee.
 */
#include "module/kelpora/script/catches/WorldBoss.h"

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/ui/Progress.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/FishType.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishMessages.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/kelpora/script/wins/Winnings.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

// `hunt` refers to the record in the room data, so assigning to it here changes that record and
// not a copy. The check runs once now and again whenever the room is cleared.
WorldBoss::WorldBoss(Room& room) : hunt(room.roomData.worldBossHunt), room_(room) {
  // The boss may have left while the program was in the background or had no connection.
  const auto endHuntIfOver = [this] {
    hideLife();
    // An end time of 0 means that none is known, and then the hunt goes on.
    if (hunt.endsAt && VQTimeUtil::getCurrentServerTime() >= hunt.endsAt) hunt = {};
  };
  endHuntIfOver();
  room.cleared.connect(this, endHuntIfOver);
}

Fish* WorldBoss::findBoss(const Value& message) const {
  return room_.part<FishField>()->find(message["fishId"].toInt());
}

// Turns the remaining time into a point in server time: at 1000 with 300 left, the hunt ends at
// 1300. Without the field, the earlier end stays valid.
void WorldBoss::updateHuntEndTime(const Value& message) {
  if (message.has("residueTime"))
    hunt.endsAt = VQTimeUtil::getCurrentServerTime() + message["residueTime"].toInt();
}

// --- Life ---

void WorldBoss::showLife(const Value& message) {
  const Fish* boss = findBoss(message);
  // Covers a fish that isn't in the field as well as an unknown life. In both cases an older bar
  // goes too.
  if (!boss || lifePercent_ < 0) return hideLife();
  // The bar is built once per boss and then just updated. The name and the check below stay those
  // of the message that created it, so a new boss needs `hideLife` first.
  if (!lifeBar_) {
    lifeBar_ = &addChild(loadLayout("kelpora/res/worldBoss/Life.csb"));
    lifeBar_->setPosition(640, room_.fieldView.visibleHeight() - 190);
    Parts(*lifeBar_).setText("Text_name", boss->kind.chinesename);
    showEffect("lifeSpark", lifeBar_->child("Node_spark"), {});
    constexpr double kCheckSeconds = 0.5;
    // The closure has its own copy of the message, because it looks for the fish id long after the
    // handler has returned.
    lifeBar_->schedule(
        [this, message] {
          if (!findBoss(message)) hideLife();  // it has swum away
        },
        kCheckSeconds);
  }
  const Parts parts(*lifeBar_);
  auto& bar = parts.part<LoadingBar>("LoadingBar_life");
  bar.setPercent(float(lifePercent_));
  Node& spark = parts.part("Node_spark");
  // At 0 and 100 the edge of the life is at an end of the bar, where no spark is wanted.
  spark.setVisible(lifePercent_ > 0 && lifePercent_ < 100);
  // The spark is placed from the middle of the bar: with a width of 400, 75 percent gives 400 *
  // 0.25 = 100 to the right, and 50 percent gives 0.
  spark.setPositionX(bar.getContentSize().width * (float(lifePercent_) / 100 - 0.5f));
}

// Can be called without a bar. The last known percentage remains, so that a later message without
// one can still show it.
void WorldBoss::hideLife() {
  if (Node* oldBar = std::exchange(lifeBar_, nullptr)) oldBar->removeFromParent();
}

// The life is shown after the banner of the boss.
void WorldBoss::handleArrival(const Value& message) {
  constexpr double kBannerSeconds = 4;
  if (!hunt.isActive) return;
  updateHuntEndTime(message);
  // Forces `showLife` to build a new bar, with the name and the check of this boss.
  hideLife();
  // A missing value becomes -1, for which `showLife` makes no bar, and the next test ends the
  // method.
  lifePercent_ = message["hpProgress"].toInt(-1);
  showLife(message);
  if (!lifeBar_ || message["aiTime"].toInt()) return;  // it was here before: no banner
  lifeBar_->setVisible(false);
  lifeBar_->runAction(sequence(wait(kBannerSeconds), show()));
}

void WorldBoss::handleLifeChange(const Value& message) {
  if (!hunt.isActive) return;
  updateHuntEndTime(message);
  // Kept for the comparison below: the bar flashes when the value changes, not with each message.
  const int64_t previousPercent = lifePercent_;
  if (message.has("hpProgress")) lifePercent_ = message["hpProgress"].toInt();
  showLife(message);
  if (lifeBar_ && lifePercent_ != previousPercent) showEffect("lifeFlash", *lifeBar_, {});
  Fish* boss = findBoss(message);
  // A time other than 0 tells how long the boss has been swimming, in milliseconds. It corrects
  // the position of a fish that is out of step.
  if (boss && message["aiTime"].toInt())
    boss->adjustSwumSeconds(secondsFromMillis(message["aiTime"]));
  constexpr std::string_view kWeakEffectNodeName = "Weak";
  // An unknown life of -1 doesn't count as weak.
  const bool isWeak = lifePercent_ == 0 || lifePercent_ == 1;
  // The name marks a boss that already has the effect, so that repeated messages don't pile up
  // more of them.
  if (boss && isWeak && !boss->findChild(kWeakEffectNodeName))
    showEffect("bossWeak", *boss, {100, 50}).setName(kWeakEffectNodeName);
}

// --- Prizes ---

void WorldBoss::showHitMark(int seatNumber, int markType, int64_t coins) {
  // Indexed by `markType`. The empty first entry stands for 0, which the range check rejects
  // before the table is read.
  static constexpr const char* kMarkEffects[] = {"", "bossHit1", "bossHit2", "bossHit3",
                                                 "bossKilled"};
  if (markType < 1 || markType > 4) return;
  Node& mark =
      showEffect(kMarkEffects[markType], *room_.part<Coins>(), platePosition(room_, seatNumber));
  // The mark for the kill is shown with 0 coins, and then the text of the effect is left alone.
  if (coins) setEffectText(mark, "amount", std::to_string(coins));
}

void WorldBoss::handleHit(SeatRecord& seat, const Value& message) {
  const int markType = int(message["scaleType"].toInt());
  const int64_t coins = message["scaleGold"].toInt();
  Coins& coinsLayer = *room_.part<Coins>();
  Fish* boss = findBoss(message);
  if (coins > 0) showHitMark(seat.seatNumber, markType, coins);
  // The coins need a fish to come out of. If it is gone, nothing is held back from the purse. The
  // base value of the kind sets the number of coins, and `false` turns off the usual sound and
  // splash.
  if (boss && coins > 0)
    coinsLayer.burst(boss->aimPoint(), seat.seatNumber, seat.purse().holdBack(coins),
                     boss->kind.baseValue, 0, false);
  if (boss && markType > 1) showEffect("bossBurns", *boss, {40, 0});
  // Items drop even without the fish, then from the middle.
  coinsLayer.dropItems(boss ? boss->aimPoint() : FieldView::kMiddle, seat.seatNumber,
                       itemsOf(message["growId"], message["growCnt"]), 0);
  if (markType == 3 && message["bomb"].toBool())
    showEffect("fallingFlames", *this, {640, room_.fieldView.visibleHeight() / 2});
}

void WorldBoss::showFlames() {
  for (const char* flames : {"fallingFlames", "allFlames"})
    showEffect(flames, *this, {640, room_.fieldView.visibleHeight() / 2});
}

// Shows all players who has killed the boss.
void WorldBoss::handleKill(const Value& message) {
  constexpr double kKillerBannerSeconds = 6;
  hideLife();
  showFlames();
  Node& killerBanner =
      showEffect("bossKiller", *this, {640, room_.fieldView.visibleHeight() - 300});
  setEffectText(killerBanner, "name", message["playerName"].toText(), 180);
  killerBanner.runAction(sequence(wait(kKillerBannerSeconds), removeSelf()));
  // The killer may sit in another room. Then just the banner with the name appears.
  if (const SeatRecord* killer = room_.roomData.getPlayerInfoByUserId(message["playerId"].toInt()))
    showHitMark(killer->seatNumber, 4, 0);

  // The fish leaves the field here, but the returned reference keeps it usable for the start of
  // the prizes and for its death below.
  const auto boss = room_.part<FishField>()->remove(message["fishId"].toInt());
  if (SeatRecord* ownSeat = room_.ownSeat())
    Winnings(room_, *ownSeat, itemsOf(message["selfBuffAwardId"], message["selfBuffAwardValue"]))
        .flyToWinner(boss ? boss->aimPoint() : FieldView::kMiddle);
  if (boss) boss->die();
}

// With the record reset, the hunt is inactive, so life messages that still come in are ignored.
void WorldBoss::endHunt() {
  hunt = {};
  hideLife();
  FishField& field = *room_.part<FishField>();
  // The ids are collected first, because removing a fish changes the container that the loop walks
  // through.
  std::vector<int64_t> bossIds;
  for (const auto& [id, fish] : field.allFish())
    if (fish->type == FishType::EFT_FlamingPhoenix) bossIds.push_back(id);
  for (const int64_t id : bossIds) field.remove(id)->flee();
}

REGISTER_ROOM_PART(WorldBoss, RoomLayer::Front);

namespace {

// If the message has no gold total, the win is added here.
void addMissingGold(Catch& caught) {
  if (!caught.message.has("gold"))
    caught.room.addGold(caught.seat, caught.message["bombGold"].toInt());
}

// Both delays are the same, so the listed fish die together.
const bool areRulesAdded = Catch::addRules(
    {.name = "kvor_world_boss_bomb", .fishField = "fishIds", .cannonLevelField = "bulletLv"},
    {{.firstDiesAfter = 0.5,
      .othersDieAfter = 0.5,
      .beforeShowing = addMissingGold,
      .extraStep = payBossCatch}});

// Makes a plain handler out of a method. The method is a template argument, so nothing has to be
// captured.
template <auto Handler>
void handleWith(Room& room, const Value& message) {
  (room.part<WorldBoss>()->*Handler)(message);
}

const bool areHandlersAdded = Room::addHandlers({
    {"kvor_create_world_boss_fish",
     [](Room& room, const Value& message) {
       WorldBoss& worldBoss = *room.part<WorldBoss>();
       if (!worldBoss.hunt.isActive) return;
       // Must come before `handleArrival`, which looks for the fish in the field.
       addWorldBoss(room, message);
       worldBoss.handleArrival(message);
     }},
    {"kvor_world_boss_start",
     [](Room& room, const Value& message) {
       WorldBoss& worldBoss = *room.part<WorldBoss>();
       worldBoss.updateHuntEndTime(message);
       // The end time is stored in either case, but the hunt becomes active just with this field
       // and in a zone that has the boss.
       if (message.has("first") && room.zone.hasWorldBoss) worldBoss.hunt.isActive = true;
     }},
    {"kvor_world_boss_fish_hp", handleWith<&WorldBoss::handleLifeChange>},
    {"kvor_world_boss_hp_discolor",
     [](Room& room, const Value& message) {
       WorldBoss& worldBoss = *room.part<WorldBoss>();
       worldBoss.handleLifeChange(message);
       // `handleLifeChange` ignores the message outside a hunt, and the flames have to do the
       // same.
       if (worldBoss.hunt.isActive) worldBoss.showFlames();
     }},
    {"kvor_world_boss_scale",
     [](Room& room, SeatRecord& seat, const Value& message) {
       room.part<WorldBoss>()->handleHit(seat, message);
     }},
    {"kvor_world_boss_dead", handleWith<&WorldBoss::handleKill>},
    {"kvor_world_boss_stop", [](Room& room, const Value&) { room.part<WorldBoss>()->endHunt(); }},
    {"world_boss_start_or_over_push", [](Room&, const Value&) { cmd("world_boss_rank_info"); }},
});

}  // namespace
