// The VIP shop: packs for money, packs for diamonds, and packs that are available each month.
// Players can buy those up to their level, and see the prices of the next level.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/component/Stock.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ShopData.h"

namespace {

// Draws three shelves of packs from one server reply, kept in info_, and a fourth tab with the
// contact form. loadPacks fetches the reply and passes it on to the form, the reset timer and the
// list, while refresh only redraws the current shelf from what is already loaded. Purchases and
// the end of the countdown lead back to loadPacks, but a new VIP level or another tab needs just
// refresh. Each shelf names its tab button, the field of the reply with its packs, and the title
// for a level.
struct Shelf {
  const char *buttonName, *packsField, *titleFormat;
  int group;  // group of the goods; 0 if they aren't sold for money
};
// The position is the tab index and also the value of shelfIndex_. showTabs counts on the monthly
// packs being at 2 and on the contact form following the last shelf, so a change of order must be
// made there too.
constexpr Shelf kShelves[] = {
    {"Image_rmb", "giftShopDatas", "会员%d特权礼包", GoodsGroup::VipPacks},
    {"Image_diamond", "diamondShopDatas", "会员%d特权礼包", 0},
    {"Image_month", "monthShopDatas", "会员%d月购礼包", GoodsGroup::MonthlyVipPacks}};

class VipShopLayer : public ViewBase {
 public:
  VipShopLayer() : ViewBase("hall2/res/VipShopLayer/VipShopLayer.csb") {}

 protected:
  void onCreate() override {
    fillTopBar(*this);
    click("Button_charge", SoundCue::Open, [this] { openShopInstead(*this); });
    showTabs(0);
    observe(data().player.changed, [this](int growId) {
      if (growId == Grow::VIP) refresh();
    });
    observe(data().shop.goodsPaid, [this](const Value&, int group) {
      // Group 0 has to be excluded first, because the diamond shelf has group 0 and would match.
      if (group && std::ranges::count(kShelves, group, &Shelf::group)) loadPacks();
    });
    showLoadingInPlaceOf(part("ListView_packs"), [this] { loadPacks(); });
    loadPacks();
  }

 private:
  void showTabs(size_t firstTabIndex) {
    setTabs(
        {kShelves[0].buttonName, kShelves[1].buttonName, kShelves[2].buttonName, "Image_vipcer"},
        [this](size_t tabIndex) {
          setShown("Panel_vipcer", tabIndex == std::size(kShelves));
          setShown("Panel_shelf", tabIndex < std::size(kShelves));
          setShown("Text_time", tabIndex == 2);  // the monthly packs
          // The contact tab leaves shelfIndex_ alone, so refresh still has a valid shelf, and
          // showContactForm can return to it when the form is no longer offered.
          if (tabIndex == std::size(kShelves)) return;
          shelfIndex_ = tabIndex;
          part<ListView>("ListView_packs").jumpToPercent(0);
          refresh();
        },
        firstTabIndex);
  }

  void loadPacks() {
    loadFromServer(*this, "vip_shop_info", {}, [this](const Value& info) {
      // Stored first, because showContactForm can switch the tab, which may redraw the list from
      // info_.
      info_ = info;
      hideLoading(part("ListView_packs"));
      showContactForm(info["privilegeAuthPermanentInfo"]);
      waitForReset(info["monthShopNextResetTime"].toInt());
      refresh();
    });
  }

  // If the player hasn't entered his contact yet, that page is opened first. Later it is hidden.
  void showContactForm(const Value& formInfo) {
    const bool isOffered = formInfo["showPrivilegeAuth"].toBool();
    // Reloads often bring the same state. Returning here keeps the player on his tab and avoids
    // adding a second form.
    if (isOffered == part("Image_vipcer").isVisible()) return;
    if (isOffered) {
      // The form reads its items from the player record in its onCreate, so the record must be set
      // before the view is added.
      data().player.setPlayer({{"privilegeAuthPopupInfo", formInfo}});
      getApp().addView("VipCerForm", {}, &part("Panel_vipcer"));
    }
    setShown("Image_vipcer", isOffered);
    showTabs(isOffered ? std::size(kShelves) : shelfIndex_);
  }

