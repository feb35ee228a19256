// Catches of bosses. A boss may kill other fish, and drops items that all players see.
#include <algorithm>
#include <map>

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/catches/LotteryFish.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/wins/GoodsRow.h"
#include "module/kelpora/script/wins/Plates.h"

namespace {

// Values of the message's field bossType.
constexpr int kRewardPanelBoss = 1, kExplodingBoss = 2;

using StartGame = void (*)(Catch&);
// A local static, because addBossGame() may be called by static initialisers before this file's
// own ones have run.
std::map<int64_t, StartGame>& bossGames() {
  static std::map<int64_t, StartGame> gamesByBossType;
  return gamesByBossType;
}

// Runs before the catch is shown and changes the rule of this one catch. For an exploding boss the
// other fish wait for the death delay of the first fish. A boss type with its own game gets
// neither flying coins nor a win plate from the common rules.
void adaptRule(Catch& caught) {
  // firstFishKind() needs a fish, hence the test of the list.
  if (caught.message["bossType"].toInt() == kExplodingBoss && caught.fishList.size())
    caught.rule.othersDieAfter = caught.firstFishKind().deathDelay;
  if (bossGames().contains(caught.message["bossType"].toInt()))
    caught.rule.hasFlyingCoins = caught.rule.showsWinPlate = false;
}

// Lottery fish that died together with the boss.
void payLotteryFish(Catch& caught) {
  // Adds the lottery fish to the list and their coins to the sum, so this must run before anything
  // displays wonCoins. With 1000 won and a lottery fish of 200, the sum becomes 1200. A fish that
  // the field no longer has is skipped, and its coins aren't added.
  for (const Value& lotteryRecord : caught.message["lotteryFishCatch"])
    if (auto fish = caught.room.part<FishField>()->remove(lotteryRecord["fishId"].toInt())) {
      caught.fishList.push_back({std::move(fish), lotteryFishCoins(lotteryRecord)});
      caught.wonCoins += caught.fishList.back().wonCoins;
      showLotteryWin(caught, caught.fishList.back(), lotteryRecord);
    }
}

constexpr double kShortRewardPanelDelay = 0.2;

// The boss may drop a gift pack. It shines for a while and flies to the button that sells it.
void showGiftPack(Catch& caught, double delay) {
  static constexpr Vec2 kStartPosition{250, 540};  // away from the items and the player's plate
  static constexpr Vec2 kOfferButtonPosition{50, 366};
  Node& coinsLayer = caught.coinsLayer();
  coinsLayer.performWithDelay(
      [&coinsLayer] {
        Node& pack = coinsLayer.addChild(make<Sprite>("gameUI/icon_bosslb.png"), 7);
        // The negative order puts the halo behind the pack's picture.
        showEffect("prizeHalo", pack, Vec2{50, 50}).setLocalZOrder(-1);
        pack.setPosition(kStartPosition);
        // The pack rests for 1.5 seconds, flies for 0.5, and is then removed.
        pack.runAction(
            sequence(wait(1.5), ease(Ease::In, moveTo(0.5, kOfferButtonPosition)), removeSelf()));
      },
      delay);
}

// Shows the dropped items one by one, after the falling ones have reached the gun. Those of the
// player are below the sum, those of others are small and beyond the plate.
void showDroppedItems(const Catch& caught, double rewardPanelDelay) {
  constexpr double kFallSeconds = 2.5, kItemIntervalSeconds = 0.1, kReadSeconds = 2.5;
  constexpr float kMaxRowWidth = 1000, kDistanceFromGun = 420;
  const Value bossItems = droppedItems(caught.message["dropGoodsInfo"]);
  // If the message lists no drops, the items of the catch itself are shown.
  const Value items = bossItems.size() ? bossItems : caught.items();
  if (items.empty()) return;
  const bool isOwn = caught.seat.isSelf;
  // The row never starts before the fall is over: a panel delay of 0.2 gives max(1.0, 2.5) = 2.5
  // seconds, a delay of 3 gives 3.8.
  const double firstDelay = std::max(rewardPanelDelay + 0.8, kFallSeconds);
  // Many items move closer together to stay within the row's width. Five of the player's items are
  // 150 apart, ten are 1000 / 10 = 100 apart.
  const float itemDistance = std::min(isOwn ? 150.f : 120.f, kMaxRowWidth / float(items.size()));
  constexpr int kZOrder = 7;  // over the plate of the player's gun
  Node& row =
      caught.coinsLayer().addChild(make<GoodsRow>(items, itemOffsetsX(items.size(), itemDistance),
                                                  firstDelay, kItemIntervalSeconds),
                                   kZOrder);
  row.setPosition(isOwn
                      ? Vec2{640, 200 + caught.room.fieldView.visibleArea().y}
                      : caught.room.fieldView.inFrontOf(caught.seat.seatNumber, kDistanceFromGun));
  row.setScale(isOwn ? 1 : 0.5f);
  // The row outlasts the appearance of its last item by the reading time: 3 items after 2.5
  // seconds stay until 2.5 + 0.3 + 2.5 = 5.3 seconds.
  row.runAction(sequence(
      wait(firstDelay + kItemIntervalSeconds * double(items.size()) + kReadSeconds), removeSelf()));
}

void showBossReward(Catch& caught, double rewardPanelDelay) {
  // A delay of 0 means that this boss has no reward panel. It then gets the big win with its
  // sound, and no row of items. With a panel, only the player who made the catch sees the sum,
  // while the items are shown for everyone.
  if (rewardPanelDelay) {
    if (caught.seat.isSelf) {
      caught.rewardPanelDelay = rewardPanelDelay;
      showBossWin(caught.room, caught.wonCoins, rewardPanelDelay);
    }
    showDroppedItems(caught, rewardPanelDelay);
  } else {
    constexpr double kPlateDelay = 1.5;
    showBigWin(caught.room, caught.wonCoins, kPlateDelay);
    caught.coinsLayer().performWithDelay([] { sounds().playEffect("BigFishExplode"); },
                                         kPlateDelay);
  }
  // The pack follows 0.9 seconds after the panel, so after 1.1 seconds with the short delay.
  if (caught.seat.isSelf && caught.message["dropBossFatwa"].toBool())
    showGiftPack(caught, rewardPanelDelay + 0.9);
}

bool isBossCatch(const Catch& caught) {
  return !caught.fishList.empty() && caught.firstFishKind().hasBossMusic;
}

void showBossCatch(Catch& caught) {
  const auto game = bossGames().find(caught.message["bossType"].toInt());
  // A registered game takes over the whole catch. Nothing below runs, so the game itself must pay
  // the items and lottery fish.
  if (game != bossGames().end()) return game->second(caught);
  payItemsAndLotteryFish(caught);
  // The items have been paid by now even if no fish was found. The check protects firstFishKind()
  // below.
  if (caught.fishList.empty()) return;
  const bool isRewardPanelBoss = caught.message["bossType"].toInt() == kRewardPanelBoss;
  // The reward panel boss uses the fixed short delay. Other types take the delay from their kind
  // of fish, where 0 selects the big win.
  showBossReward(
      caught, isRewardPanelBoss ? kShortRewardPanelDelay : caught.firstFishKind().rewardPanelDelay);
}

const bool areRulesAdded = Catch::addRules(
    {"kvor_boss_fish_catch"}, {{.beforeShowing = adaptRule, .extraStep = showBossCatch}});

// Fish in a bubble, which may be bosses.
const bool bubbleCatchRules =
    Catch::addRules({"kvor_goods_fish_catch"}, {{.extraStep = [](Catch& caught) {
                      payItemsAndLotteryFish(caught);
                      // Other fish in a bubble only get their items and lottery fish paid.
                      if (isBossCatch(caught)) showBossReward(caught, kShortRewardPanelDelay);
                    }}});

}  // namespace

