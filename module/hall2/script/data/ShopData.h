// The shop: its goods, the player's special offers, and how long cards and timed items are valid.
// Most of this is read from the player record.
#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ShopData : public Object {
 public:
  // Sent when the server reports a payment, with its message and the group of the goods (0: none).
  // An open shop then updates its stock, and the choice of payment methods closes.
  Signal<const Value&, int> goodsPaid;
  Signal<> changed;  // the timed offers or the daily gifts have changed

  // --- The shop ---
  // The shop's tabs in a game, {type, name, page, shows} each: see res/pay/tabs.json.
  static Value getShopListByGameId(int gameId);
  static std::string getShopInfo(int shopId);  // the description of these goods

  // --- Timed offers: {shopId, growId, startTime, endTime}, times in server milliseconds ---
  void updataActive() const;  // requests them; the reply is passed to setShopActiveData
  void setShopActiveData(const Value& record);
  const Value& getShopActiveData() const { return timedOffers_; }
  bool checkFirstChargeDoubleGoods(int shopId) const;  // the first purchase gives twice as much

  // --- Timed items: the grow value is when they expire, in seconds of the server's clock ---
  enum ItemTime : int64_t { NotOwned = -1, Permanent = -9 };
  static int64_t getItemLastTime(int growId);  // the seconds left, or an ItemTime
  static bool hasItem(int growId);             // true if it has not expired
  static std::string getTimeString(int growId);

  // --- The first charge and the discount packs ---
  static bool isFristPay();   // true if the first-charge offer is used up
  static bool isOneYuan();    // true if its 1-yuan pack was bought: now the week card is offered
  static bool isHalfMonth();  // true if the half-month card is offered instead
  static const Value& isCheckPaySale();  // the discount packs on offer; null if there are none
  // The packs of one page: 1 sale, 2 group, 3 upgrade.
  static Value getSpeialGifgData(int pageType);
  static bool isFirstChargeDiscount();  // true if the first-charge offer can still be bought
  static void refreshActiveIcon();      // shows or hides the buttons that open these offers

  // --- Cards ---
  static int64_t getMonthCardEnd();  // in milliseconds of the server's clock
  static int64_t getGoldWeekCardEnd();
  static bool isCheckMonthCard();  // true if the card is valid now
  static bool isCheckGoldWeekCard();
  static Value getMonthCard();       // its row in the shop's table
  static bool getMonthCardStatus();  // true if today's gift can be claimed
  static void setMonthCardStatus(bool canClaim);
  static bool getWeekCardStatus();  // true if today's gift was already claimed
  static void setWeekCardStatus(bool isClaimed);
  static void updateMonthEndTime(const Value& goods);  // if these goods extend the month card

  // --- Daily gifts ---
  void setDayGiftState(const Value& gifts);
  const Value& getDayGifts() const { return dayGifts_; }

  // The items to show for these goods, {growId, value} each. Leaves out mere counters such as VIP
  // credits.
  static Value getResetItems(const Value& goods);

  void resetData() { timedOffers_ = dayGifts_ = {}; }

 private:
  Value timedOffers_, dayGifts_;
};
