#include "module/hall2/script/PopupChain.h"

#include "module/game/controller/KeepAlive.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/WelfareData.h"

namespace {

constexpr std::string_view kTimedGift = "showFixedViews";

bool wantsSign() {
  const Value& sign = data().welfare.getdaySign();
  return sign.has("isSign") && !sign["isSign"].toBool() && data().switches.isOn("btnSign");
}

std::string_view firstPopup() {
  const bool isFirst = std::exchange(data().welfare.isFirst, false);
  // The first sign-in of a new player leads to the guide instead of the next popup. Continue here
  // when he returns.
  if (data().games.isSingle() && data().player.getPlayer()["firstLogin"] == 2) {
    data().player.setPlayer({{"firstLogin", 0}});
    return wantsSign() ? "showSign" : "showActivity";
  }
  if (!isFirst) return kTimedGift;
  if (wantsSign()) return "showSign";
  const struct {
    bool applies;
    const char *key, *opener;
  } offers[] = {
      {!ShopData::isFristPay() && !ShopData::isHalfMonth(), "btnOneCharge", "showPayFirst"},
      {!ShopData::isCheckMonthCard(), "btnMonth", "showMonthCard"},
      {bool(ShopData::isCheckPaySale()), "btnChargeDiscount", "showPaySale"}};
  for (const auto& [applies, key, opener] : offers)
    if (applies && data().switches.isOn(key)) return opener;
  return kTimedGift;
}

// Skips an opener that opens nothing now, or only an empty window.
void show(std::string_view opener) {
  if (opener.empty()) return;
  ViewBase* popup = hall().open(opener);
  if (popup && !hall().hasView(popup->getName())) {
    popup->removeFromParent();
    popup = nullptr;
  }
  if (!popup) return show(popupAfter(opener));
  popup->closed.connect(&hall(), [opener] {
    const auto next = [opener] { show(popupAfter(opener)); };
    // The activities open the limited-time shop when they close, once a day.
    ViewBase* shop = hall().getView("LimitShopLayer");
    shop ? shop->closed.connect(&hall(), next) : next();
  });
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
