#include "module/hall2/script/PopupChain.h"

#include "module/game/controller/KeepAlive.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"

namespace {

constexpr std::string_view kTimedGift = "showFixedViews";

std::string_view firstPopup() {
  if (!std::exchange(data().welfare.isFirst, false)) return kTimedGift;
  const Value& sign = data().welfare.getdaySign();
  const struct {
    bool applies;
    const char *key, *opener;
  } offers[] = {{sign.has("isSign") && !sign["isSign"].toBool(), "btnSign", "showSign"},
                {!ShopData::isFristPay(), "btnOneCharge", "showPayFirst"},
                {!ShopData::isCheckMonthCard(), "btnMonth", "showMonthCard"},
                {bool(ShopData::isCheckPaySale()), "btnChargeDiscount", "showPaySale"}};
  for (const auto& [applies, key, opener] : offers)
    if (applies && data().switches.isOn(key)) return opener;
  return kTimedGift;
}

void show(std::string_view opener) {
  ViewBase* popup = opener.empty() ? nullptr : hall().open(opener);
  if (!popup) return;
  if (!hall().hasView(popup->getName())) return popup->removeFromParent();  // an empty window
  popup->closed.connect(&hall(), [opener] { show(popupAfter(opener)); });
}

}  // namespace

void showPopups() {
  if (keepAlive().isLogin()) show(popupAfter(""));
}

std::string_view popupAfter(std::string_view closed) {
  if (closed.empty()) return firstPopup();
  if (closed == "showSign")
    return data().player.getTodayFirstShowState() ? "showNewerTopicView" : "showActivity";
  return closed == kTimedGift ? "" : kTimedGift;
}
