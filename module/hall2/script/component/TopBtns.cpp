/*
 * Adds the bar of buttons to the lobby and keeps the times on the offer buttons current.
 * createTopBtns() binds the buttons to their features and gives the bar an OfferCountdowns node.
 * The node's refresh() works everything out anew from the player's record: it corrects the
 * switches, starts or stops the countdowns and plans the next run. It runs again when the player's
 * record or a switch changes, when a countdown ends and when an offer begins.
 */
#include "engine/node/Label.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/FeatureButton.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/utils/ScreenFit.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

// The player's record decides whether an offer is open, not the server's switch. But each login
// sends the switches again, so they are corrected here. The buttons follow the switches.
struct Offer {
  const char *buttonName, *featureKey, *recordName;
  // Above 0 the offer is open for so many milliseconds. NotBegun means that it has a start to wait
  // for.
  int64_t (*millisLeft)();
};
constexpr Offer kOffers[] = {
    {"btn_time_buy", "btnTimeBuy", "limitTimeBuyInfo", OfferData::getLimitTime},
    {"btn_seek_drogan", "btnSeekDrogan", "sailingBaseInfo", OfferData::getSeekDroganTime},
    {"btn_make_gift", "btnMakeGift", "customGift", OfferData::getMakeGiftTime}};

class OfferCountdowns : public Node {
 public:
  explicit OfferCountdowns(Node& bar) : bar_(bar) {
    data().player.changed.connect(this, [this](int growId) {
      if (growId == PlayerStore::kPlayerRecord) refresh();
    });
    data().switches.changed.connect(this, [this](std::string_view) { refresh(); });
    refresh();
  }

 private:
  void refresh() {
    // Drops the delayed refresh that an earlier run has planned. Otherwise each run would add
    // another one.
    stopAllActions();
    ShopData::refreshActiveIcon();
    for (const Offer& offer : kOffers) {
      const int64_t millisLeft = offer.millisLeft();
      data().switches.updateStateByKey(offer.featureKey, millisLeft > 0);
      showTimeLeft(offer.buttonName, millisLeft);
      if (millisLeft == OfferData::NotBegun)
        refreshWhenOfferBegins(data().player.getPlayer()[offer.recordName]);
    }
    const int64_t firstGiftEndTime =
        data().player.getPlayer()["firstGift"]["countdownEndTime"].toInt();
    // The button is shared: with a card on offer it shows the card's caption and no time,
    // otherwise the first gift and the time until it ends. An end in the past gives a negative
    // number, which hides the time.
    const PeriodCard* card = periodCardOnOffer();
    bar_.child("btn_one_yuan").child<Label>("Text_name").setText(card ? card->caption : "首充礼包");
    showTimeLeft("btn_one_yuan", card ? 0 : firstGiftEndTime - VQTimeUtil::getCurrentServerTime());
  }

  void refreshWhenOfferBegins(const Value& offerRecord) {
    const int64_t delayMillis =
        offerRecord["startTime"].toInt() - VQTimeUtil::getCurrentServerTime();
    // The extra millisecond makes sure that the start has passed when refresh() asks again. With
    // 2500 ms to go the delay is 2.501 seconds.
    performWithDelay([this] { refresh(); }, double(delayMillis + 1) / 1000);
  }

  void showTimeLeft(const char* buttonName, int64_t millisLeft) {
    Node& timePanel = bar_.child(buttonName).child("Image_time");
    auto& label = timePanel.child<Label>("Text_time");
    timePanel.setVisible(millisLeft > 0);
    if (millisLeft <= 0) return stopCountdown(label);
    // The countdown takes the moment of its end, not a duration. When it ends, refresh() turns off
    // the switch of an offer that is over.
    showCountdown(label, VQTimeUtil::getCurrentServerTime() + millisLeft, [this] { refresh(); });
  }

  // The bar is also the parent of this node.
  Node& bar_;
};

}  // namespace

Node& createTopBtns(Node& parent, const std::string& layout) {
  Node& bar = addBar(parent, layout, Side::Right, {0, OFFSET_FOR_IPX.y});
  bindBar(bar, {{"btn_day_gift", "btnDayGiftCharge"},
                {"btn_charge_discount", "btnChargeDiscount"},
                {"btn_one_yuan", "btnOneCharge"},
                {"btn_time_buy", "btnTimeBuy"},
                {"btn_seek_drogan", "btnSeekDrogan"},
                {"btn_newplayer_active", "btnNewPlayerAct"},
                {"btn_make_gift", "btnMakeGift"}});
  bar.addChild(make<OfferCountdowns>(bar));
  return bar;
}
