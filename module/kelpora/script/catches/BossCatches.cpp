// Catches of bosses. A boss may kill other fish, and drops items that all players see.
#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "module/kelpora/script/bonus/BeadWheel.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/catches/Lottery.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/coins/GoodsRow.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

namespace {

// Values of the message's field bossType.
constexpr int kPanelBoss = 1, kExplodingBoss = 2, kBeadBoss = 5;

void prepare(Catch& caught) {
  if (caught.message["bossType"].toInt() == kExplodingBoss && caught.fish.size())
    caught.rule.othersDieAfter = caught.kind().deathDelay;
  if (caught.message["bossType"].toInt() == kBeadBoss)
    caught.rule.coins = caught.rule.plate = false;
}

// Lottery fish that died together with the boss.
void payLottery(Catch& caught) {
  for (const Value& won : caught.message["lotteryFishCatch"])
    if (auto fish = caught.room.part<FishField>()->remove(won["fishId"].toInt())) {
      caught.fish.push_back({std::move(fish), coinsOf(won)});
      caught.win += caught.fish.back().win;
      showLottery(caught, caught.fish.back(), won);
    }
}

constexpr double kPanelDelaySeconds = 0.2;

// The boss may drop a gift pack. It shines for a while and flies to the button that sells it.
void showPack(Catch& caught, double delay) {
  static constexpr Vec2 kFrom{440, 200}, kButton{50, 366};
  Node& coins = caught.coins();
  coins.performWithDelay(
      [&coins] {
        Node& pack = coins.addChild(make<Sprite>("gameUI/icon_bosslb.png"), 7);
        showEffect("prizeHalo", pack, Vec2{50, 50}).setLocalZOrder(-1);
        pack.setPosition(kFrom);
        pack.runAction(sequence(wait(1.5), ease(Ease::In, moveTo(0.5, kButton)), removeSelf()));
      },
      delay);
}

// Shows the dropped items one by one, after the falling ones have reached the gun. Those of the
// player are below the sum, those of others are small and beyond the plate.
void showGoods(const Catch& caught, double panelDelay) {
  constexpr double kFallSeconds = 2.5, kItemIntervalSeconds = 0.1, kReadSeconds = 2.5;
  constexpr float kMaxRowWidth = 1000, kGunDistance = 420;
  const Value dropped = goodsOf(caught.message["dropGoodsInfo"]);
  const Value items = dropped.size() ? dropped : caught.items();
  if (items.empty()) return;
  const bool isOwn = caught.seat.isSelf;
  const double firstDelay = std::max(panelDelay + 0.8, kFallSeconds);
  const float step = std::min(isOwn ? 200.f : 120.f, kMaxRowWidth / float(items.size()));
  Node& row = caught.coins().addChild(
      make<GoodsRow>(items, goodsPlaces(items.size(), step), firstDelay, kItemIntervalSeconds), 6);
  row.setPosition(isOwn ? Vec2{640, 200 + caught.room.fieldView.visibleArea().y}
                        : caught.room.fieldView.inFrontOf(caught.seat.seat, kGunDistance));
  row.setScale(isOwn ? 1 : 0.5f);
  row.runAction(sequence(
      wait(firstDelay + kItemIntervalSeconds * double(items.size()) + kReadSeconds), removeSelf()));
}

void showPanel(Catch& caught, double panelDelay) {
  if (panelDelay) {
    if (caught.seat.isSelf) {
      caught.panelDelay = panelDelay;
      showBossWin(caught.room, caught.win, panelDelay);
    }
    showGoods(caught, panelDelay);
  } else {
    constexpr double kPlateDelaySeconds = 1.5;
    showBigWin(caught.room, caught.win, kPlateDelaySeconds);
    caught.coins().performWithDelay([] { sounds().playEffect("BigFishExplode"); },
                                    kPlateDelaySeconds);
  }
  if (caught.seat.isSelf && caught.message["dropBossFatwa"].toBool())
    showPack(caught, panelDelay + 0.9);
}

bool isBoss(const Catch& caught) { return !caught.fish.empty() && caught.kind().bossMusic; }

void show(Catch& caught) {
  if (caught.message["bossType"].toInt() == kBeadBoss) return turnBeadWheel(caught);
  payBossGoods(caught);
  if (caught.fish.empty()) return;
  const bool atOnce = caught.message["bossType"].toInt() == kPanelBoss;
  showPanel(caught, atOnce ? kPanelDelaySeconds : caught.kind().rewardPanel);
}

const bool bosses =
    Catch::addRules({"kvor_boss_fish_catch"}, {{.prepare = prepare, .showMore = show}});

// Fish in a bubble, which may be bosses.
const bool goods = Catch::addRules({"kvor_goods_fish_catch"}, {{.showMore = [](Catch& caught) {
                                     payBossGoods(caught);
                                     if (isBoss(caught)) showPanel(caught, kPanelDelaySeconds);
                                   }}});

}  // namespace

int64_t coinsOf(const Value& lotteryFish) {
  return std::max(lotteryFish["fishGold"].toInt(), lotteryFish["fishCoin"].toInt());
}

Value goodsOf(const Value& dropped) {
  Value items = Value::list();
  for (const Value& one : dropped)
    items.push({{"growId", one["goodsId"]}, {"value", one["goodsCnt"]}});
  return items;
}

void payBoss(Catch& caught) {
  payBossGoods(caught);
  if (isBoss(caught)) showPanel(caught, caught.kind().rewardPanel);
}

void payBossGoods(Catch& caught) {
  payLottery(caught);
  caught.coins().dropPrizes(caught.seat.seat, goodsOf(caught.message["dropGoodsInfo"]));
}
