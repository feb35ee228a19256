/*
 * Leads the player through a chain of popups. showPopups() starts it after a login check,
 * popupAfter() picks each next opener, and openPopup() opens it and waits for its closing. After a
 * login the chain may run from the sign-in through the activities to the timed gift, where it
 * ends.
 */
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

bool canSignIn() {
  const Value& sign = data().welfare.getdaySign();
  return sign.has("isSign") && !sign["isSign"].toBool() && data().switches.isOn("btnSign");
}

std::string_view firstPopup() {
  // Reads the flag and clears it in one go, so a later call no longer counts as the first after
  // the login.
  const bool isAfterLogin = std::exchange(data().welfare.isFirst, false);
  // The first sign-in of a new player leads to the guide instead of the next popup. Continue here
  // when he returns.
  if (data().games.isSingle() && data().player.getPlayer()["firstLogin"] == 2) {
    // Clears the mark, so that this branch is taken once.
    data().player.setPlayer({{"firstLogin", 0}});
    return canSignIn() ? "showSign" : "showActivity";
  }
  if (!isAfterLogin) return kTimedGift;
  if (canSignIn()) return "showSign";
  const struct {
    bool isOffered;
    const char *switchKey, *opener;
  } offers[] = {
      {!ShopData::isFristPay() && !ShopData::isHalfMonth(), "btnOneCharge", "showPayFirst"},
      {!ShopData::isCheckMonthCard(), "btnMonth", "showMonthCard"},
      {bool(ShopData::isCheckPaySale()), "btnChargeDiscount", "showPaySale"}};
  // The order is the priority: the first offer that is open to the player and switched on wins,
  // and the others are not shown in this chain.
  for (const auto& [isOffered, switchKey, opener] : offers)
    if (isOffered && data().switches.isOn(switchKey)) return opener;
  return kTimedGift;
}

// Skips an opener that opens nothing now, or only an empty window.
void openPopup(std::string_view opener) {
  // Ends the chain. Passed on to popupAfter(), an empty name would start it from the beginning
  // again.
  if (opener.empty()) return;
  ViewBase* popup = hall().open(opener);
  // An empty window carries the name of the view it stands for, and that view isn't known to the
  // lobby.
  if (popup && !hall().hasView(popup->getName())) {
    popup->removeFromParent();
    popup = nullptr;
  }
  if (!popup) return openPopup(popupAfter(opener));
  // The opener is kept as a view of its text, not a copy. That works because popupAfter() and
  // firstPopup() return constant text.
  popup->closed.connect(&hall(), [opener] {
    const auto openNext = [opener] { openPopup(popupAfter(opener)); };
    // The activities open the limited-time shop when they close, once a day.
    ViewBase* shop = hall().getView("LimitShopLayer");
    shop ? shop->closed.connect(&hall(), openNext) : openNext();
  });
}

}  // namespace

void showPopups() {
  if (keepAlive().isLogin()) openPopup(popupAfter(""));
}

std::string_view popupAfter(std::string_view closedOpener) {
  if (closedOpener.empty()) return firstPopup();
  if (closedOpener == "showSign")
    return data().player.getTodayFirstShowState() ? "showNewerTopicView" : "showActivity";
  // Anything else leads to the timed gift, and the gift leads to nothing, so the chain can't go
  // round in circles.
  return closedOpener == kTimedGift ? "" : kTimedGift;
}
