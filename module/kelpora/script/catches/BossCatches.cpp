// A boss is caught: it may take others along, and leaves goods for all to see.
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/catches/Lottery.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/def/KelporaDef.h"

namespace {

// How the message calls its way.
constexpr int kPanel = 1, kExplodes = 2;

void prepare(Catch& caught) {
  if (caught.message["bossType"].toInt() == kExplodes && caught.prey.size())
    caught.rule.othersDie = caught.kind().deathDelay;
}

// Those of the lottery that died with it.
void payLottery(Catch& caught) {
  for (const Value& won : caught.message["lotteryFishCatch"])
    if (auto fish = caught.room.part<FishField>()->take(won["fishId"].toInt())) {
      caught.prey.push_back({std::move(fish), won["fishGold"].toInt(won["fishCoin"].toInt())});
      caught.win += caught.prey.back().win;
      showLottery(caught, caught.prey.back(), won);
    }
}

void giveGoods(Catch& caught) {
  Value goods = Value::list();
  for (const Value& one : caught.message["dropGoodsInfo"])
    goods.push({{"growId", one["goodsId"]}, {"value", one["goodsCnt"]}});
  caught.coins().prizes(caught.seat.seat, goods);
}

void show(Catch& caught) {
  payBossGoods(caught);
  if (caught.prey.empty()) return;
  const double after = caught.kind().rewardPanel ? caught.kind().rewardPanel : 1.5;
  showJackpot(caught.room, caught.win, caught.message["bossType"].toInt() == kPanel ? 0.2 : after);
}

const bool bosses = Catch::hears({"kvor_boss_fish_catch"}, {{.prepare = prepare, .also = show}});

// What swims in a bubble; it may be a boss.
const bool goods = Catch::hears({"kvor_goods_fish_catch"}, {{.also = payBossGoods}});

}  // namespace

void payBossGoods(Catch& caught) {
  payLottery(caught);
  giveGoods(caught);
}
