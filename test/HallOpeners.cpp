// What the lobby opens: each row of openers.json, what opens instead in special cases, and what
// opens by itself after a login.
#include "engine/file/Files.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/hall2/script/views/hall/PopupChain.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "test/HallFixture.h"

namespace {

// Tests which view hall().open brings up for the name of an opener, and when another view, a tip
// or nothing comes instead. The tests first set the state that decides, such as switches, the
// player's purchases, the room or the server's time, then open something and compare the view's
// name. That state is kept between the steps of a test, so later checks build on earlier ones.
// Most views are closed again at once, because an open one would be reused or counted by the next
// step.
class HallOpeners : public HallFixture {
 protected:
  // Opens a view and closes it again. Returns its name, or "" if none has opened.
  std::string openAndClose(std::string_view opener, const Value& arguments = {}) {
    ViewBase* view = hall().open(opener, arguments);
    const std::string name = view ? view->getName() : "";
    if (view) view->removeSelf();
    return name;
  }
  static void turn(std::string_view key, bool on) { data().switches.updateStateByKey(key, on); }
  // dateToTimestamp gives seconds, while the server's time is set in milliseconds.
  static void at(const char* time) {
    VQTimeUtil::setServerTime(VQTimeUtil::dateToTimestamp(time) * 1000);
  }
};

TEST_F(HallOpeners, EachOpensItsView) {
  const Value table = files().readJson("hall2/res/json/openers.json")["openers"];
  // Guards the loop: with a table that is empty or couldn't be read it would check nothing and
  // still pass.
  ASSERT_GT(table.fields().size(), 50u);
  for (const auto& [opener, row] : table.fields()) {
    ViewBase* view = hall().open(opener);
    runFor(0.1);
    // Some openers rightly return no view here, for example showOnlineIcon, which needs a room.
    if (view && row.has("view")) {
      // showPayFirst chooses its view by what the player has bought and may open WeekCardView, so
      // its name needn't match the row.
      EXPECT_TRUE(view->getName() == row["view"].toText() || opener == "showPayFirst");
    }
    if (view) view->removeSelf();
    // Taken in each pass, so that an error is reported with the opener that caused it.
    EXPECT_EQ(takeErrors(), "") << opener;
  }
  EXPECT_THROW(hall().open("showNothing"), std::logic_error);
}

TEST_F(HallOpeners, SwitchesAndDownloadsBlockThem) {
  ASSERT_EQ(openAndClose("showRank"), "RankView");
  turn("btnRank", false);
  EXPECT_EQ(openAndClose("showRank"), "");

  // Remembered to prove at the end that showMail, when blocked by the download or by its switch,
  // doesn't even ask the server for the mails.
  const int mails = requestCount("mail_info");
  auto download = make<Node>();
  // The hall doesn't own this node: once download is cleared below, the pointer is empty by itself
  // and the views open again.
  hall().downloader = download.get();
  EXPECT_EQ(openAndClose("showSet"), "");
  EXPECT_TRUE(waitForTip("游戏下载中，请稍后！！！"));
  EXPECT_EQ(openAndClose("showMail"), "");
  EXPECT_EQ(openAndClose("showTalking"), "TalkingView") << "The chat may open during a download.";
  download = nullptr;  // the screen with the download has been removed
  EXPECT_EQ(openAndClose("showSet"), "SetView");
  turn("btnMail", false);
  EXPECT_EQ(openAndClose("showMail"), "");
  // Gives a request that was sent by mistake the time to arrive before they are counted.
  runFor(0.3);
  EXPECT_EQ(requestCount("mail_info"), mails);
}

TEST_F(HallOpeners, ShopShowsFirstChargeOfferFirst) {
  // A shopId of 0 means that nothing has been bought yet, and 101 is the one offer for the first
  // charge.
  const auto bought = [](int shopId, int halfMonth) {
    data().player.setPlayer({{"firstGift",
                              {{"currBuyShopId", shopId},
                               {"firstGiftShop", Value::list({{{"shopId", 101}}})},
                               {"halfMonthCarge", {{"state", halfMonth}}}}}});
  };
  mainController().curGameId = 100;  // its shop sells more than that of the lobby
  data().player.setPlayer({{"firstGift", {}}});
  EXPECT_EQ(openAndClose("showShop", {{"goodsType", 1}}), "ShopView")
      << "The server has no offer for the first charge.";
  // With an offer and no purchase, PayFirstView comes before the goods of type 1, but type 6 leads
  // straight to the shop.
  bought(0, 0);
  EXPECT_EQ(openAndClose("showShop", {{"goodsType", 1}}), "PayFirstView");
  EXPECT_EQ(openAndClose("showShop", {{"goodsType", 6}}), "ShopView");
  EXPECT_EQ(openAndClose("showShopView", {{"goodsType", 99}}), "")
      << "This shop doesn't have such goods.";
  bought(100, 0);
  EXPECT_EQ(openAndClose("showPayFirst"), "WeekCardView");
  // Takes the offer away by its switch rather than by a purchase, so the shop opens directly
  // again.
  data().switches.changeFuncsValue("btnOneCharge", 0);  // by the server
  EXPECT_EQ(openAndClose("showShop"), "ShopView");
  mainController().curGameId = 0;
}

TEST_F(HallOpeners, SomeDependOnPlaceAndTime) {
  EXPECT_EQ(openAndClose("showOnlineIcon"), "") << "This opens only in a room.";
  mainController().curZoneId = 4;
  EXPECT_EQ(openAndClose("showOnlineIcon"), "OnlineIconView");
  mainController().curZoneId = 0;

  // Both openers show an item, and the views must not pile up: after the second call ItemView is
  // there and ItemPop isn't.
  hall().open("showItemView", {{"itemId", 1}});
  hall().open("showItemView1", {{"itemId", 2}});
  EXPECT_FALSE(hall().getView("ItemPop"));
  EXPECT_TRUE(hall().getView("ItemView"));

  // Open and not collected yet, so that only the time decides in the rows below.
  data().welfare.setFixed({{"open", 1}, {"status", false}});
  const struct {
    // The end of a period still belongs to it: 14:00:00 opens the view and one second later
    // nothing does.
    const char *time, *view;
  } hours[] = {{"2023-11-15 11:59:59", ""},
               {"2023-11-15 14:00:00", "FixedView"},
               {"2023-11-15 14:00:01", ""},
               {"2023-11-15 19:00:00", "FixedView"}};
  for (const auto& [time, view] : hours) {
    at(time);
    EXPECT_EQ(openAndClose("showFixedViews"), view) << time;
  }
}

TEST_F(HallOpeners, OpenViewGetsNewArguments) {
  int closed = 0;
  // Connected to the first opening. The later calls reuse that view, so the listener must hear
  // nothing until removeSelf and then exactly one close.
  hall().open("showXieyi", {{"tab", 1}})->onClose.connect(nullptr, [&] { ++closed; });
  ViewBase* second = hall().open("showXieyi", {{"tab", 2}});
  // Without arguments the open view is returned as it is and stays on tab 2.
  EXPECT_EQ(hall().open("showXieyi"), second);
  EXPECT_TRUE(waitForNode("ListView_2"));
  EXPECT_FALSE(findVisible("ListView_1"));
  EXPECT_EQ(closed, 0);
  second->removeSelf();
  EXPECT_EQ(closed, 1) << "A listener must stay connected until the view closes.";
  EXPECT_FALSE(hall().getView("XieyiView"));
}

TEST_F(HallOpeners, AdvertsOpenTheirTarget) {
  const struct {
    const char* kind;
    Value argument;
    // An empty name means that no view may open: for an unknown kind, for game 999, or for an
    // offer that isn't there.
    const char* view;
  } jumps[] = {{"vip", {}, "VipView"},
               {"chargeActive", 1, "PaySaleView"},
               {"chargeActive", 3, ""},
               {"shop", "1", "PayFirstView"},
               {"hjzk", {}, "MonthCardView"},
               {"exchangeShop", {}, "ExchangeMallView"},
               {"redpacket", {}, ""},
               {"no such kind", {}, ""},
               {"game", 999, ""}};
  for (const auto& [kind, argument, view] : jumps) {
    // Counted anew in each pass, so that exactly one added node, or none, can be required.
    const size_t previousCount = director().getRunningScene()->getChildren().size();
    hall().showAdJump(kind, argument);
    const auto nodes = director().getRunningScene()->getChildren();
    ASSERT_EQ(nodes.size(), previousCount + (*view ? 1 : 0)) << kind;
    if (!*view) continue;
    EXPECT_EQ(nodes.back()->getName(), view);
    nodes.back()->removeFromParent();
    // The advert for the shop shows PayFirstView first, and closing that brings up ShopView, which
    // would spoil the count of the next pass.
    hall().removeView("ShopView");  // the requested view opens after the offer
  }
  hall().showAdJump("game", 102);
  EXPECT_TRUE(waitForTip("游戏暂未开启,敬请期待！"));
  turn("btnVipRight", false);
  hall().showAdJump("vip", {});
  EXPECT_TRUE(waitForTip("功能暂未开放"));
  // Shop 101 is now bought, so an advert for the first charge can only answer with a tip.
  data().player.setPlayer({{"firstGift", {{"currBuyShopId", 101}}}});
  ShopData::refreshActiveIcon();
  hall().showAdJump("chargeActive", 2);
  EXPECT_TRUE(waitForTip("你已购买过一元首充"));
}

TEST_F(HallOpeners, MissingTopicShowsEmptyWindow) {
  // A topic without data opens nothing at all, while one with a group gets at least the empty
  // ComingView.
  hall().showTopic(EventTopic::Main, Value::record());
  EXPECT_FALSE(findVisible("ComingView"));
  hall().showTopic(EventTopic::Main, {{"topicActiveGroup", 3}});
  EXPECT_TRUE(waitForNode("ComingView", "主题活动"));
}

TEST_F(HallOpeners, OffersOpenInOrderAfterLogin) {
  // popupNameAfter names the opener that follows the given one, and "" asks for the first. isFirst
  // marks a fresh login and is used up by the call, so it is set each time; without it the chain
  // starts at showFixedViews.
  const auto popupAfterLogin = [] {
    data().welfare.isFirst = true;
    return popupNameAfter("");
  };
  data().player.setPlayer({{"firstGift", {{"firstGiftShop", Value::list({{{"shopId", 101}}})}}}});
  data().welfare.resetData();
  EXPECT_EQ(popupAfterLogin(), "showPayFirst")
      << "It isn't known yet whether the player has signed in.";
  // Now it is known that the player hasn't signed in, and signing in goes before the first charge
  // and the red packet.
  data().welfare.setdaySign({{"isSign", false}});
  data().player.setPlayer({{"redPacket", {{"state", 0}}}, {"monthCardInfo", {{"endTime", 0}}}});
  EXPECT_EQ(popupAfterLogin(), "showSign") << "also with a red packet";
  EXPECT_EQ(popupNameAfter(""), "showFixedViews") << "The player has returned from a game.";
  // Takes signing in out of the chain, so that the steps below reach the offers behind it.
  turn("btnSign", false);
  const auto halfMonth = [](int state) {
    data().player.setPlayer(
        {{"firstGift",
          {{"currBuyShopId", state ? 102 : 0}, {"halfMonthCarge", {{"state", state}}}}}});
  };
  halfMonth(1);
  EXPECT_EQ(popupAfterLogin(), "showMonthCard") << "The first charge has no offer left.";
  // Nothing is bought any more, which would bring the first charge back. So it is the switch in
  // the next line alone that leaves the month card as the first offer.
  halfMonth(0);
  data().switches.changeFuncsValue("btnOneCharge", 0);  // by the server
  EXPECT_EQ(popupAfterLogin(), "showMonthCard");

  // The rest of the chain in its order: signing in, activities, the fixed gift, and "" at its end.
  EXPECT_EQ(popupNameAfter("showSign"), "showActivity");
  EXPECT_EQ(popupNameAfter("showActivity"), "showFixedViews");
  EXPECT_EQ(popupNameAfter("showFixedViews"), "");

  turn("btnSign", true);
  data().games.setGames({{"games", Value::list({{{"gameId", 100}}})}});  // one game: no lobby then
  EXPECT_EQ(popupAfterLogin(), "showSign");
  // Already signed in, so the chain goes on to the activities, and after that first call it starts
  // at the fixed gift again.
  data().welfare.setdaySign({{"isSign", true}});
  data().player.setPlayer({{"firstLogin", 2}});
  EXPECT_EQ(popupAfterLogin(), "showActivity") << "after the first guide";
  EXPECT_EQ(popupNameAfter(""), "showFixedViews");
}

TEST_F(HallOpeners, BackKeyOpensAndClosesSettings) {
  // The same key has to open the settings, close them and open them again, which shows that
  // closing leaves nothing behind that would block it.
  for (const bool open : {true, false, true}) {
    director().handleKey(Key::Back);
    runFor(0.1);
    EXPECT_EQ(findVisible("SetView") != nullptr, open);
  }
}

}  // namespace