  // If the reset time has passed, loads the packs immediately, and later every 10 seconds.
  void waitForReset(int64_t resetAt) {
    constexpr int64_t kRetryMillis = 10'000;
    const int64_t now = VQTimeUtil::getCurrentServerTime();
    // The exchange returns the flag of the previous call and stores the new one. The first reply
    // with a past time gives a delay of 0, and the next ones give 10 seconds. A reply with a
    // future time clears the flag, so the next reset starts with an immediate load again.
    const bool isPast = resetAt <= now, isFirstTry = !std::exchange(isRetrying_, isPast);
    showCountdown(
        part<Label>("Text_time"), isPast ? now + (isFirstTry ? 0 : kRetryMillis) : resetAt,
        [this] { loadPacks(); },
        [](int64_t secondsLeft) {
          return "月购区礼包每月将进行重置 剩余时间：" + timeText(secondsLeft, TimeStyle::TwoUnits);
        });
  }

  void refresh() {
    const Shelf& shelf = kShelves[shelfIndex_];
    std::vector<Value> packs(info_[shelf.packsField].begin(), info_[shelf.packsField].end());
    // Equal levels must be neighbours, since only the first pack of a level gets the title. Levels
    // 3, 1, 3 become 1, 3, 3 with titles for 1 and for the first 3. The stable sort keeps the
    // server's order within a level.
    std::ranges::stable_sort(packs, {}, [](const Value& pack) { return pack["vipLevel"].toInt(); });
    setShown("Panel_treasures", packs.size() == 1);
    // While info_ is null nothing has been loaded, so the note that there are no packs has to
    // wait.
    setShown("Text_none", !info_.isNull() && packs.empty());
    int64_t previousLevel = -1;
    fillList("ListView_packs", "Panel_pack", packs, [&](const Row& row, Value pack) {
      // A limit of 0 or none counts as one purchase. It is set before fillRow, which builds the
      // Stock from this pack.
      if (!pack["buyCountLimit"].toInt()) pack.set("buyCountLimit", 1);
      const int64_t packLevel = pack["vipLevel"].toInt();
      row.setText("Text_level",
                  packLevel == previousLevel ? "" : textf(shelf.titleFormat, int(packLevel)));
      previousLevel = packLevel;
      fillRow(row, pack);
    });
  }

  void fillRow(const Row& row, const Value& pack) {
    const int64_t vipLevel = data().player.getMemberInfo().level,
                  neededVipLevel = pack["vipLevel"].toInt();
    const Stock stock(pack);
    row.fillPanel("Panel_items", "Panel_item", itemsOf(pack), showItem, 6);
    row.setText("Text_info", neededVipLevel > vipLevel
                                 ? "达到会员" + std::to_string(neededVipLevel) + "解锁"
                                 : "限购" + std::to_string(stock.purchaseLimit) + "次");
    auto& button = row.part<Button>("Button_buy");
    showLimitAndBuyButton(row, pack, {"元", "已售罄"});
    // Comes after showLimitAndBuyButton, so that the diamond price and handler apply to packs that
    // cost diamonds. A pack that is sold out keeps what that call has set.
    if (pack["costDiamond"].toInt() > 0 && !stock.isSoldOut) {
      setPrice(button, Grow::DIAMOND, pack["costDiamond"].toInt());
      row.click("Button_buy", SoundCue::Open, [this, pack] { buy(pack); });
    }
    // At level 3, packs up to level 3 keep their normal button, those of level 4 show the price on
    // a gray, disabled one, and those from level 5 have no button.
    button.setVisible(neededVipLevel <= vipLevel + 1);
    if (neededVipLevel <= vipLevel) return;
    setButtonColor(button, ButtonColor::Gray);
    button.setEnabled(false);
  }

  void buy(const Value& pack) {
    // Compares with the local diamond count first, so too few diamonds give a tip without a
    // request. After a purchase the packs are loaded again to get their new state.
    if (data().player.count(Grow::DIAMOND) < pack["costDiamond"].toInt())
      return newTip("购买货币不足");
    askServer(*this, "vip_shop_diamond_buy", {{"id", pack["id"]}},
              [this](const Value&) { loadPacks(); });
  }

  Value info_;
  size_t shelfIndex_ = 0;
  bool isRetrying_ = false;
};

}  // namespace

REGISTER_VIEW(VipShopLayer);
