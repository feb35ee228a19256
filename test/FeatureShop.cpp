// The lobby's data about cards, offers, rankings and relief, without a server.
#include "module/hall2/script/data/RankData.h"
#include "module/hall2/script/data/ReliefAllData.h"
#include "module/hall2/script/data/ShopData.h"
#include "test/StoreFixture.h"

namespace {

using FeatureShop = StoreFixture;

// Each case replaces only the firstGift record and then asks the shop three questions. A bought id
// of 100 makes isOneYuan true. An id of 102 makes isFristPay true, except while the half-month
// state is 1; at state 2 it is true again.
TEST_F(FeatureShop, FirstChargeHasStages) {
  struct Case {
    int bought, halfMonth;
    bool isPaid, oneYuan;
  };
  for (const auto& [bought, halfMonth, isPaid, oneYuan] : {Case{0, 0, false, false},
                                                           {100, 0, false, true},
                                                           {102, 0, true, false},
                                                           {102, 1, false, false},
                                                           {102, 2, true, false}}) {
    data().player.setPlayer(
        {{"firstGift", {{"currBuyShopId", bought}, {"halfMonthCarge", {{"state", halfMonth}}}}}});
    EXPECT_EQ(data().shop.isFristPay(), isPaid) << bought << " " << halfMonth;
    EXPECT_EQ(data().shop.isOneYuan(), oneYuan) << bought << " " << halfMonth;
    EXPECT_EQ(data().shop.isHalfMonth(), halfMonth == 1);
  }
}

TEST_F(FeatureShop, CardsAndItemsExpire) {
  auto& shop = data().shop;
  EXPECT_FALSE(shop.isCheckMonthCard());
  // The end time is in milliseconds, and one millisecond ahead of the test's present is enough for
  // a valid card.
  shop.updateMonthEndTime({{"monthCardEndTime", kNowMillis + 1}});
  EXPECT_TRUE(shop.isCheckMonthCard()) << "The login reply had no card.";
  // The end time in the player record replaces the one set above. An end equal to the present
  // already counts as expired.
  data().player.setPlayer({{"monthCardInfo", {{"endTime", kNowMillis}}}});
  EXPECT_FALSE(shop.isCheckMonthCard());
  shop.updateMonthEndTime({{"monthCardEndTime", kNowMillis + 30'000}});
  EXPECT_TRUE(shop.isCheckMonthCard()) << "The card must be valid in its last minute, too.";

  constexpr int kItem = 1001009;
  EXPECT_EQ(shop.getTimeString(kItem), "没有此商品");
  // Item ends are in seconds, unlike those of the card. The value -9 means permanent. Zero and a
  // time one minute ago both read as not owned. Two days and five seconds read as two days, so
  // part of a day is not rounded up.
  for (const auto& [value, text] : {std::pair<int64_t, const char*>{-9, "永久"},
                                    {0, "未拥有"},
                                    {kNowMillis / 1000 - 60, "未拥有"},
                                    {kNowMillis / 1000 + 2 * kSecondsPerDay + 5, "剩余2天"}}) {
    data().player.setGrow(kItem, value);
    EXPECT_EQ(shop.getTimeString(kItem), text);
  }
}

TEST_F(FeatureShop, ShopTabsDependOnGame) {
  EXPECT_EQ(data().shop.getShopListByGameId(100).size(), 5u);
  EXPECT_EQ(data().shop.getShopListByGameId(5), data().shop.getShopListByGameId(0));
}

TEST_F(FeatureShop, RankingsAndReliefKeepLastReply) {
  std::string changedTypes;
  data().rank.changed.connect(nullptr, [&](int type) { changedTypes += std::to_string(type); });
  for (const int type : {0, 1, 4, 5}) data().rank.setRank({{"rankType", type}, {"version", 9}});
  // Types 0 and 5 raise no signal, so only the digits of 1 and 4 are collected, in the order of
  // the calls.
  EXPECT_EQ(changedTypes, "14");
  EXPECT_EQ(data().rank.getRank(4)["version"], 9);
  EXPECT_TRUE(data().rank.getRank(2).isNull());
  data().relief.setRelief({{"second", 30}});
  EXPECT_EQ(data().relief.getTime(), 30);
  data().resetData();
  EXPECT_EQ(data().relief.getTime(), 0);
  EXPECT_TRUE(data().rank.getRank(4).isNull());
}

}  // namespace
