// The special zones of the fishing game: each page of each window opens, and all its controls are
// pressed twice. Each reply must count once, and prizes must always be shown.
#include "module/game/data/PlayerSettings.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/conch/ConchOffers.h"
#include "module/kelpora/script/zones/monkey/SeaCards.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "test/Approved.h"
#include "test/HallFixture.h"

namespace {

// Starts the game, but enters no zone yet. The player's belongings exist twice: serverInventory()
// is what the test server charges and reports, data().player is what the client shows and checks.
// A test fills one or both, depending on who has to know the counts.
class ZoneWindows : public HallFixture {
 protected:
  void SetUp() override {
    testServers->game.playerFacts.set("guests", 0);
    HallFixture::SetUp();
    play();
  }
  void play() {
    mainController().startGameByName("kelpora");
    ASSERT_TRUE(waitForNode("Button_play"));
  }
  // Waits until the room exists and moves its guide setting to the last step, so that no guide
  // gets in the way. It starts the game again if the player is back in the hall. A failed ASSERT
  // leaves just this function, and the calling test goes on.
  void enter(int zone) {
    if (mainController().isHall()) play();
    serverInventory()[Grow::SeaMonsterCaveChouCount] = 10;  // so many that its guide has ended
    setItemCounts({{Grow::SeaMonsterCaveChouCount, 10}});
    roomEntry().enter({100, zone});
    ASSERT_TRUE(waitUntil([] { return Room::current(); }, 20)) << visibleTree();
    const Zone& roomZone = Room::current()->zone;
    if (!roomZone.guideSettingName.empty())  // the player has been here before
      PlayerSetting<int>{roomZone.guideSettingName.c_str()}.set(data().player.getPlayerId(),
                                                                roomZone.guideStepRange[1]);
    runFor(0.5);
  }
  // Changes the client's counts alone. That is enough where a handler of the test makes up the
  // reply, or where nothing is sent.
  static void setItemCounts(std::initializer_list<std::pair<int, int64_t>> counts) {
    for (const auto& [growId, count] : counts) data().player.setGrow(growId, count);
  }
  void setItemCount(int growId, int64_t count) {  // changes the server's count, too
    serverInventory()[growId] = count;
    setItemCounts({{growId, count}});
  }
};

// The parameter is the popup key of a zone's window. The coarse frames are set before the base
// class starts the game, so they apply to the start, too.
class EveryZoneWindow : public ZoneWindows, public testing::WithParamInterface<std::string> {
 protected:
  void SetUp() override {
    frameSeconds = 0.1;
    ZoneWindows::SetUp();
  }
  static int zone() {
    for (const Zone& zone : tables().zones.records())
      if (zone.popupKey == GetParam()) return zone.id;
    throw std::runtime_error("no zone has this window");
  }
};

TEST_P(EveryZoneWindow, FullPacksFitIntoItsPages) {
  testServers->game.setMood("rich");
  enter(zone());
  // The number of pages is known only once a window is open, so the loop begins with one page and
  // corrects the limit after each opening.
  for (size_t page = 0, pages = 1; page < pages; ++page) {
    closeWindows();
    auto* window = dynamic_cast<ZoneWindow*>(showPopup(GetParam(), {{"tab", page}}));
    ASSERT_TRUE(window);
    runFor(0.5);
    pages = window->pageCount();
    EXPECT_EQ(takeErrors(), "") << "page " << page;
  }
}

// The server sends no totals here. Whatever the player buys and wins, the client must count the
// same as the server.
TEST_P(EveryZoneWindow, HandlesEveryButton) {
  testServers->game.setMood("totals-never");
  enter(zone());
  // Both sides get the same large counts, so the comparison after each press starts from equal
  // totals and the buttons find enough to spend.
  for (int growId = 1001010; growId < 1001040; ++growId) setItemCount(growId, 20'000'000);
  for (int growId = Grow::DemonLin_ID; growId <= Grow::Omnipotent_card; ++growId)
    setItemCount(growId, 20'000'000);
  for (const int bead : kBeadIds) setItemCount(bead, 20'000'000);
  Approved approved(testServers->game);
  size_t pages = 1;
  for (size_t page = 0; page < pages; ++page) {
    // The first function restores the page for a press, the second finds the controls, or null
    // once the window has closed. The first must cope with whatever the last press did: a room
    // that was left, or prizes that arrive late. Nothing else opens the window, so the lookup
    // after this relies on the walker having called it.
    ButtonWalker things(
        [&] {
          closeWindows();
          if (!Room::current()) enter(zone());
          runFor(0.2);
          closeWindows();  // the window with the prizes of the last press
          showPopup(GetParam(), {{"tab", page}});
          runFor(0.5);
        },
        [] { return findPopup(GetParam()) ? findVisible("Panel_page") : nullptr; });
    auto* window = dynamic_cast<ZoneWindow*>(findPopup(GetParam()));
    ASSERT_TRUE(window);
    pages = window->pageCount();
    approved.recordScreen(*window);
    while (things.next()) {
      approved.preparePress();
      if (!things.press()) continue;
      runFor(0.3);
      // The second press comes 0.3 s after the first and is left out if the first one closed the
      // window.
      if (findPopup(GetParam())) things.press();
      runFor(0.3);
      EXPECT_EQ(takeErrors(), "") << "page " << page << ", " << things.name();
      // As the server sends no totals in this mood, a reply that the client counts twice or not at
      // all shows up here as a difference.
      for (const auto& [growId, count] : serverInventory()) {
        if (growId < Grow::GOLD) continue;  // goods that are sold only once
        EXPECT_EQ(data().player.count(growId), count)
            << growId << ", page " << page << ", " << things.name();
      }
      approved.recordPress(things.name());
    }
  }
  approved.compareWithFile("EveryZoneWindow", GetParam());
}

INSTANTIATE_TEST_SUITE_P(Room, EveryZoneWindow, testing::ValuesIn(zoneWindowKeys()),
                         [](const auto& key) { return key.param; });

// Each draw costs 100 of the 350 points and wins 500 gold. Three draws, one with an unknown sector
// and one whose window closes early, leave 50 points and 1500 more gold. The fourth is refused by
// the client, so the number of requests stays 3 although But_chou was pressed more often.
TEST_F(ZoneWindows, PrizesCountOnceAndAreAlwaysShown) {
  enter(3);
  setItemCounts({{Grow::Dragon_Integral, 350}});
  const int64_t gold = Room::current()->ownSeat()->purse().amount();
  const auto dragonPoints = [] { return data().player.count(Grow::Dragon_Integral); };
  setServerReply("dragon_score_info", "DRAGON_SCORE_INFO_ACKC",
                 {{"lotteryInfo", Value::list({{{"lotteryType", 1},
                                                {"needCostScore", 100},
                                                {"lotteryIds", Value::list({7})},
                                                {"awardStrs", Value::list({"100001,500"})}}})}});
  // The handler refers to both variables, so assigning them later changes the next reply without a
  // new handler.
  int sector = 7, prize = 500;
  testServers->game.handlers["dragon_score_lottery"] = [&](const Value&, const Value&) -> Value {
    return {{"DRAGON_SCORE_LOTTERY_ACKC",
             {{"result", true},
              {"lotteryType", 1},
              {"lotteryId", sector},
              {"addGrowId", Value::list({Grow::Dragon_Integral, Grow::GOLD})},
              {"addGrowValue", Value::list({-100, prize})}}}};
  };
  const auto draw = [&] {
    showPopup("ColorExchange", {{"tab", 2}});
    runFor(0.5);
    press("But_chou");
    press("But_chou");
  };
  // True if the prize window appears within 12 s and one press gets rid of it. A second window for
  // the same prize would make it false.
  const auto isPrizeShown = [&] {
    const bool isShown = waitUntil([] { return findVisible("But_ok"); }, 12);
    runFor(1.2);
    press("But_ok");
    runFor(0.5);
    return isShown && !findVisible("But_ok");
  };

  draw();
  runFor(0.5);
  EXPECT_FALSE(findVisible("But_ok")) << "The wheel must still turn.";
  // The price is taken off at once, 350 - 100 = 250, but the wallet must keep the old gold until
  // the wheel stops, or it would give the prize away.
  EXPECT_TRUE(waitForNode("OwnWallet/Text_gold", std::to_string(gold)));
  EXPECT_EQ(dragonPoints(), 250);
  EXPECT_TRUE(isPrizeShown());
  EXPECT_TRUE(waitForNode("OwnWallet/Text_gold", std::to_string(gold + 500)));
  sector = 99;  // the wheel has no such sector
  press("But_chou");
  EXPECT_TRUE(isPrizeShown());
  testServers->game.setLag(1, 1);
  draw();
  findPopup("ColorExchange")->removeSelf();  // before the reply
  EXPECT_TRUE(isPrizeShown());
  EXPECT_EQ(dragonPoints(), 50);
  EXPECT_EQ(Room::current()->ownSeat()->purse().amount(), gold + 1500);
  EXPECT_EQ(data().player.count(Grow::GOLD), gold + 1500);

  testServers->game.setLag(0, 0);
  draw();
  EXPECT_TRUE(waitForTip("神龙积分不够，花色兑换可获得神龙积分"));
  EXPECT_EQ(requestCount("dragon_score_lottery"), 3);

  // The points suffice again, so the request is sent. A reply that wins nothing must give an error
  // tip instead of an empty prize window.
  prize = 0;
  setItemCounts({{Grow::Dragon_Integral, 100}});
  press("But_chou");
  EXPECT_TRUE(waitForTip("服务器发送的数据异常"));
  EXPECT_FALSE(findVisible("But_ok"));
}

TEST_F(ZoneWindows, TapSkipsTheAnimation) {
  enter(3);
  setItemCount(Grow::Dragon_Integral, 5000);
  showPopup("ColorExchange", {{"tab", 2}});
  runFor(0.5);
  press("But_chou");
  runFor(0.2);
  tap(*findVisible("Panel_wait"));  // too early: this tap was still meant for the button
  runFor(0.5);
  EXPECT_FALSE(findVisible("But_ok"));
  tap(*findVisible("Panel_wait"));
  runFor(0.5);
  EXPECT_TRUE(findVisible("But_ok"));
}

// The guide appears only if the player has enough scales or wild cards to follow it, and only once
// in a visit.
TEST_F(ZoneWindows, CaveHasGuideOnlyForPlayersWhoCanDraw) {
  // With no draws made, the scales alone decide: 9999 are too few, 10000 are enough. enter() has
  // set 10 draws, which keeps the guide away until this is called.
  const auto draws = [this](int64_t scales) {
    setItemCount(Grow::SeaMonsterCaveChouCount, 0);
    setItemCount(Grow::DemonLin_ID, scales);
    runFor(2);
    return findVisible("Guide") != nullptr;
  };
  enter(8);
  Value received;
  // The handler receives the server's usual replies and returns them unchanged, so it merely
  // records the request.
  testServers->game.handlers["fish_card_store_info"] = [&](const Value& request, Value replies) {
    received = request;
    return replies;
  };
  EXPECT_FALSE(draws(9999));
  showPopup("popupSeaMonsterCave", {{"tab", 1}});
  runFor(1);
  EXPECT_TRUE(received.has("refresh")) << "Some servers need this field.";
  closeWindows();
  EXPECT_TRUE(draws(10000));
  const auto end = [] { director().getRunningScene()->child("Guide").removeFromParent(); };
  end();
  EXPECT_FALSE(draws(10000));
  // The guide continues in its window, whenever this opens.
  for (const bool round : {false, true}) {
    showPopup("popupSeaMonsterCave");
    ASSERT_TRUE(waitForNode("Guide")) << round;
    end();
    closeWindows();
  }
  // After one draw two more are needed at 1000 scales each, so 2000 lead on and 1999 do not. After
  // three draws and without scales, it takes three wild cards. Both sides are set because the
  // server's totals replace the client's when the window opens.
  const auto leads = [this](int64_t draws, int64_t scales, int64_t wildCards) {
    setItemCount(Grow::SeaMonsterCaveChouCount, draws);
    setItemCount(Grow::DemonLin_ID, scales);
    setItemCount(Grow::Omnipotent_card, wildCards);
    showPopup("popupSeaMonsterCave");
    runFor(1);  // until the server's totals have arrived
    const bool isLed = findVisible("Guide");
    closeWindows();
    return isLed;
  };
  EXPECT_TRUE(leads(1, 2000, 0)) << "The scales are enough for two more draws.";
  EXPECT_FALSE(leads(1, 1999, 0));
  EXPECT_TRUE(leads(3, 0, 3));
  EXPECT_FALSE(leads(3, 0, 2));
}

TEST_F(ZoneWindows, SelectionIsKeptWhileWindowIsOpen) {
  enter(4);
  // The doubled price must survive a change of tabs but not the closing of the window: the second
  // round expects 1000 again before it selects anything.
  for (const bool isFirst : {true, false}) {
    showPopup("popupDragonPalace");
    EXPECT_TRUE(waitForNode("Text_small", "消耗1000猴令"));
    press("Panel_beiShu#2");
    EXPECT_TRUE(waitForNode("Text_small", "消耗2000猴令"));
    press("Panel_tab#2");
    press("Panel_tab");
    EXPECT_TRUE(waitForNode("Text_small", "消耗2000猴令")) << isFirst;
    closeWindows();
  }
}

TEST_F(ZoneWindows, CountsAreRequestedAgainAfterMidnight) {
  // Puts the clock 60 s before midnight. secondsToNextDay() is asked again below, with the new
  // clock, so the run takes about a minute and ends 2 s after the change of day.
  stopClocks(kNowMillis + (secondsToNextDay() - 60) * 1000);
  enter(Zone::Gods);
  const int requestsBefore = requestCount("fish_god_invite");
  runFor(double(secondsToNextDay() + 2));
  EXPECT_GT(requestCount("fish_god_invite"), requestsBefore);
}

TEST_F(ZoneWindows, PacksAreSoldAsOftenAsServerAllows) {
  enter(2);
  // The windows judge the same reply differently. The first obeys canBuy and ignores that 3 of 3
  // are bought. The second ignores canBuy and counts: 5 - 2 leaves 3, while 5 - 7 must show 0 and
  // not -2. In the third, a limit of -1 means no limit, even after 9 purchases. The price 1999 is
  // shown as 19.99.
  const struct {
    const char *popup, *field;
    bool canBuy;
    int limit, bought;
    const char *button, *limitText;
    bool isButtonEnabled;
  } cases[] = {{"popupYaoChiShenDiGift", "godShopInfos", true, 3, 3, "19.99元购买", "", true},
               {"popupYaoChiShenDiGift", "godShopInfos", false, 0, 0, "已存在加成", "", false},
               {"popupPirateTreasuryGift", "dragonBallGiftbagShop", false, 5, 2, "19.99元购买",
                "剩余3次", true},
               {"popupPirateTreasuryGift", "dragonBallGiftbagShop", true, 5, 7, "19.99元购买",
                "剩余0次", false},
               {"popupNvWaSecretSeaGift", "nuwaShopInfos", false, -1, 9, "19.99元购买", "", true}};
  for (const auto& [popup, field, canBuy, limit, bought, button, limitText, isButtonEnabled] :
       cases) {
    // The name of the list in the reply depends on the row, as each window reads its own field.
    testServers->game.handlers["fish_score_rank_shop_info"] = [=](const Value&,
                                                                  const Value&) -> Value {
      return {{"FISH_SCORE_RANK_SHOP_INFO_ACKC",
               {{field, Value::list({{{"shopId", 5602},
                                      {"currentPrice", 1999},
                                      {"growId", Value::list({Grow::GOLD})},
                                      {"growValue", Value::list({5})},
                                      {"canBuy", canBuy},
                                      {"limitCount", limit},
                                      {"alreadyBuyCount", bought}}})}}}};
    };
    showPopup(popup);
    EXPECT_TRUE(waitForNode("Button_buy", button)) << popup;
    EXPECT_TRUE(waitForNode("Text_limit", limitText)) << popup;
    EXPECT_EQ(dynamic_cast<Control&>(*findVisible("Button_buy")).isEnabled(), isButtonEnabled)
        << popup;
    closeWindows();
  }
}

// Two presses must make one exchange: 2,000,000 of the 4,000,000 coins for 100,000 gold. The
// room's state is cleared while the egg shakes, and still the prizes have to appear and the panel
// has to open the window again.
TEST_F(ZoneWindows, PalaceOpensAgainHoweverTheEggsEnd) {
  enter(4);
  const int64_t gold = Room::current()->ownSeat()->purse().amount();
  serverInventory()[Grow::MONKEY_COIN_ID] = 4'000'000;
  setItemCounts({{Grow::MONKEY_COIN_ID, 4'000'000}});
  const auto opens = [&] {
    press("SpecialPlayUILayer/Image_touch");
    runFor(0.3);
    return findPopup("popupDragonPalace") != nullptr;
  };
  for (int i = 0; i < 2; ++i) {
    press("SpecialPlayUILayer/Button_open");
    runFor(0.3);
  }
  EXPECT_EQ(requestCount("monkey_coin_compound"), 1);
  EXPECT_FALSE(opens()) << "The egg must still shake.";
  Room::current()->clearAndAwaitState();  // as a new state of the room does
  runFor(1.2);
  press("But_ok");  // the window with the prizes still opens
  runFor(0.5);
  EXPECT_TRUE(opens());
  EXPECT_EQ(data().player.count(Grow::MONKEY_COIN_ID), 2'000'000);
  EXPECT_EQ(data().player.count(Grow::GOLD), gold + 100'000);
}

TEST_F(ZoneWindows, PiratesTradeOnlyWhatPlayerCanPay) {
  enter(2);
  // Without keys, two sealed boxes can't be opened. With one key a sealed box can, and Panel_cost
  // shows the price. A captain's box comes first and costs no key, so the panel is hidden in the
  // last row. Two rows can open, and each is pressed twice, hence two requests in the end.
  const struct {
    int captains, sealed, keys;
    bool opensSealed, canOpen;
  } cases[] = {{0, 2, 0, false, false}, {0, 1, 1, true, true}, {1, 1, 1, false, true}};
  for (const auto& [captains, sealed, keys, opensSealed, canOpen] : cases) {
    closeWindows();
    for (const auto& [growId, count] : {std::pair{Grow::KVOR_BOSS_STL_BOX_ID, captains},
                                        {Grow::Seal_Box, sealed},
                                        {Grow::Old_Key, keys}}) {
      serverInventory()[growId] = count;
      setItemCounts({{growId, count}});
    }
    showPopup("SpecialPlay", {{"tab", 1}});
    EXPECT_TRUE(waitForNode("Button_open"));
    EXPECT_EQ(findVisible("Panel_cost") != nullptr, opensSealed) << captains << sealed << keys;
    press("Button_open");
    press("Button_open");
    runFor(1.2);
    EXPECT_EQ(findVisible("But_ok") != nullptr, canOpen) << captains << sealed << keys;
    if (canOpen) press("But_ok");
  }
  EXPECT_EQ(requestCount("gift_bag_use"), 2);

  closeWindows();
  // The sale is refused, so the client's counts have to stay as they are set here: the 5 keys are
  // checked after both attempts.
  setItemCounts({{Grow::Old_Key, 5}, {Grow::GHOST_SHIP_TYPE, 1}, {Grow::DRAGON_BALL_GREEN_ID, 12}});
  showPopup("SpecialPlay", {{"tab", 1}});
  setServerReply("archaeology_sell", "ARCHAEOLOGY_SELL_ACKC", {{"resultId", 2}});
  for (int attempt = 1; attempt <= 2; ++attempt) {  // after a refusal, the player can try again
    press("But_chuShou");
    runFor(0.5);
    EXPECT_TRUE(waitForTip("出售数据不存在"));
    EXPECT_EQ(requestCount("archaeology_sell"), attempt);
  }
  EXPECT_EQ(data().player.count(Grow::Old_Key), 5);

  closeWindows();
  // Before Panel_ship is pressed, the button gives just a tip. Afterwards 12 of the 10 required
  // are there, so the window closes and one request goes out.
  showPopup("SpecialPlay");
  press("But_open");
  EXPECT_TRUE(waitForTip("赶快去渔场捕获幽灵船长获得绿龙珠吧!"));
  press("Panel_ship");
  EXPECT_TRUE(waitForNode("Text_jindu", "12/10"));
  press("But_open");
  EXPECT_FALSE(findPopup("SpecialPlay"));
  runFor(0.5);
  EXPECT_EQ(requestCount("fish_call_ghost_ship"), 1);
}

TEST_F(ZoneWindows, WildCardsReplaceFishCards) {
  enter(8);
  closeWindows();
  const int east = Grow::East_card;
  // Only the server's inventory is filled. The client learns these counts when the window opens,
  // which is why the texts are waited for.
  serverInventory()[Grow::Omnipotent_card] = 10;
  for (const int card : {0, 1, 2, 3, 4, 12, 13, 14}) serverInventory()[east + card] = 1;
  Value claim;
  testServers->game.handlers["fish_card_get_award"] = [&](const Value& request,
                                                          const Value&) -> Value {
    claim = request;
    // Refusing each claim leaves the cards unspent, so that one set can't change what the next one
    // finds.
    return {{"FISH_CARD_GET_AWARD_ACKC", {{"result", false}, {"msg", "稍后再试"}}}};
  };
  showPopup("popupSeaMonsterCave");
  const struct {
    const char* text;
    bool canClaim, isBought;
  } sets[] = {{"领取", true, false},
              {"兑换领取", true, true},
              {"兑换领取", true, true},
              {"领取", false, false}};  // the winning card has to be caught
  for (int set = 1; set <= 4; ++set) {
    const auto& [text, canClaim, isBought] = sets[set - 1];
    const std::string button = "Button_getAward#" + std::to_string(set);
    EXPECT_TRUE(waitForNode(button, text)) << set;
    claim = {};
    press(button);
    runFor(0.3);
    EXPECT_EQ(!claim.isNull(), canClaim) << set;
    if (!canClaim) continue;
    EXPECT_EQ(claim["groupId"], set);
    EXPECT_EQ(claim["useExchange"].toBool(), isBought) << set;
  }

  press("Button_right");
  press("Button_change");
  EXPECT_TRUE(waitForTip("请先从左边的牌库中选择要兑换的牌"));
  press("Panel_card#16");
  EXPECT_TRUE(waitForNode("Text_costWord", "不可兑换，捕获boss有几率获得"));
  // Panel 6 stands for east + 5. A card costs 3 wild cards, so 10 of them allow at most 3
  // exchanges, for 9. Back at the minimum, one exchange leaves 7. The next press asks for
  // confirmation first, so the number of requests stays 1.
  press("Panel_card#6");
  EXPECT_TRUE(waitForNode("Panel_number/Text_count", "1/3"));
  press("Button_max");
  EXPECT_TRUE(waitForNode("Text_costWord", "需要消耗9个万能牌"));
  press("Button_min");
  press("Button_change");
  EXPECT_TRUE(waitForNode("But_ok")) << "The first exchange must need no confirmation.";
  runFor(1.2);
  press("But_ok");
  runFor(0.5);
  EXPECT_EQ(data().player.count(east + 5), 1);
  EXPECT_EQ(data().player.count(Grow::Omnipotent_card), 7);
  press("Button_change");
  EXPECT_TRUE(waitForNode("Button_sure"));
  EXPECT_EQ(requestCount("fish_card_exchange"), 1);
}

// Starts with 5000 scales. The coins cost 2000, the new list another 2000, and the remaining 1000
// are too few for a third payment. The lag keeps the reply away until the second tap has come, so
// a double charge would show in these totals.
TEST_F(ZoneWindows, CardStoreSellsOnceForTwoTaps) {
  enter(8);
  closeWindows();
  serverInventory()[Grow::DemonLin_ID] = 5000;
  showPopup("popupSeaMonsterCave", {{"tab", 1}});
  const int64_t gold = Room::current()->ownSeat()->purse().amount();
  const auto scales = [] { return data().player.count(Grow::DemonLin_ID); };
  EXPECT_TRUE(waitForNode("Button_get#3", "2000"));
  testServers->game.setLag(0.5, 0.5);
  press("Button_get#3");  // coins, after the special offers
  press("Button_get#3");
  EXPECT_TRUE(waitForNode("But_ok"));
  runFor(1.2);
  press("But_ok");
  EXPECT_TRUE(waitForNode("Image_buy"));
  EXPECT_EQ(scales(), 3000);
  EXPECT_EQ(Room::current()->ownSeat()->purse().amount(), gold + 50'000);
  press("Button_reflash");
  press("Button_reflash");
  runFor(1.5);
  EXPECT_FALSE(findVisible("Image_buy")) << "The new list must have no sold items.";
  EXPECT_EQ(scales(), 1000);
  press("Button_reflash");
  EXPECT_TRUE(waitForTip("道具不足"));

  // An offer that the server calls expired must lead to a tip and to exactly one new request for
  // the list, so the requests so far are counted first.
  setServerReply("fish_card_store_buy", "FISH_CARD_STORE_BUY_ACKC", {{"resultId", 4}});
  serverInventory()[Grow::DemonLin_ID] = 9000;
  setItemCounts({{Grow::DemonLin_ID, 9000}});
  const int lists = requestCount("fish_card_store_info");
  press("Button_get#3");
  EXPECT_TRUE(waitForTip("已过期"));
  EXPECT_TRUE(waitUntil([&] { return requestCount("fish_card_store_info") == lists + 1; }, 3));
}

TEST_F(ZoneWindows, ScrollStopsAtWhatWasDrawn) {
  enter(11);
  setItemCounts({{Grow::Nine_Thunder_Edict, 200}});
  Value cells;
  testServers->game.handlers["dispatch_award"] = [&](const Value&, const Value&) -> Value {
    return {{"DISPATCH_AWARD_ACKC",
             {{"resultId", 0},
              {"addGrowId", Value::list({Grow::Nine_Thunder_Edict, Grow::GOLD})},
              {"addGrowValue", Value::list({-50, 500})},
              {"showId", cells}}}};
  };
  const int64_t gold = Room::current()->ownSeat()->purse().amount();
  showPopup("popupYaoChiShenDi", {{"tab", 1}});
  runFor(0.5);
  // The first row marks cell 7 twice, shown as x2, and its prize has to wait for the scroll. With
  // an unknown cell or none, the prize must appear within a second, and the x2 of the first row
  // must be gone. All three rows pay: 200 - 3 * 50 = 50 edicts, and 3 * 500 gold.
  for (const auto& [drawn, runs] : {std::pair{Value::list({3, 7, 1, 7}), true},
                                    {Value::list({3, 11}), false},  // no such cell
                                    {Value::list(), false}}) {
    cells = drawn;
    press("But_chou2");
    press("But_chou2");
    runFor(1);
    EXPECT_NE(findVisible("But_ok") != nullptr, runs);
    EXPECT_TRUE(waitUntil([] { return findVisible("But_ok"); }, 9));
    runFor(1.2);
    press("But_ok");
    EXPECT_EQ(waitForNode("cell7/Text_times", "x2"), runs);
  }
  EXPECT_EQ(data().player.count(Grow::Nine_Thunder_Edict), 50);
  EXPECT_EQ(Room::current()->ownSeat()->purse().amount(), gold + 1500);
}

TEST_F(ZoneWindows, HolyBeadsAreMadeOfTheMostCommonOnes) {
  enter(12);
  closeWindows();
  // The automatic choice takes five beads one by one from the largest pile. From 3, 5, 5 it takes
  // two of each 5, which makes all three piles 3, and then one of the first. Of 15 plain beads 10
  // remain, and the holy ones grow from 9 to 10. The 15 are too few for the second multiplier, so
  // that press changes nothing.
  const int64_t counts[] = {3, 5, 5, 0, 2, 9};  // the last one is holy itself
  for (size_t i = 0; i < kBeadIds.size(); ++i) setItemCount(kBeadIds[i], counts[i]);
  std::string consumed;
  // Kept so that the new handler can pass the request on. The usual handler still does the
  // exchange and the test just notes what was consumed.
  const auto previousHandler = testServers->game.handlers["nuwa_spirit_compound"];
  testServers->game.handlers["nuwa_spirit_compound"] = [&](const Value& request, Value replies) {
    consumed = request["consume"].toText();
    return previousHandler(request, std::move(replies));
  };
  showPopup("popupNvWaSecretSea", {{"tab", 3}});
  runFor(0.1);
  press("Panel_beiShu#2");
  EXPECT_TRUE(waitForTip("您的五灵珠数量不足！"));
  press("Button_auto");
  runFor(0.1);
  press("Button_heCheng");
  press("Button_heCheng");
  runFor(0.5);
  EXPECT_EQ(consumed, "1001980,2;1001981,2;1001979,1;");
  EXPECT_EQ(requestCount("nuwa_spirit_compound"), 1);
  EXPECT_EQ(ownedSpiritBeadTotal(), 10);
  EXPECT_EQ(data().player.count(Grow::Sheng_LingZhu), 10);
}

TEST_F(ZoneWindows, WishIsShownAfterWindowCloses) {
  enter(12);
  closeWindows();
  setItemCount(Grow::Shui_LingZhu, 5);
  const int64_t gold = Room::current()->ownSeat()->purse().amount();
  testServers->game.handlers["nuwa_wish_award"] = [](const Value&, const Value&) -> Value {
    // The unknown lamp comes first, so it must be skipped without stopping lamp 2 or the banner.
    const Value lamps = Value::list({{{"lightId", 99}}, {{"lightId", 2}}});  // there is no lamp 99
    return {{"NUWA_WISH_AWARD_ACKC",
             {{"resultId", 0},
              {"wishAwards", lamps},
              {"wishGrowId", Value::list({Grow::GOLD})},
              {"wishGrowValue", Value::list({500})}}}};
  };
  const auto banner = [] { return findPopup("popupNvWaSecretSeaGet"); };
  // The second round closes the window while the lamps are being lit, and the banner must come all
  // the same. closeAllPopup() has to spare it, whereas closeWindows() removes it for the next
  // round. Each wish pays its 500 once.
  for (const bool closes : {false, true}) {
    showPopup("popupNvWaSecretSea", {{"tab", 1}});
    runFor(0.2);
    press("But_xuYuan1");
    runFor(0.5);
    EXPECT_FALSE(banner()) << "The lamps must be lit first.";
    if (closes) findPopup("popupNvWaSecretSea")->removeSelf();
    EXPECT_TRUE(waitUntil(banner, 3));
    closeAllPopup();
    EXPECT_TRUE(banner()) << "The banner must stay: the player may not have read it yet.";
    closeWindows();
  }
  EXPECT_EQ(Room::current()->ownSeat()->purse().amount(), gold + 2 * 500);
}

TEST_F(ZoneWindows, ScoreIsShownAfterPageCloses) {
  enter(4);
  closeWindows();
  setItemCount(Grow::Monkey_Ling, 10000);
  for (const double later : {0., 1.}) {  // before the reply, and while the cards turn
    showPopup("popupDragonPalace");
    press("But_small");
    press("But_go");
    runFor(later);
    findPopup("popupDragonPalace")->removeSelf();
    EXPECT_TRUE(waitForNode("CurrentAwardView", "*大圣积分*")) << visibleTree();
    closeWindows();
  }
}

// The hands differ from deal to deal, so each result is dealt 50 times and checked by
// cardsFitGame(). In a big game the digit 1 may appear only if the sailor is 1.
TEST(SeaCards, DealtCardsMatchTheResult) {
  for (int sailor = 1; sailor <= 5; ++sailor)
    for (int beaten = 3; beaten <= 5; ++beaten)
      for (int i = 0; i < 50; ++i) {
        const SeaGame big{sailor, beaten, true};
        const std::string cards = dealHands(big);
        ASSERT_TRUE(cardsFitGame(big, cards)) << cards;
        ASSERT_TRUE(sailor == 1 || cards.find('1') == cards.npos) << cards;
        ASSERT_TRUE(cardsFitGame({sailor, beaten, false}, dealHands({sailor, beaten, false})));
      }
  // Two beaten cards or a sixth sailor lie outside the ranges above and give an empty string
  // instead of wrong hands.
  EXPECT_EQ(dealHands({3, 2, false}), "");
  EXPECT_EQ(dealHands({6, 3, false}), "");
  // None of these fits: they are empty, 5 or 9 digits long, contain a 9, have fours for threes, or
  // hold just two threes in the second half.
  for (const char* saved : {"", "33312", "3331231223", "333123331", "3331933312", "4441244412"})
    EXPECT_FALSE(cardsFitGame({3, 3, false}, saved)) << saved;
}

TEST_F(ZoneWindows, PanelsShowTotalsAndGlowIfSomethingIsClaimable) {
  // Rows of one zone build on each other, as counts stay until the zone changes. The 10/30 in the
  // third row comes from the 10 green balls of the second. Rows must therefore stay grouped by
  // zone and in this order.
  const struct {
    int zone;
    std::vector<std::pair<int, int64_t>> owned;
    const char *node, *text;
    bool glows;
  } cases[] = {
      {2, {{Grow::DRAGON_BALL_GREEN_ID, 9}}, "Text_word", "9/10", false},
      {2, {{Grow::DRAGON_BALL_GREEN_ID, 10}}, "Text_word", "10/10", true},
      {2, {{Grow::GHOST_SHIP_TYPE, 1}}, "Text_word", "10/30", false},
      {2, {{Grow::Pirate_Integral, 1000}}, "Text_word", "10/30", true},
      {6, {{Grow::KVOR_CONCH_ID, 7}, {Grow::CONCH_TIMES_ID, 1}}, "Button_open", "兑换:3次", false},
      {8, {{Grow::DemonLin_ID, 9999}}, "Text_count", "9999", false},
      {8, {{Grow::DemonLin_ID, 10000}}, "Text_count", "10000", true},
      {11, {{Grow::YuZhi_Score, 3}}, "Text_count", "3", true},  // a gift of a god
      {12, {{Grow::Sheng_LingZhu, 4}, {Grow::Tu_LingZhu, 4}}, "Text_count", "4", true},  // a task
  };
  int zone = 0;
  for (const auto& [where, owned, node, text, glows] : cases) {
    if (zone != where) {
      if (zone) roomEntry().leave();
      ASSERT_TRUE(waitUntil([] { return !Room::current(); }));
      enter(zone = where);
      closeWindows();
    }
    for (const auto& [growId, count] : owned) setItemCounts({{growId, count}});
    runFor(0.1);
    EXPECT_TRUE(waitForNode(std::string("SpecialPlayUILayer/") + node, text))
        << where << visibleTree();
    EXPECT_EQ(findVisible("SpecialPlayUILayer/Image_glow") != nullptr, glows) << where << text;
  }
}

TEST_F(ZoneWindows, VipRoomWarnsAndEnds) {
  enter(7);
  // The time left is the allowance minus the time used, in milliseconds. Setting the used time to
  // allowance - 3'725'000 leaves 3725 s, which is 1 h 2 min 5 s. The last digit is left open
  // because the clock runs on. Later 30 s are left, and the room must end by itself with one
  // request.
  const int64_t allowance =
      data().offers.getCouponZoneLeftTime() + data().player.count(Grow::COUPON_ZONE_TIME_ID);
  setItemCounts({{Grow::COUPON_ZONE_TIME_ID, allowance - 3'725'000}});
  EXPECT_TRUE(waitForNode("Text_word", "01:02:0*"));
  EXPECT_FALSE(findVisible("Text_idle"));
  setItemCounts({{Grow::COUPON_ZONE_TIME_ID, allowance - 30'000}});
  EXPECT_TRUE(waitForNode("Text_idle", "*将在29秒后自动退出"));
  EXPECT_TRUE(Room::current());
  EXPECT_TRUE(waitUntil([] { return !Room::current(); }, 35));
  EXPECT_EQ(requestCount("exit_game"), 1);
}

TEST_F(ZoneWindows, ConchExchangesAreLimitedByDay) {
  enter(6);
  closeWindows();
  Value record{{"maxUseStone", 5},
               {"exchangeId", Value::list({1, 2, 3})},
               {"propId", Value::list({1001010, 1001011, 1001012})},
               {"propValue", Value::list({1, 15000, 1})},
               {"torpedoConch", Value::list({10, 10, 0})},
               {"exchangeCount", Value::list({0, 5, -9})}};
  data().fishRooms.setDragonTreasureInfo(record);
  setItemCounts(
      {{Grow::VIP, 1}, {Grow::CONCH_TIMES_ID, 0}, {Grow::CONCH_TIMES_ADD_ID, 0}});  // 2 a day
  // The maximum is the smallest of three limits: 2 a day plus at most 5 tokens, the offer's
  // exchangeCount, and the conches divided by the cost. With 9 tokens offer 2 gets 5 of the
  // possible 7, while offer 3, with -9, is not held back by stock and gets 7. Five conches can't
  // pay 10, yet the count shown doesn't go below 1. The extra press of Button_jia must not exceed
  // the maximum.
  const struct {
    int conches, tokens, offer;
    const char *maxExchanges, *cost;
  } cases[] = {{100, 0, 2, "2", "20"}, {100, 1, 2, "3", "30"}, {100, 9, 2, "5", "50"},
               {5, 9, 2, "1", "10"},   {5, 9, 3, "7", "0"},    {100, 0, 1, "2", "20"}};
  for (const auto& [conches, tokens, offer, maxExchanges, cost] : cases) {
    setItemCounts({{Grow::KVOR_CONCH_ID, conches}, {Grow::CONCH_TIMES_STONE_ID, tokens}});
    showPopup("popuprewardexc", offer);
    press("Button_max");
    press("Button_jia");
    EXPECT_TRUE(waitForNode("Text_dhsl", maxExchanges)) << conches << " " << tokens;
    EXPECT_TRUE(waitForNode("Text_dhxh", cost));
    closeWindows();
  }

  int result = 0;
  testServers->game.handlers["conch_exchange_torpedo"] = [&](const Value&, const Value&) -> Value {
    // growValues are new totals here, not differences: afterwards the player has 90 conches and
    // 777 gold, whatever there was before.
    return {{"CONCH_EXCHANGE_TORPEDO_ACKC",
             {{"result", result},
              {"propId", 1001011},
              {"propValue", 15000},
              {"growIds", Value::list({Grow::KVOR_CONCH_ID, Grow::GOLD})},
              {"growValues", Value::list({90, 777})},
              {"exchangeId", 2},
              {"exchangeCount", 0}}}};
  };
  testServers->game.setLag(1, 1);
  showPopup("popuprewardexc", 2);
  press("Button_duihuan");
  press("Button_duihuan");
  findPopup("popuprewardexc")->removeSelf();
  EXPECT_TRUE(waitForNode("But_ok")) << "The prize must be shown although the window has closed.";
  EXPECT_EQ(requestCount("conch_exchange_torpedo"), 1);
  EXPECT_EQ(data().player.count(Grow::KVOR_CONCH_ID), 90);
  EXPECT_EQ(Room::current()->ownSeat()->purse().amount(), 777);
  EXPECT_EQ(conchOffers().size(), 1u) << "The second offer is sold out.";
  runFor(1.2);
  press("But_ok");
  runFor(0.4);  // an earlier tap at the same place would count as the second of a double tap
  // The handler reads this variable at each request, so the next reply is a refusal, which must be
  // explained in a message.
  result = 2;
  showPopup("popuprewardexc", 2);
  press("Button_duihuan");
  EXPECT_TRUE(waitForNode("Text_msg", "*或者商城购买兑换令来增加兑换次数。"));
}

}  // namespace
