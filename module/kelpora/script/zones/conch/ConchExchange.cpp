// The exchange of conches for warheads: the list of offers, a window to exchange several in one
// step, and a message if the exchanges of the day are used up.
#include "engine/ui/PageView.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/zones/ZoneReplies.h"
#include "module/kelpora/script/zones/conch/ConchOffers.h"

namespace {

// Two places depend on this code: the handler below opens the message, and exchange() passes an
// empty text for it.
constexpr int kNoExchangesLeftCode = 2;

// Initializing this constant registers the handlers. The reply to an exchange has two: one from
// storeItemTotals(), and one that looks at the result.
const bool areHandlersAdded = Room::addHandlers({
    storeItemTotals("conch_exchange_torpedo", "growIds", "growValues"),
    storeItemTotals("fish_conch_exchange_torpedo_info", "growIds", "growValues"),
    {"conch_exchange_torpedo",
     [](Room&, const Value& reply) {
       if (reply["result"] == kNoExchangesLeftCode) showPopup("popupStoneTip");
     }},
});

struct PopupConchExchange : ViewBase {
  PopupConchExchange() : ViewBase("kelpora/res/zones/conch/List.csb") {}

  void onCreate() override {
    showConchCounts(*this);
    showConchOffers(*this, [this] { removeSelf(); });
    loadFromServer(*this, "fish_conch_exchange_torpedo_info");
  }
};
REGISTER_POPUP("popupconchexc", PopupConchExchange);

// The argument is the id of an exchange. Each exchange has its own page.
class PopupRewardExchange : public ViewBase {
 public:
  PopupRewardExchange() : ViewBase("kelpora/res/zones/conch/Exchange.csb") {}

 private:
  void onCreate() override {
    // Only the start value: choosePage() replaces it whenever another page is chosen, so refresh()
    // can find the offer that the player is looking at.
    exchangeId_ = arguments();
    showConchCounts(*this);
    // The buttons don't check any limits, because setExchangeCount() does.
    click("Button_jian", [this] { setExchangeCount(exchangeCount_ - 1); });
    click("Button_jia", [this] { setExchangeCount(exchangeCount_ + 1); });
    click("Button_max", [this] { setExchangeCount(maxExchangeCount()); });
    click("Button_duihuan", [this] { exchange(); });
    observe(data().fishRooms.changed, [this] { refresh(); });
    // Conches or tokens may have been gained or spent, so the same count is set again to fit the
    // new maximum. Gold has no part in that maximum.
    observe(data().player.changed, [this](int growId) {
      if (growId != Grow::GOLD) setExchangeCount(exchangeCount_);
    });
    refresh();
  }

  void refresh() {
    const Value offers = conchOffers();
    // Filling the pages again would put the count back to 1, so this is done only if the offers
    // differ.
    if (offers == offers_) return;
    offers_ = offers;
    fillList("PageView_1", "Panel_item", offers_, [](Row row, const Value& offer) {
      const int prizeId = int(offer["propId"].toInt());
      const int64_t amount = offer["propValue"].toInt();
      showItemIcon(row.part<Sprite>("Image_icon"), prizeId);
      row.click("Image_icon", [prizeId] { showItemView(prizeId); });
      row.setText("spCount", amount > 0 ? itemAmountText(prizeId, amount) : "");
    });
    auto& pages = part<PageView>("PageView_1");
    // Looks for the id and not the old index, since the offers may have moved. If the offer is
    // gone, the first page opens.
    const Value* chosenOffer = std::ranges::find_if(
        offers_, [this](const Value& offer) { return offer["exchangeId"] == exchangeId_; });
    pages.turnTo(chosenOffer == offers_.end() ? 0 : chosenOffer - offers_.begin(), 0);
    setUpPageArrows(pages, part("Button_left"), part("Button_right"));
    // Takes over the handler that is set at this point and calls it first, so the arrows still
    // follow the page.
    pages.onTurn = [this, updateArrows = pages.onTurn](size_t pageIndex) {
      updateArrows(pageIndex);
      choosePage(pageIndex);
    };
    // Chooses the open page directly, so that pageIndex_, the id and the count are right without a
    // turn.
    choosePage(pages.currentIndex());
  }

  const Value& currentOffer() const { return offers_[pageIndex_]; }

  // Each offer has its own cost and limit, so the count starts again at 1.
  void choosePage(size_t pageIndex) {
    pageIndex_ = pageIndex;
    exchangeId_ = currentOffer()["exchangeId"];
    setExchangeCount(1);
  }

