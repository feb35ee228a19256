// The VIP shop: packs for money, packs for diamonds, and packs that are available each month.
// Players can buy those up to their level, and see the prices of the next level.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/component/Stock.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"

namespace {

struct Shelf {
  const char *button, *packs, *title;
  int group;  // group of the goods; 0 if they aren't sold for money
};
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
    click("Button_charge", SoundCue::Open, [this] { leadToShop(*this); });
    choose(0);
    observe(data().player.changed, [this](int id) {
      if (id == Grow::VIP) refresh();
    });
    observe(data().shop.paid, [this](const Value&, int group) {
      if (group && std::ranges::count(kShelves, group, &Shelf::group)) begin();
    });
    showLoadingInstead(part("ListView_packs"), [this] { begin(); });
    begin();
  }

 private:
  void choose(size_t first) {
    tabs(
        {kShelves[0].button, kShelves[1].button, kShelves[2].button, "Image_vipcer"},
        [this](size_t tab) {
          setShown("Panel_vipcer", tab == std::size(kShelves));
          setShown("Panel_shelf", tab < std::size(kShelves));
          setShown("Text_time", tab == 2);
          if (tab == std::size(kShelves)) return;
          shelf_ = tab;
          part<ListView>("ListView_packs").jumpToPercent(0);
          refresh();
        },
        first);
  }

  void begin() {
    load(*this, "vip_shop_info", {}, [this](const Value& info) {
      info_ = info;
      hideLoading(part("ListView_packs"));
      invite(info["privilegeAuthPermanentInfo"]);
      waitForMonth(info["monthShopNextResetTime"].toInt());
      refresh();
    });
  }

  // If the player hasn't entered his contact yet, that page is opened first.
  void invite(const Value& form) {
    if (!form["showPrivilegeAuth"].toBool() || part("Image_vipcer").isVisible()) return;
    data().player.setPlayer({{"privilegeAuthPopupInfo", form}});
    getApp().addView("VipCerForm", {}, &part("Panel_vipcer"));
    setShown("Image_vipcer", true);
    choose(std::size(kShelves));
  }

  // If the reset time has passed, loads the packs immediately, and later every 10 seconds.
  void waitForMonth(int64_t reset) {
    constexpr int64_t kAgain = 10'000;
    const int64_t now = VQTimeUtil::getCurrentServerTime();
    const bool isPast = reset <= now, isFirst = !std::exchange(hasWaited_, isPast);
    countdown(
        part<Label>("Text_time"), isPast ? now + (isFirst ? 0 : kAgain) : reset,
        [this] { begin(); },
        [](int64_t left) {
          return "月购区礼包每月将进行重置 剩余时间：" + timeText(left, TimeStyle::TwoParts);
        });
  }

  void refresh() {
    const Shelf& shelf = kShelves[shelf_];
    std::vector<Value> packs(info_[shelf.packs].begin(), info_[shelf.packs].end());
    std::ranges::stable_sort(packs, {}, [](const Value& pack) { return pack["vipLevel"].toInt(); });
    setShown("Panel_treasures", packs.size() == 1);
    setShown("Text_none", !info_.isNull() && packs.empty());
    int64_t before = -1;
    fillList("ListView_packs", "Panel_pack", packs, [&](const Row& row, Value pack) {
      if (!pack["buyCountLimit"].toInt()) pack.set("buyCountLimit", 1);
      const int64_t level = pack["vipLevel"].toInt();
      row.setText("Text_level", level == before ? "" : textf(shelf.title, int(level)));
      before = level;
      fill(row, pack);
    });
  }

  void fill(const Row& row, const Value& pack) {
    const int64_t level = data().player.getMemberInfo().level, needs = pack["vipLevel"].toInt();
    const Stock stock(pack);
    row.fillPanel("Panel_items", "Panel_item", itemsOf(pack), showItem, 6);
    row.setText("Text_info", needs > level ? "达到会员" + std::to_string(needs) + "解锁"
                                           : "限购" + std::to_string(stock.limit) + "次");
    auto& button = row.part<Button>("Button_buy");
    showStock(row, pack, {"元", "已售罄"});
    if (pack["costDiamond"].toInt() > 0 && !stock.isSoldOut) {
      setPrice(button, Grow::DIAMOND, pack["costDiamond"].toInt());
      row.click("Button_buy", SoundCue::Open, [this, pack] { buy(pack); });
    }
    button.setVisible(needs <= level + 1);
    if (needs <= level) return;
    setButtonColor(button, ButtonColor::Gray);
    button.setEnabled(false);
  }

  void buy(const Value& pack) {
    if (data().player.grow(Grow::DIAMOND) < pack["costDiamond"].toInt())
      return newTip("购买货币不足");
    ask(*this, "vip_shop_diamond_buy", {{"id", pack["id"]}}, [this](const Value&) { begin(); });
  }

  Value info_;
  size_t shelf_ = 0;
  bool hasWaited_ = false;
};

}  // namespace

REGISTER_VIEW(VipShopLayer);
