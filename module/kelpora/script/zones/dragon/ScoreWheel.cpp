// The dragon's wheel, which costs dragon score. There are a bronze, a silver and a gold one.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/dragon/Dragon.h"

namespace {

// The stored dragon_score_info lists the wheels, and the remembered choice is the position of the
// one shown. A press leads from drawPrize through trade to turnWheelToPrize, which looks up the
// drawn sector, turns the wheel there, blinks its light and calls done. A reply that can't be
// shown calls done at once, so the trade ends either way. canTurnWheel reads the same record for
// the red dot and the panel.
constexpr int kSectorCount = 6;

class ScoreWheel : public ZonePage {
 public:
  ScoreWheel() : ZonePage("kelpora/res/zones/ScoreWheel.csb", "dragon_score_info") {}

 private:
  static constexpr const char* kWheelNames[] = {"", "青铜抽奖", "白银抽奖", "黄金抽奖"};
  static const char* nameOf(const Value& wheel) {
    // As size_t, a negative type becomes a huge number, so it falls back to the empty name at
    // index 0, just as 4 does.
    const size_t wheelType = wheel["lotteryType"].toInt();
    return kWheelNames[wheelType < std::size(kWheelNames) ? wheelType : 0];
  }
  static Value priceOf(const Value& wheel) {
    return priceIn(Grow::Dragon_Integral, wheel["needCostScore"].toInt());
  }
  const Value& chosenWheel() const {
    // The choice is a position in the list, not a lotteryType; drawPrize sends the type found
    // there.
    return storedReply()["lotteryInfo"][rememberedChoice().toInt()];
  }

  void build() override {
    showScore();
    // Only the text follows a change of the score here; the wheels aren't rebuilt for it.
    observe(data().player.changed, [this](int growId) {
      if (growId == Grow::Dragon_Integral) showScore();
    });
    click("But_chou", SoundCue::Open, [this] { drawPrize(); });
  }

  void showScore() {
    setText("Text_score",
            "神龙积分：" + fullCountText(data().player.displayedCount(Grow::Dragon_Integral)), 240);
  }

  void show() override {
    fillPanel(
        "Panel_kinds", "Panel_kind", storedReply()["lotteryInfo"],
        [this](Row row, const Value& wheel) {
          row.setText("Text_name", nameOf(wheel));
          showPrice(row, "Text_cost", "消耗积分：" + wheel["needCostScore"].toText(),
                    priceOf(wheel));
          row.setChosen(rememberedChoice().toInt() == int64_t(row.index));
          row.click([this, index = int64_t(row.index)] {
            rememberedChoice() = index;
            // The wheel may still be turned from a draw on the one chosen before.
            part("Image_wheel").setRotation(0);
            refresh();
          });
        },
        14);
    setText("But_chou", nameOf(chosenWheel()));
    part<Button>("But_chou").setBright(canAfford(priceOf(chosenWheel())));
    for (int sector = 0; sector < kSectorCount; ++sector) showAward(sector);
    showPossiblePrizes(*this, "ListView_item", chosenWheel()["extraAwardIds"]);
  }

  static std::string cellName(int sector) { return "award" + std::to_string(sector + 1); }

  void showAward(int sector) {
    // An entry can hold several items, but the sector shows the first. Without any, its cell is
    // hidden.
    const Value items = parseAwardItems(chosenWheel()["awardStrs"][sector].toText());
    const Value item = items.empty() ? Value() : items[0];
    setShown(cellName(sector), !items.empty());
    if (items.empty()) return;
    const int id = int(item["growId"].toInt());
    showItemIcon(part<Sprite>(cellName(sector) + "/Image_icon"), id);
    setText(cellName(sector) + "/Text_count",
            itemAmountText(id, item["value"].toInt(), kNoDecimalsAmountStyle), 90);
  }

  void drawPrize() {
    trade({.request = "dragon_score_lottery",
           .requestFields = {{"lotteryType", chosenWheel()["lotteryType"]}},
           .price = priceOf(chosenWheel()),
           .tooFewText = "神龙积分不够，花色兑换可获得神龙积分",
           .scoreId = Grow::Dragon_Integral},
          [this](const Value& reply, const Done& done) { turnWheelToPrize(reply, done); });
  }

  static bool hasNoPrize(const Value& reply) {
    // Dragon score and amounts of 0 or less don't count as a prize. For an empty list all_of is
    // true, so a reply without items has no prize either.
    return std::ranges::all_of(wonItems(reply), [](const Value& item) {
      return item["growId"] == Grow::Dragon_Integral || item["value"].toInt() <= 0;
    });
  }

  void turnWheelToPrize(const Value& reply, const Done& done) {
    if (hasNoPrize(reply)) {
      newTip("服务器发送的数据异常");
      return done();
    }
    const Value& ids = chosenWheel()["lotteryIds"];
    size_t sector = 0;
    while (sector < ids.size() && ids[sector] != reply["lotteryId"]) ++sector;
    // An unknown lotteryId leaves sector at ids.size(). That, or a position past the six cells,
    // ends the draw without a turn: with 8 ids, position 6 stops here.
    if (sector >= std::min<size_t>(ids.size(), kSectorCount)) return done();
    const auto blinkLight = [this, sector, done] {
      Node& light = part(cellName(int(sector)) + "/Image_light");
      light.runAction(sequence(blink(2, 10), hide(), call(done)));
    };
    // Each sector takes 60 degrees, so sector 2 turns the wheel to 120.
    turnWheel(part("Image_wheel"), 360.f / kSectorCount * float(sector), blinkLight, 3);
  }
};
const bool isPageAdded = addZonePage<ScoreWheel>(
    "ColorExchange",
    {.order = 3, .title = "积分抽奖", .checkRedDot = canTurnWheel, .guideStep = 304});

}  // namespace

bool canTurnWheel() {
  return canAffordMostExpensive(data().zoneRecords.get("dragon_score_info")["lotteryInfo"],
                                Grow::Dragon_Integral);
}
