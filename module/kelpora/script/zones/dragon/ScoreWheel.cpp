// The dragon's wheel, which costs dragon score. There are a bronze, a silver and a gold one.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/dragon/Dragon.h"

namespace {

constexpr int kSectors = 6;

class ScoreWheel : public ZonePage {
 public:
  ScoreWheel() : ZonePage("kelpora/res/zones/ScoreWheel.csb", "dragon_score_info") {}

 private:
  static constexpr const char* kNames[] = {"", "青铜抽奖", "白银抽奖", "黄金抽奖"};
  static const char* nameOf(const Value& kind) {
    const size_t type = kind["lotteryType"].toInt();
    return kNames[type < std::size(kNames) ? type : 0];
  }
  static Value priceOf(const Value& kind) {
    return priceIn(Grow::Dragon_Integral, kind["needCostScore"].toInt());
  }
  const Value& kind() const { return info()["lotteryInfo"][choice().toInt()]; }

  void build() override {
    showScore();
    observe(data().player.changed, [this](int growId) {
      if (growId == Grow::Dragon_Integral) showScore();
    });
    click("But_chou", SoundCue::Open, [this] { drawLots(); });
  }

  void showScore() {
    setText("Text_score",
            "神龙积分：" + allDigits(data().player.displayedCount(Grow::Dragon_Integral)), 240);
  }

  void show() override {
    fillPanel(
        "Panel_kinds", "Panel_kind", info()["lotteryInfo"],
        [this](Row row, const Value& kind) {
          row.setText("Text_name", nameOf(kind));
          showPrice(row, "Text_cost", "消耗积分：" + kind["needCostScore"].toText(), priceOf(kind));
          row.setChosen(choice().toInt() == int64_t(row.index));
          row.click([this, index = int64_t(row.index)] {
            choice() = index;
            part("Image_wheel").setRotation(0);
            refresh();
          });
        },
        14);
    setText("But_chou", nameOf(kind()));
    part<Button>("But_chou").setBright(canAfford(priceOf(kind())));
    for (int sector = 0; sector < kSectors; ++sector) showAward(sector);
    showChances(*this, "ListView_item", kind()["extraAwardIds"]);
  }

  static std::string cellName(int sector) { return "award" + std::to_string(sector + 1); }

  void showAward(int sector) {
    const Value items = awardItems(kind()["awardStrs"][sector].toText());
    const Value item = items.empty() ? Value() : items[0];
    setShown(cellName(sector), !items.empty());
    if (items.empty()) return;
    const int id = int(item["growId"].toInt());
    showItemIcon(part<Sprite>(cellName(sector) + "/Image_icon"), id);
    setText(cellName(sector) + "/Text_count",
            itemAmount(id, item["value"].toInt(), kNoDecimalsStyle), 90);
  }

  void drawLots() {
    trade({.request = "dragon_score_lottery",
           .record = {{"lotteryType", kind()["lotteryType"]}},
           .price = priceOf(kind()),
           .tooFew = "神龙积分不够，花色兑换可获得神龙积分",
           .score = Grow::Dragon_Integral},
          [this](const Value& reply, const Done& done) { showResult(reply, done); });
  }

  static bool hasNoPrize(const Value& reply) {
    return std::ranges::all_of(wonItems(reply), [](const Value& item) {
      return item["growId"] == Grow::Dragon_Integral || item["value"].toInt() <= 0;
    });
  }

  void showResult(const Value& reply, const Done& done) {
    if (hasNoPrize(reply)) {
      newTip("服务器发送的数据异常");
      return done();
    }
    const Value& ids = kind()["lotteryIds"];
    size_t sector = 0;
    while (sector < ids.size() && ids[sector] != reply["lotteryId"]) ++sector;
    if (sector >= std::min<size_t>(ids.size(), kSectors)) return done();
    const auto blinkLight = [this, sector, done] {
      Node& light = part(cellName(int(sector)) + "/Image_light");
      light.runAction(sequence(blink(2, 10), hide(), call(done)));
    };
    turnWheel(part("Image_wheel"), 360.f / kSectors * float(sector), blinkLight, 3);
  }
};
const bool wheel = addZonePage<ScoreWheel>("ColorExchange", {3, "积分抽奖", canTurnWheel, "", 304});

}  // namespace

bool canTurnWheel() {
  return reachesDearest(data().zones.get("dragon_score_info")["lotteryInfo"],
                        Grow::Dragon_Integral);
}
