// The exchange of conches for warheads: the list of offers, a window to exchange several in one
// step, and a message if the exchanges of the day are used up.
#include "engine/ui/PageView.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/kit.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/zones/ZoneReplies.h"
#include "module/kelpora/script/zones/conch/ConchOffers.h"

namespace {

constexpr int kNoExchangesLeft = 2;

const bool handlers = Room::addHandlers({
    storeItemTotals("conch_exchange_torpedo", "growIds", "growValues"),
    storeItemTotals("fish_conch_exchange_torpedo_info", "growIds", "growValues"),
    {"conch_exchange_torpedo",
     [](Room&, const Value& reply) {
       if (reply["result"] == kNoExchangesLeft) showPopup("popupStoneTip");
     }},
});

struct PopupConchExchange : ViewBase {
  PopupConchExchange() : ViewBase("kelpora/res/zones/conch/List.csb") {}

  void onCreate() override {
    showConchPurse(*this);
    showConchOffers(*this, [this] { removeSelf(); });
    load(*this, "fish_conch_exchange_torpedo_info");
  }
};
REGISTER_POPUP("popupconchexc", PopupConchExchange);

// The argument is the id of an exchange. Each exchange has its own page.
class PopupRewardExchange : public ViewBase {
 public:
  PopupRewardExchange() : ViewBase("kelpora/res/zones/conch/Exchange.csb") {}

 private:
  void onCreate() override {
    exchangeId_ = arguments();
    showConchPurse(*this);
    click("Button_jian", [this] { setCount(count_ - 1); });
    click("Button_jia", [this] { setCount(count_ + 1); });
    click("Button_max", [this] { setCount(maxCount()); });
    click("Button_duihuan", [this] { exchange(); });
    observe(data().fishRooms.changed, [this] { refresh(); });
    observe(data().player.changed, [this](int growId) {
      if (growId != Grow::GOLD) setCount(count_);
    });
    refresh();
  }

  void refresh() {
    const Value offers = conchOffers();
    if (offers == offers_) return;
    offers_ = offers;
    fillList("PageView_1", "Panel_item", offers_, [](Row row, const Value& offer) {
      const int prize = int(offer["propId"].toInt());
      const int64_t count = offer["propValue"].toInt();
      showItemIcon(row.part<Sprite>("Image_icon"), prize);
      row.click("Image_icon", [prize] { showItemView(prize); });
      row.setText("spCount", count > 0 ? itemAmount(prize, count) : "");
    });
    auto& pages = part<PageView>("PageView_1");
    const Value* found = std::ranges::find_if(
        offers_, [this](const Value& offer) { return offer["exchangeId"] == exchangeId_; });
    pages.turnTo(found == offers_.end() ? 0 : found - offers_.begin(), 0);
    showPageArrows(pages, part("Button_left"), part("Button_right"));
    pages.onTurn = [this, updateArrows = pages.onTurn](size_t page) {
      updateArrows(page);
      choosePage(page);
    };
    choosePage(pages.current());
  }

  const Value& offer() const { return offers_[page_]; }

  void choosePage(size_t page) {
    page_ = page;
    exchangeId_ = offer()["exchangeId"];
    setCount(1);
  }

  // How many exchanges the player's conches, the day and the offer allow. At least one: the server
  // decides whether it is possible.
  int64_t maxCount() const {
    const PlayerStore& player = data().player;
    const int64_t cost = offer()["torpedoConch"].toInt(),
                  remaining = offer()["exchangeCount"].toInt();
    int64_t maximum =
        std::min(FishRooms::getDragonConchTimes() + player.grow(Grow::CONCH_TIMES_STONE_ID),
                 data().fishRooms.getDragonLastExcTimes());
    if (cost > 0) maximum = std::min(maximum, player.grow(Grow::KVOR_CONCH_ID) / cost);
    if (remaining != kNoConchLimit) maximum = std::min(maximum, remaining);
    return std::max<int64_t>(maximum, 1);
  }

  void setCount(int64_t count) {
    count_ = std::clamp<int64_t>(count, 1, maxCount());
    setText("Text_dhsl", count_);
    setText("Text_dhxh", count_ * offer()["torpedoConch"].toInt());
    setEnabled("Button_duihuan", !offer()["exchangeId"].isNull());
  }

  void exchange() {
    if (part<PageView>("PageView_1").current() != page_) return;  // the page is still turning
    ask(
        *this, "conch_exchange_torpedo", {{"exchangeId", exchangeId_}, {"num", count_}},
        [this](const Value&) { setCount(1); },
        {{kNoExchangesLeft, ""}},  // popupStoneTip explains it
        [](const Value& reply) {
          if (reply["propValue"].toInt() > 0)
            addAndShowItems(
                Value::list({{{"growId", reply["propId"]}, {"value", reply["propValue"]}}}));
        });
  }

  Value offers_, exchangeId_;
  size_t page_ = 0;
  int64_t count_ = 1;
};
REGISTER_POPUP("popuprewardexc", PopupRewardExchange);

struct PopupStoneTip : ViewBase {
  PopupStoneTip() : ViewBase("kelpora/res/zones/conch/NoneLeft.csb") {}

  void onCreate() override {
    constexpr int kMaxLevel = 10;  // no level above it adds exchanges
    const bool canRaiseLevel = data().player.grow(Grow::VIP) < kMaxLevel;
    const bool canBuyTokens = data().fishRooms.getDragonLastExcTimes() > 0;
    constexpr const char* kTexts[2][2] = {
        {"您今天的会员兑换次数和兑换令使用次数已用完。",
         "您今天的会员兑换次数和兑换令已用完，可以通过商城购买兑换令来增加兑换次数。"},
        {"您今天的兑换令使用次数已用完，可以通过提高会员等级增级兑换次数。",
         "您的兑换次数不足，可以通过提高会员等级增级兑换次数，或者商城购买兑换令来增加兑换次数。"}};
    setText("Text_msg", std::string("    ") + kTexts[canRaiseLevel][canBuyTokens]);
    showButton("Button_Vipup", canRaiseLevel, !canBuyTokens, [] { hall().open("showVip"); });
    showButton("Button_djshop", canBuyTokens, !canRaiseLevel, [] {
      constexpr int kTokenGoods = 6;
      hall().open("showShop", {{"goodsType", kTokenGoods}});
    });
  }

  void showButton(const char* name, bool isShown, bool isAlone, std::function<void()> open) {
    Node& button = part(name);
    button.setVisible(isShown);
    if (isAlone) button.setPositionX(button.getParent()->getContentSize().width / 2);
    click(name, SoundCue::Open, [this, open = std::move(open)] {
      removeSelf();
      open();
    });
  }
};
REGISTER_POPUP("popupStoneTip", PopupStoneTip);

}  // namespace
