/*
 * Opens the lobby's popups one at a time. openPopup() opens a window and connects to its closing,
 * and only then is the next name looked up with popupNameAfter(). No position is stored, because
 * the name of the closed window is enough to find the next. Finding the first name has side
 * effects, though: it uses up the login flag and may reset the player's firstLogin, so a second
 * request can give another answer.
 */
#include "module/hall2/script/views/hall/PopupChain.h"

#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/sdk/pb/KeepAlive.h"

namespace {

constexpr std::string_view kTimedGiftWindowName = "showFixedViews";

// Without an isSign entry in the data, there is no sign-in to offer.
bool canSignIn() {
  const Value& signIn = data().welfare.getdaySign();
  return signIn.has("isSign") && !signIn["isSign"].toBool() && data().switches.isOn("btnSign");
}

std::string_view firstPopupName() {
  // Read and cleared in one step, before any return, so the offers don't come again until the flag
  // is set anew.
  const bool isAfterLogin = std::exchange(data().welfare.isFirst, false);
  // The first sign-in of a new player leads to the guide instead of the next popup. Continue here
  // when he returns.
  if (data().games.isSingle() && data().player.getPlayer()["firstLogin"] == 2) {
    // Reset here so that this branch is taken once and not at each return to the lobby.
    data().player.setPlayer({{"firstLogin", 0}});
    return canSignIn() ? "showSign" : "showActivity";
  }
  if (!isAfterLogin) return kTimedGiftWindowName;
  if (canSignIn()) return "showSign";
  const struct {
    bool isOffered;
    const char *switchKey, *windowName;
  } offers[] = {
      {!ShopData::isFristPay() && !ShopData::isHalfMonth(), "btnOneCharge", "showPayFirst"},
      {!ShopData::isCheckMonthCard(), "btnMonth", "showMonthCard"},
      {bool(ShopData::isCheckPaySale()), "btnChargeDiscount", "showPaySale"}};
  // The order of the array is the priority, and only one offer opens. If the first is offered but
  // switched off, the month card is next.
  for (const auto& [isOffered, switchKey, windowName] : offers)
    if (isOffered && data().switches.isOn(switchKey)) return windowName;
  return kTimedGiftWindowName;
}

// Skips a name that opens nothing now, or only an empty window.
void openPopup(std::string_view windowName) {
  if (windowName.empty()) return;
  ViewBase* popup = hall().open(windowName);
  if (popup && !hall().hasView(popup->getName())) {
    popup->removeFromParent();
    popup = nullptr;
  }
  // This recursion ends, because any name leads to the timed gift after a few steps, and that
  // leads to "".
  if (!popup) return openPopup(popupNameAfter(windowName));
  // Keeping a string_view until the window closes works because the names are string literals.
  popup->onClose.connect(&hall(), [windowName] {
    const auto openNext = [windowName] { openPopup(popupNameAfter(windowName)); };
    // The activities open the limited-time shop when they close, once a day.
    ViewBase* limitedTimeShop = hall().getView("LimitShopLayer");
    limitedTimeShop ? limitedTimeShop->onClose.connect(&hall(), openNext) : openNext();
  });
}

}  // namespace

void showPopups() {
  if (keepAlive().isLogin()) openPopup(popupNameAfter(""));
}

// A full chain is showSign, showActivity, showFixedViews, "". The other offers go directly to
// showFixedViews.
std::string_view popupNameAfter(std::string_view closedWindowName) {
  if (closedWindowName.empty()) return firstPopupName();
  if (closedWindowName == "showSign")
    return data().player.getTodayFirstShowState() ? "showNewerTopicView" : "showActivity";
  return closedWindowName == kTimedGiftWindowName ? "" : kTimedGiftWindowName;
}
