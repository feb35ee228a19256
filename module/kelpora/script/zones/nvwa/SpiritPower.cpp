// Some beads of each kind, together, bring a sure award and one more by chance.
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"

namespace {

bool canClaim() { return data().zones.checkWuLingZhiLiCanGetAward(); }

class SpiritPower : public ZonePage {
 public:
  SpiritPower() : ZonePage("kelpora/res/zones/nvwa/SpiritPower.csb") {}

 private:
  static const Value& power() { return data().zones.get("spiritPower"); }
  static Value price() { return itemsOf(power()["consumeGrowId"], power()["consumeGrowValue"]); }

  void build() override {
    load(*this, "spirit_power_info");
    click("Button_rule", Cue::Open, [] {
      showRules({"持有全部所需灵珠后，可领取一次灵珠收集奖励。",
                 "收集奖励除必得奖励外，还可随机获得一项额外奖励。"});
    });
    click("But_getAward", Cue::Open, [this] {
      deal({.request = "spirit_power_award", .price = price(), .tooFew = "您的灵珠不足！"});
    });
  }

  void show() override {
    showBeads(*this);
    fillPanel(
        "Panel_needs", "Panel_need", power() ? beadIds() : Value(),
        [price = price()](Row row, const Value& growId) {
          const int id = int(growId.toInt());
          const int64_t need = countOf(price, id), have = data().player.grow(id);
          row.setPicture("Image_icon", itemIcon(id));
          row.setText("Text_name", data().csv.getItem(id)["name"]);
          row.setText("Text_jinDu", progressText(have, need), 110);
          row.setShown("Skeleton_met", have >= need);
        },
        8);
    fillPanel("Panel_award", "Panel_item",
              firstFew(itemsOf(power()["awardGrowId"], power()["awardGrowValue"]), 1), showItem);
    fillPanel("Panel_canGet", "Panel_item",
              firstFew(itemsOf(power()["extraGrowId"], power()["extraGrowValue"]), 6), showItem, 8);
    setEnabled("But_getAward", canClaim());
    setShown("Skeleton_ready", canClaim());
  }
};
const bool power =
    addZonePage<SpiritPower>("popupNvWaSecretSea", {1, "五灵之力", canClaim, "", 402});

}  // namespace
