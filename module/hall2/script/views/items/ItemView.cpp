// An item of the backpack, and what the player can do with it: use it, exchange it, buy more, take
// it apart or combine it. The item's column "bottom" says which.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/CountSlider.h"
#include "module/hall2/script/component/ItemAbout.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/kit.h"
#include "module/hall2/script/utils/Fragments.h"
#include "module/sdk/VQSDK.h"

namespace {

// The dragons' tokens and the value of each, in 万 of gold.
constexpr std::pair<int, int> kTokens[] = {{Grow::SEEK_DROGAN_1_ID, 10},
                                           {Grow::SEEK_DROGAN_2_ID, 50},
                                           {Grow::SEEK_DROGAN_3_ID, 200},
                                           {Grow::SEEK_DROGAN_4_ID, 400}};

int tokenValue(int token) {
  const auto found = std::ranges::find(kTokens, token, &std::pair<int, int>::first);
  return found == std::end(kTokens) ? 0 : found->second;
}

int64_t ownedAmount(int growId) { return data().player.grow(growId); }

// Some kinds of warheads can be sold from a certain VIP level on.
bool canSellWarhead(int id) {
  const int level = data().player.getMemberInfo().level;
  return data().switches.isOn("btnTorpenoSell") && ((id == Grow::TORPEDO_NEW_ID && level >= 3) ||
                                                    (id == Grow::TORPEDO_BRONDE_ID && level >= 4));
}

class ItemView : public ViewBase {
 public:
  ItemView() : ViewBase("hall2/res/Personal/ItemsView.csb") {}

 protected:
  void onCreate() override {
    closeByMask();
    if (id_ = int(arguments()["itemId"].toInt()); id_ == kLevelGift) return showLevelGift();
    name_ = itemName(id_);
    setText("Text_title", name_);
    showItemDescription(Row(part("Panel_about"), 0), id_);
    showAction();
    if (canSellWarhead(id_)) {
      setShown("Button_sell", true);
      part("Button_act").setPositionX(440);
      click("Button_sell", SoundCue::Open, [this] { leaveTo("showSellBallView"); });
    }
  }

 private:
  enum ButtonAction { None, Confirm, Exchange, Use, Buy, Nothing, Decompose, Compose, Choose };

  void showAction() {
    if (arguments()["isMissing"].toBool()) return offerPurchase();
    const int token = tokenValue(id_);
    switch (token ? Decompose : ButtonAction(data().csv.getItem(id_)["bottom"].toInt())) {
      case Exchange:
        return setAction("兑换", [this] { exchange(); });
      case Use:
        chooseAmount(hasLowLimit() ? 50 : 99);
        return setAction("使用", [this] { use(); });
      case Buy:
        return offerPurchase();
      case Decompose:
        if (!token && id_ != Grow::KVOR_OCEAN_STAR_ID) break;
        chooseAmount(999);
        return setAction("分解", [this] { decompose(); });
      case Compose:
        return showFragments();
      case Choose:
        return setAction("选择", [this] { leaveTo("showGiftChoiceView"); });
      default:
        break;
    }
    setAction("确定", [this] { removeSelf(); });
  }

  // The server accepts fewer of these at a time.
  bool hasLowLimit() const {
    return (id_ > 50000 && id_ <= 51000) || data().csv.getKind(id_) == ItemKind::Fleece;
  }

  void setAction(const char* label, std::function<void()> act) {
    setText("Button_act", label);
    click("Button_act", SoundCue::Open, std::move(act));
  }
  void chooseAmount(int maxAmount) {
    setShown("Panel_count", true);
    chooseCount(part("Panel_count"), int(std::min<int64_t>(maxAmount, ownedAmount(id_))),
                ownedAmount(id_), [this](int amount) { amount_ = amount; });
  }
  void leaveTo(const char* opener) { hall().openInstead(*this, opener, {{"itemId", id_}}); }

  void exchange() {
    if (id_ != Grow::KVOR_CONCH_ID) return void(hall().showAdJump("exchangeShop"));
    vqsdk().sendToGame("KVOR_GOTO_CONCH");
    removeSelf();
  }

  void use() {
    claim(*this, "gift_bag_use", {{"bagId", id_}, {"num", amount_}},
          [this](const Value&) { removeSelf(); });
  }