bool addBossGame(int bossType, void (*startGame)(Catch&)) {
  // The first game for a boss type stays. A second one is ignored, and the result is false.
  return bossGames().emplace(bossType, startGame).second;
}

int64_t lotteryFishCoins(const Value& lotteryRecord) {
  // Takes the larger of the two amounts: 0 and 500 give 500.
  return std::max(lotteryRecord["fishGold"].toInt(), lotteryRecord["fishCoin"].toInt());
}

// Renames the fields of the message to the growId and value that item lists use. Without drops the
// list is empty, which showDroppedItems() tests for.
Value droppedItems(const Value& drops) {
  Value items = Value::list();
  for (const Value& drop : drops)
    items.push({{"growId", drop["goodsId"]}, {"value", drop["goodsCnt"]}});
  return items;
}

// Pays and shows a boss without looking for a registered game, so a boss game can call it without
// being started again.
void payBossCatch(Catch& caught) {
  payItemsAndLotteryFish(caught);
  if (isBossCatch(caught)) showBossReward(caught, caught.firstFishKind().rewardPanelDelay);
}

void payItemsAndLotteryFish(Catch& caught) {
  // The lottery fish come first, so their coins are already in wonCoins when the caller shows the
  // reward.
  payLotteryFish(caught);
  caught.coinsLayer().dropItemRowInMiddle(caught.seat.seatNumber,
                                          droppedItems(caught.message["dropGoodsInfo"]));
}