  // How many exchanges the player's conches, the day and the offer allow. At least one: the server
  // decides whether it is possible.
  int64_t maxExchangeCount() const {
    // An example: 2 exchanges of the VIP level, 3 tokens and 4 exchanges left today give min(5, 4)
    // = 4. With 1000 conches at a cost of 300 it is 3, and if the offer has 2 left, the result is
    // 2.
    const PlayerStore& player = data().player;
    const int64_t cost = currentOffer()["torpedoConch"].toInt(),
                  exchangesLeft = currentOffer()["exchangeCount"].toInt();
    // The exchanges of the VIP level and one for each token, up to the limit of the day.
    int64_t maximum =
        std::min(FishRooms::getDragonConchTimes() + player.count(Grow::CONCH_TIMES_STONE_ID),
                 data().fishRooms.getDragonLastExcTimes());
    // A cost of zero sets no limit, and the check also prevents a division by zero.
    if (cost > 0) maximum = std::min(maximum, player.count(Grow::KVOR_CONCH_ID) / cost);
    // kUnlimitedExchanges is a marker and not a number of exchanges, so it must not get into the
    // minimum.
    if (exchangesLeft != kUnlimitedExchanges) maximum = std::min(maximum, exchangesLeft);
    return std::max<int64_t>(maximum, 1);
  }

  // Any count may be passed: 0 becomes 1, and one that is too high becomes the maximum. std::clamp
  // needs a lower bound that isn't above the upper one, which holds because maxExchangeCount() is
  // at least 1.
  void setExchangeCount(int64_t count) {
    exchangeCount_ = std::clamp<int64_t>(count, 1, maxExchangeCount());
    setText("Text_dhsl", exchangeCount_);
    setText("Text_dhxh", exchangeCount_ * currentOffer()["torpedoConch"].toInt());
    // Without an id there is nothing to ask the server for, so the button is disabled.
    setEnabled("Button_duihuan", !currentOffer()["exchangeId"].isNull());
  }

  void exchange() {
    // While the two differ, exchangeId_ belongs to another page than the one in view, and the
    // request would pay for the wrong offer.
    if (part<PageView>("PageView_1").currentIndex() != pageIndex_)
      return;  // the page is still turning
    askServer(
        *this, "conch_exchange_torpedo", {{"exchangeId", exchangeId_}, {"num", exchangeCount_}},
        [this](const Value&) { setExchangeCount(1); },
        {{kNoExchangesLeftCode, ""}},  // popupStoneTip explains it
        [](const Value& reply) {
          // An amount of zero adds and shows nothing.
          if (reply["propValue"].toInt() > 0)
            addAndShowItems(
                Value::list({{{"growId", reply["propId"]}, {"value", reply["propValue"]}}}));
        });
  }

  Value offers_, exchangeId_;
  size_t pageIndex_ = 0;
  int64_t exchangeCount_ = 1;
};
REGISTER_POPUP("popuprewardexc", PopupRewardExchange);

struct PopupStoneTip : ViewBase {
  PopupStoneTip() : ViewBase("kelpora/res/zones/conch/NoneLeft.csb") {}

  void onCreate() override {
    constexpr int kMaxVipLevel = 10;  // no level above it adds exchanges
    const bool canRaiseVipLevel = data().player.count(Grow::VIP) < kMaxVipLevel;
    // More tokens help only while the day has exchanges left, since maxExchangeCount() takes the
    // smaller of the two.
    const bool canBuyTokens = data().fishRooms.getDragonLastExcTimes() > 0;
    // The first index is canRaiseVipLevel and the second canBuyTokens, with false as 0. A player
    // of level 4 with no exchanges left today gets kTexts[1][0].
    constexpr const char* kTexts[2][2] = {
        {"您今天的会员兑换次数和兑换令使用次数已用完。",
         "您今天的会员兑换次数和兑换令已用完，可以通过商城购买兑换令来增加兑换次数。"},
        {"您今天的兑换令使用次数已用完，可以通过提高会员等级增级兑换次数。",
         "您的兑换次数不足，可以通过提高会员等级增级兑换次数，或者商城购买兑换令来增加兑换次数。"}};
    setText("Text_msg", std::string("    ") + kTexts[canRaiseVipLevel][canBuyTokens]);
    setUpButton("Button_Vipup", canRaiseVipLevel, !canBuyTokens, [] { hall().open("showVip"); });
    setUpButton("Button_djshop", canBuyTokens, !canRaiseVipLevel, [] {
      constexpr int kTokenGoodsType = 6;
      hall().open("showShop", {{"goodsType", kTokenGoodsType}});
    });
  }

  // A button that is alone moves to the middle of its parent. If neither is possible, both are
  // hidden and the position doesn't matter.
  void setUpButton(const char* name, bool isShown, bool isOnlyButton,
                   std::function<void()> onClick) {
    Node& button = part(name);
    button.setVisible(isShown);
    if (isOnlyButton) button.setPositionX(button.getParent()->getContentSize().width / 2);
    click(name, SoundCue::Open, [this, onClick = std::move(onClick)] {
      removeSelf();
      onClick();
    });
  }
};
REGISTER_POPUP("popupStoneTip", PopupStoneTip);

}  // namespace