  // Offers the first goods in the shop that contain this item.
  void offerPurchase() {
    Value goods;
    for (const Value& row : data().csv.getGameShopByGroupType(GoodsGroup::Props))
      if (goods.isNull() && CsvData::getShopInfoGrowId(row)["growId"] == id_) goods = row;
    if (goods.isNull()) return setAction("确定", [this] { removeSelf(); });
    const std::string price = goods["diamond"].toText(),
                      amount = CsvData::getShopInfoGrowId(goods)["growValue"].toText();
    setText("Text_price", "价格：" + price + "钻石/" + amount + "个");
    setAction("购买", [this, goods, price, amount] {
      newDialog(*this, "您将花费" + price + "钻石购买" + amount + "个" + name_,
                [this, goods] { buy(goods); });
    });
  }
  void buy(const Value& goods) {
    if (ownedAmount(Grow::DIAMOND) < goods["diamond"].toInt())
      return void(hall().open("showShop", {{"goodsType", 2}}));
    ask(*this, "game_shop_buy",
        {{"id", goods["shopId"]}, {"num", 1}, {"groupType", GoodsGroup::Props}});
  }

  void decompose() {
    constexpr int kMinGunLevel = 10000;
    if (amount_ < 1) return newTip("数量不足");
    if (const int value = tokenValue(id_))
      return confirmDecompose(
          textf("是否分解%d个%s，可获得%d万金币", amount_, name_.c_str(), amount_ * value));
    if (ownedAmount(Grow::KELPORA_GROW_GUNMAX) < kMinGunLevel)
      return newTip("您的炮台倍率不足10000倍，无法分解。");
    confirmDecompose(textf("是否分解%d个强化石，可获得%d金币", amount_, amount_ * 100));
  }
  void confirmDecompose(const std::string& question) {
    newDialog(*this, question, [this] {
      claim(*this, "packbag_prop_exchange", {{"propId", id_}, {"num", amount_}},
            [this](const Value&) { removeSelf(); });
    });
  }

  void showFragments() {
    constexpr int kMaxAmount = 99'999;  // at once
    const int fragmentsPerItem = int(data().csv.getItem(id_)["spprice1"].toInt());
    const int maxAmount =
        fragmentsPerItem > 0
            ? int(std::min<int64_t>(ownedAmount(id_) / fragmentsPerItem, kMaxAmount))
            : 0;
    const int product = productOf(id_);
    setShown("Panel_count", true);
    part("Panel_count").setPositionY(170);
    part("Text_price").setPositionY(112);
    chooseCount(part("Panel_count"), maxAmount, maxAmount, [this, fragmentsPerItem](int amount) {
      amount_ = amount;
      setText("Text_price", "需要碎片:" + std::to_string(std::max(amount, 1) * fragmentsPerItem));
    });
    setAction("合成", [this, fragmentsPerItem, product, maxAmount] {
      if (!product) return newTip("找不到对应合成的道具");
      if (maxAmount < 1) return newTip("所需要的碎片不足");
      newDialog(*this,
                textf("是否使用%d个%s，合成%d个%s", amount_ * fragmentsPerItem, name_.c_str(),
                      amount_, itemName(product).c_str()),
                [this, product] { compose(product); });
    });
  }
  // When the player has closed the list of what he got, the window shows the remaining fragments.
  void compose(int product) {
    claim(*this, "fish_torpedo_compose", {{"torpedoId", product}, {"num", amount_}},
          [this](const Value&) {
            ViewBase* rewardView = hall().getView("CurrentAwardView");
            if (!rewardView) return removeSelf();
            rewardView->closed.connect(
                this, [this] { ownedAmount(id_) > 0 ? showFragments() : removeSelf(); });
          });
  }

  void showLevelGift() {
    constexpr int kLastLevel = 50;
    const int level = std::min(int(ownedAmount(Grow::KVOR_PLAYER_LV)) + 1, kLastLevel);
    const Value& gift = data().csv.getFishLeve(level);
    setShown("Panel_about", false);
    setShown("Panel_items", true);
    setText("Text_title", std::to_string(level) + "级礼包");
    const Value items = Value::list({{{"growId", Grow::DIAMOND}, {"value", gift["diamont"]}},
                                     {{"growId", gift["type1"]}, {"value", gift["sums1"]}},
                                     {{"growId", gift["type2"]}, {"value", gift["sums2"]}}});
    fillPanel("Panel_items", "Panel_item", items, showItem);
    setText("Text_price",
            level < kLastLevel ? "下一份：" + std::to_string(level + 1) + "级礼包" : "");
    setAction("确定", [this] { removeSelf(); });
  }

  int id_ = 0, amount_ = 0;
  std::string name_;
};

}  // namespace

REGISTER_VIEW(ItemView);
