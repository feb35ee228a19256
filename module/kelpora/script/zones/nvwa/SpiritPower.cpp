// Exchanges beads of all kinds together for a guaranteed reward and a random one.
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"
#include "module/kelpora/script/zones/nvwa/SecretSea.h"

namespace {

constexpr const char* kPowerRequest = "spirit_power_info";

const bool areHandlersAdded = Room::addHandlers({storeReply(kPowerRequest)});

class SpiritPower : public ZonePage {
 public:
  SpiritPower() : ZonePage("kelpora/res/zones/nvwa/SpiritPower.csb", kPowerRequest) {}

 private:
  // Built anew from the stored reply at each call, so a click pays the price that is known at that
  // moment and not the one from when the page was built.
  Value price() const {
    return itemsOf(storedReply()["consumeGrowId"], storedReply()["consumeGrowValue"]);
  }

  void build() override {
    click("Button_rule", SoundCue::Open, [] { showZoneRules("SpiritPowerRule"); });
    click("But_getAward", SoundCue::Open, [this] {
      trade({.request = "spirit_power_award", .price = price(), .tooFewText = "您的灵珠不足！"});
    });
  }

  void show() override {
    showBeads(*this);
    fillPanel(
        "Panel_needs", "Panel_need", beadIdList(),
        [price = price()](Row row, const Value& growId) {
          const int id = int(growId.toInt());
          const int64_t neededAmount = amountOf(price, id), ownedAmount = data().player.count(id);
          row.setPicture("Image_icon", itemIconPath(id));
          row.setText("Text_name", data().csv.getItem(id)["name"]);
          row.setText("Text_jinDu", progressText(ownedAmount, neededAmount), 110);
          // Judges this kind alone. The claim button below needs the whole price, so single marks
          // can show while it is still disabled.
          row.setShown("Skeleton_met", ownedAmount >= neededAmount);
        },
        8);
    fillPanel("Panel_award", "Panel_item",
              firstFew(itemsOf(storedReply()["awardGrowId"], storedReply()["awardGrowValue"]), 1),
              showItem);
    fillPanel("Panel_canGet", "Panel_item",
              firstFew(itemsOf(storedReply()["extraGrowId"], storedReply()["extraGrowValue"]), 6),
              showItem, 8);
    // The button, its glow, the page's red dot and the glow of the zone's panel share one
    // condition, so they agree with each other.
    setEnabled("But_getAward", canClaimSpiritPower());
    setShown("Skeleton_ready", canClaimSpiritPower());
  }
};
const bool isPageAdded = addZonePage<SpiritPower>(
    "popupNvWaSecretSea",
    {.order = 1, .title = "五灵之力", .checkRedDot = canClaimSpiritPower, .guideStep = 402});

}  // namespace

bool canClaimSpiritPower() {
  // Reads the record itself and not a page's storedReply(), because the red dot and the panel's
  // glow ask without having a page.
  const Value& powerInfo = data().zoneRecords.get(kPowerRequest);
  const Value price = itemsOf(powerInfo["consumeGrowId"], powerInfo["consumeGrowValue"]);
  // An empty price means that nothing is known to pay yet, which must not count as affordable. The
  // sizes must match too: five ids that yield only four items leave one amount unknown, so the
  // answer is false.
  return !price.empty() && price.size() == powerInfo["consumeGrowId"].size() && canAfford(price);
}
