// What the shop sells, what is on offer to the player, and how long cards and timed items last:
// most of it read from the player record. Every purchase for money begins here.
#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ShopData : public Object {
 public:
  // A happy purchase brings its cart with it: {propId1, cnt1, propId2, cnt2}.
  static void payShopGoods(int shopId, const Value& happyPurchase = {});

  // The server says that something is paid: its notice, and the group of the goods (0: none). An
  // open shop counts its stock by it, the choice of pay ways closes.
  Signal<const Value&, int> paid;
  Signal<> changed;  // the timed offers or the gifts of the day

  // --- The shop ---
  // The tabs that the shop has in a game: {type, name, page, shows}.
  static Value getShopListByGameId(int gameId);
  static std::string getShopInfo(int shopId);

  // --- Timed offers: {shopId, growId, startTime, endTime} in server milliseconds ---
  void updataActive() const;  // asks for them; the reply comes to setShopActiveData
  void setShopActiveData(const Value& record);
  const Value& getShopActiveData() const { return active_; }
  bool checkFirstChargeDoubleGoods(int shopId) const;

  // --- Timed items, whose grow value is the server second when they expire ---
  enum ItemTime : int64_t { NotOwned = -1, Permanent = -9 };
  static int64_t getItemLastTime(int growId);  // or the seconds that are left
  static bool hasItem(int growId);             // it still lasts
  static std::string getTimeString(int growId);

  // --- The first charge and the discount packs ---
  static bool isFristPay();              // nothing is left of that offer
  static bool isOneYuan();               // its first pack is bought: the week card takes its place
  static bool isHalfMonth();             // the half-month card does
  static const Value& isCheckPaySale();  // the packs on offer, null without any
  static Value getSpeialGifgData(int type);  // those of one page: 1 sale, 2 group, 3 upgrade
  static bool isFirstChargeDiscount();       // the first charge is still there to be had
  static void refreshActiveIcon();           // the buttons that lead to these offers

  // --- Cards ---
  static int64_t getMonthCardEnd();  // by the server's time
  static int64_t getGoldWeekCardEnd();
  static bool isCheckMonthCard();  // it runs
  static bool isCheckGoldWeekCard();
  static Value getMonthCard();       // as the shop sells it
  static bool getMonthCardStatus();  // today's gift can be had
  static void setMonthCardStatus(bool status);
  static bool getWeekCardStatus();  // today's gift was taken
  static void setWeekCardStatus(bool status);
  static void updateMonthEndTime(const Value& award);  // when the goods extend the card

  // --- The gifts of the day ---
  void setDayGiftState(const Value& gifts);
  const Value& getDayGifts() const { return dayGifts_; }

  // Goods as items to show, {growId, value}, without what is only counted, such as VIP credits.
  static Value getResetItems(const Value& award);

  void resetData() { active_ = dayGifts_ = {}; }

 private:
  Value active_, dayGifts_;
};
