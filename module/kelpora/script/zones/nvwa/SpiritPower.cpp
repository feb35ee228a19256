// Exchanges beads of all kinds together for a guaranteed reward and a random one.
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"
#include "module/kelpora/script/zones/nvwa/SecretSea.h"

namespace {

constexpr const char* kPowerRequest = "spirit_power_info";

const bool handlers = Room::addHandlers({storeReply(kPowerRequest)});

class SpiritPower : public ZonePage {
 public:
  SpiritPower() : ZonePage("kelpora/res/zones/nvwa/SpiritPower.csb", kPowerRequest) {}

 private:
  Value price() const { return itemsOf(info()["consumeGrowId"], info()["consumeGrowValue"]); }

  void build() override {
    click("Button_rule", SoundCue::Open, [] { showZoneRules("SpiritPowerRule"); });
    click("But_getAward", SoundCue::Open, [this] {
      trade({.request = "spirit_power_award", .price = price(), .tooFew = "您的灵珠不足！"});
    });
  }

  void show() override {
    showBeads(*this);
    fillPanel(
        "Panel_needs", "Panel_need", beadIds(),
        [price = price()](Row row, const Value& growId) {
          const int id = int(growId.toInt());
          const int64_t needed = amountOf(price, id), owned = data().player.grow(id);
          row.setPicture("Image_icon", itemIcon(id));
          row.setText("Text_name", data().csv.getItem(id)["name"]);
          row.setText("Text_jinDu", progressText(owned, needed), 110);
          row.setShown("Skeleton_met", owned >= needed);
        },
        8);
    fillPanel("Panel_award", "Panel_item",
              firstFew(itemsOf(info()["awardGrowId"], info()["awardGrowValue"]), 1), showItem);
    fillPanel("Panel_canGet", "Panel_item",
              firstFew(itemsOf(info()["extraGrowId"], info()["extraGrowValue"]), 6), showItem, 8);
    setEnabled("But_getAward", canClaimPower());
    setShown("Skeleton_ready", canClaimPower());
  }
};
const bool power =
    addZonePage<SpiritPower>("popupNvWaSecretSea", {1, "五灵之力", canClaimPower, "", 402});

}  // namespace

bool canClaimPower() {
  const Value& power = data().zones.get(kPowerRequest);
  const Value price = itemsOf(power["consumeGrowId"], power["consumeGrowValue"]);
  return !price.empty() && price.size() == power["consumeGrowId"].size() && canAfford(price);
}
