/*
 * Shows the player's conches, the exchanges left today and the list of conch offers, and keeps
 * them current while data() changes. conchOffers() turns the columns of the treasure info into one
 * record for each offer that can still be exchanged. showConchOffers() pairs these records with
 * the number of owned conches and fills the list only if that pair differs from the one shown
 * last. showOffer() then fills a row, whose button opens the exchange popup and afterwards calls
 * the view's callback.
 */
#include "module/kelpora/script/zones/conch/ConchOffers.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

int64_t ownedConches() { return data().player.count(Grow::KVOR_CONCH_ID); }

void showOffer(const Row& row, const Value& offer, const std::function<void()>& onExchangeOpened) {
  constexpr Color kEnoughColor{255, 255, 255}, kTooFewColor{255, 138, 106};
  const int64_t exchangesLeft = offer["exchangeCount"].toInt(),
                cost = offer["torpedoConch"].toInt(), amount = offer["propValue"].toInt();
  const int prizeId = int(offer["propId"].toInt());
  row.setShown("Image_xianGou", exchangesLeft != kUnlimitedExchanges);
  row.setText("Text_word", "剩余次数：" + std::to_string(exchangesLeft));
  showItemIcon(row.part<Sprite>("Image_icon"), prizeId);
  row.click("Image_icon", [prizeId] { showItemView(prizeId); });
  // The two moves cancel each other, 5 up in 3 seconds and 5 down in 3, so the icon hovers without
  // drifting away.
  row.part("Image_icon").runAction(repeatForever(sequence(moveBy(3, {0, 5}), moveBy(3, {0, -5}))));
  row.setText("iconCount", amount > 0 ? itemAmountText(prizeId, amount) : "");
  row.setShown("Text_cost", !offer["torpedoConch"].isNull());
  row.setText("Text_cost", "消耗:" + std::to_string(cost) + "海螺");
  // A cost equal to the owned conches is still enough: with 50 conches, 50 is white and 51 is
  // reddish.
  row.part<Label>("Text_cost").setTextColor(cost <= ownedConches() ? kEnoughColor : kTooFewColor);
  row.setShown("But_exchange", !offer["exchangeId"].isNull());
  row.part<Button>("But_exchange").setActsWhenPressed(true);
  row.click("But_exchange", SoundCue::Open, [exchangeId = offer["exchangeId"], onExchangeOpened] {
    showPopup("popuprewardexc", exchangeId);
    if (onExchangeOpened) onExchangeOpened();
  });
}

}  // namespace

// Index i of each column describes the same offer, and propId sets the number of offers. Only a
// count of exactly 0 drops one: counts of 3, 0 and -9 keep the first and the third, as -9 means
// unlimited.
Value conchOffers() {
  const Value& treasureInfo = data().fishRooms.getDragonTreasureInfo();
  Value offers = Value::list();
  for (size_t i = 0; i < treasureInfo["propId"].size(); ++i) {
    Value offer = Value::record();
    for (const char* field : {"propId", "propValue", "torpedoConch", "exchangeId", "exchangeCount"})
      offer.set(field, treasureInfo[field][i]);
    if (offer["exchangeCount"].toInt() != 0) offers.push(offer);
  }
  return offers;
}

void showConchCounts(const Parts& parts) {
  bindCount(parts.part<Label>("Text_myconch"), Grow::KVOR_CONCH_ID);
  bindCount(parts.part<Label>("Text_dhlNum"), Grow::CONCH_TIMES_STONE_ID);
  parts.click("Button_addExc", SoundCue::Open, [] { hall().open("showVip"); });
  parts.click("Button_dhl", SoundCue::Open, [] { showItemView(Grow::CONCH_TIMES_STONE_ID); });
  auto& exchangesLabel = parts.part<Label>("Text_excNum");
  const auto showExchangesLeft = [&exchangesLabel](int) {
    exchangesLabel.setText(fullCountText(std::max<int64_t>(0, FishRooms::getDragonConchTimes())));
  };
  data().player.changed.connect(&exchangesLabel, showExchangesLeft);
  // Shows the first number without waiting for a change. The argument is ignored.
  showExchangesLeft(0);
}

void showConchOffers(const Parts& parts, std::function<void()> onExchangeOpened) {
  // The list is filled again only if it has changed, since the player may be about to press
  // something in it.
  const auto refresh = [parts, onExchangeOpened, shownState = std::make_shared<Value>()] {
    // The owned conches belong to the state because the colour of a cost depends on them: going
    // from 40 to 60 conches must turn a cost of 50 white although the offers are the same.
    const Value offers = conchOffers(), state = Value::list({offers, ownedConches()});
    if (state == *shownState) return;
    *shownState = state;
    parts.fillList("ListView_left", "exchangeItem", offers,
                   [&](Row row, const Value& offer) { showOffer(row, offer, onExchangeOpened); });
    setUpScrollArrows(parts.part<ListView>("ListView_left"), parts.part("Button_left"),
                      parts.part("Button_right"));
  };
  const Node& list = parts.part("ListView_left");
  // Each connection holds a copy of `refresh`, but the copies share one shownState, so a change
  // shown through one isn't drawn again by the other.
  data().fishRooms.changed.connect(&list, refresh);
  data().player.changed.connect(&list, [refresh](int growId) {
    if (growId == Grow::KVOR_CONCH_ID) refresh();
  });
  refresh();
}
