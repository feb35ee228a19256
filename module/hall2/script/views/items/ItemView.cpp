// An item of the backpack, and what the player can do with it: use it, exchange it, buy more, take
// it apart or combine it. The item's column "bottom" says which.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/CountSlider.h"
#include "module/hall2/script/component/ItemAbout.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Fragments.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/views/items/PropOffer.h"
#include "module/sdk/VQSDK.h"

namespace {

// The dragons' tokens and the value of each, in 万 of gold.
constexpr std::pair<int, int> kDragonTokens[] = {{Grow::SEEK_DROGAN_1_ID, 10},
                                                 {Grow::SEEK_DROGAN_2_ID, 50},
                                                 {Grow::SEEK_DROGAN_3_ID, 200},
                                                 {Grow::SEEK_DROGAN_4_ID, 400}};

// Returns 0 for an item that isn't a token, so callers also use the result as a yes or no.
// SEEK_DROGAN_3_ID gives 200, which stands for 2,000,000 gold.
int tokenValueInWan(int tokenId) {
  const auto found = std::ranges::find(kDragonTokens, tokenId, &std::pair<int, int>::first);
  return found == std::end(kDragonTokens) ? 0 : found->second;
}

// The count is 64 bits wide. Callers limit it before they narrow it to int.
int64_t ownedAmount(int growId) { return data().player.count(growId); }

// Some kinds of warheads can be sold from a certain VIP level on.
bool canSellWarhead(int itemId) {
  const int vipLevel = data().player.getMemberInfo().level;
  // The switch applies to both kinds. At level 3 TORPEDO_NEW_ID can be sold but TORPEDO_BRONDE_ID
  // can't, and from level 4 on both can.
  return data().switches.isOn("btnTorpenoSell") &&
         ((itemId == Grow::TORPEDO_NEW_ID && vipLevel >= 3) ||
          (itemId == Grow::TORPEDO_BRONDE_ID && vipLevel >= 4));
}

// onCreate() picks one action for the item and binds it to the single button "Button_act". The
// actions with an amount read chosenAmount_, which the slider keeps up to date, so the slider is
// set up before the button.
class ItemView : public ViewBase {
 public:
  ItemView() : ViewBase("hall2/res/Personal/ItemsView.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap();
    // The level gift isn't described like an ordinary item. It returns early, so itemName_ stays
    // empty and no sell button appears.
    if (itemId_ = int(arguments()["itemId"].toInt()); itemId_ == kLevelGiftId)
      return showLevelGift();
    itemName_ = itemName(itemId_);
    setText("Text_title", itemName_);
    showItemDescription(Row(part("Panel_about")), itemId_);
    offerAction();
    if (canSellWarhead(itemId_)) {
      setShown("Button_sell", true);
      // Makes room for the sell button beside it.
      part("Button_act").setPositionX(440);
      click("Button_sell", SoundCue::Open, [this] { replaceWith("showSellBallView"); });
    }
  }

 private:
  // The values are the numbers in the column "bottom", which is cast to this type: Exchange is 2,
  // Use is 3, Compose is 7. Inserting or reordering an entry would change the meaning of the
  // table.
  enum ButtonAction { Unset, Confirm, Exchange, Use, Buy, NoAction, Decompose, Compose, Choose };

  // Chooses what the action button does. Each case that returns has set the button itself, and
  // whatever breaks out of the switch ends with a plain button that closes the window.
  void offerAction() {
    const int valueInWan = tokenValueInWan(itemId_);
    // A dragon token can be taken apart whatever its column says.
    switch (valueInWan ? Decompose : ButtonAction(data().csv.getItem(itemId_)["bottom"].toInt())) {
      case Exchange:
        return setActionButton("兑换", [this] { exchange(); });
      case Use:
        showAmountChooser(hasLowUseLimit() ? 50 : 99);
        return setActionButton("使用", [this] { use(); });
      case Buy:
        return offerPurchase();
      case Decompose:
        // Apart from the tokens, the ocean star is the one item that can be taken apart. Others
        // with this value just get the closing button.
        if (!valueInWan && itemId_ != Grow::KVOR_OCEAN_STAR_ID) break;
        showAmountChooser(999);
        return setActionButton("分解", [this] { decompose(); });
      case Compose:
        return offerComposition();
      case Choose:
        return setActionButton("选择", [this] { replaceWith("showGiftChoiceView"); });
      default:
        break;
    }
    setActionButton("确定", [this] { removeSelf(); });
  }

  // The server accepts fewer of these at a time.
  bool hasLowUseLimit() const {
    // The range starts at 50001 and includes 51000.
    return (itemId_ > 50000 && itemId_ <= 51000) || data().csv.getKind(itemId_) == ItemKind::Fleece;
  }

  void setActionButton(const char* buttonText, std::function<void()> onClick) {
    setText("Button_act", buttonText);
    click("Button_act", SoundCue::Open, std::move(onClick));
  }
  void showAmountChooser(int maxAmount) {
    setShown("Panel_count", true);
    // The smaller of the limit and the owned amount is the maximum: with a limit of 99 and 30
    // owned it is 30. The comparison is done in 64 bits, so a huge count is limited before the
    // cast to int.
    setUpCountSlider(part("Panel_count"), int(std::min<int64_t>(maxAmount, ownedAmount(itemId_))),
                     ownedAmount(itemId_), [this](int amount) { chosenAmount_ = amount; });
  }
  void replaceWith(const char* windowName) {
    hall().openInstead(*this, windowName, {{"itemId", itemId_}});
  }

  // Conches are exchanged in the game, so the game gets a message and this window closes. For
  // other items the hall jumps to the exchange shop, and nothing here closes the window.
  void exchange() {
    if (itemId_ != Grow::KVOR_CONCH_ID) return void(hall().showAdJump("exchangeShop"));
    vqsdk().sendToGame("KVOR_GOTO_CONCH");
    removeSelf();
  }

  // The window closes in the callback of the claim, not at the tap.
  void use() {
    claim(*this, "gift_bag_use", {{"bagId", itemId_}, {"num", chosenAmount_}},
          [this](const Value&) { removeSelf(); });
  }

  void offerPurchase() {
    const Value goods = findPropOffer(itemId_);
    // Without goods in the shop there is no price to show, and the button just closes the window.
    if (goods.isNull()) return setActionButton("确定", [this] { removeSelf(); });
    setText("Text_price", "价格：" + goods["diamond"].toText() + "钻石/" +
                              CsvData::getShopInfoGrowId(goods)["growValue"].toText() + "个");
    // The goods are captured by value, since the tap comes after this function has returned.
    setActionButton("购买", [this, goods] { askToBuyProp(*this, goods); });
  }

  // Handles two kinds of items with different rewards. Tokens are worth their table value and have
  // no further condition, while the other path also checks the player's cannon.
  void decompose() {
    constexpr int kMinCannonLevel = 10000;
    if (chosenAmount_ < 1) return newTip("数量不足");
    // Three tokens of 50 each are announced as 150万 of gold.
    if (const int valueInWan = tokenValueInWan(itemId_))
      return confirmDecompose(textf("是否分解%d个%s，可获得%d万金币", chosenAmount_,
                                    itemName_.c_str(), chosenAmount_ * valueInWan));
    if (ownedAmount(Grow::KELPORA_GROW_GUNMAX) < kMinCannonLevel)
      return newTip("您的炮台倍率不足10000倍，无法分解。");
    // Each stone is announced as 100 gold, so 20 of them make 2000.
    confirmDecompose(textf("是否分解%d个强化石，可获得%d金币", chosenAmount_, chosenAmount_ * 100));
  }
  // Nothing is sent until the player confirms. Both kinds use the same request, which carries just
  // the id and the amount, not the gold from the question.
  void confirmDecompose(const std::string& question) {
    newDialog(*this, question, [this] {
      claim(*this, "packbag_prop_exchange", {{"propId", itemId_}, {"num", chosenAmount_}},
            [this](const Value&) { removeSelf(); });
    });
  }

  // Also runs again after a composition, so everything that depends on the remaining fragments is
  // computed here, including the handler of the button.
  void offerComposition() {
    constexpr int kMaxAmount = 99'999;  // at once
    const int fragmentsPerItem = int(data().csv.getItem(itemId_)["spprice1"].toInt());
    // With 25 fragments and 10 per item the maximum is 2, and 5 fragments are left over. A missing
    // or zero price per item gives 0 instead of a division by zero.
    const int maxAmount =
        fragmentsPerItem > 0
            ? int(std::min<int64_t>(ownedAmount(itemId_) / fragmentsPerItem, kMaxAmount))
            : 0;
    const int wholeItemId = combinedItemId(itemId_);
    setShown("Panel_count", true);
    part("Panel_count").setPositionY(184);
    part("Text_price").setPositionY(122);
    setUpCountSlider(
        part("Panel_count"), maxAmount, maxAmount, [this, fragmentsPerItem](int amount) {
          chosenAmount_ = amount;
          // Shows the need for at least one item. If the player can't make any and one costs 10
          // fragments, the text says 10, not 0.
          setText("Text_price",
                  "需要碎片:" + std::to_string(std::max(amount, 1) * fragmentsPerItem));
        });
    // The checks come at the tap, so the button stays visible and tells the player why nothing can
    // be made. The captured maximum belongs to this call, which is why a later change of the
    // fragments needs a new offerComposition().
    setActionButton("合成", [this, fragmentsPerItem, wholeItemId, maxAmount] {
      if (!wholeItemId) return newTip("找不到对应合成的道具");
      if (maxAmount < 1) return newTip("所需要的碎片不足");
      newDialog(*this,
                textf("是否使用%d个%s，合成%d个%s", chosenAmount_ * fragmentsPerItem,
                      itemName_.c_str(), chosenAmount_, itemName(wholeItemId).c_str()),
                [this, wholeItemId] { compose(wholeItemId); });
    });
  }
  // When the player has closed the list of what he got, the window shows the remaining fragments.
  void compose(int wholeItemId) {
    claim(*this, "fish_torpedo_compose", {{"torpedoId", wholeItemId}, {"num", chosenAmount_}},
          [this](const Value&) {
            // The callback looks for the window with the rewards. If there is none, this window
            // closes at once. Otherwise it waits for that one to close, then offers another
            // composition if fragments remain.
            ViewBase* rewardView = hall().getView("CurrentAwardView");
            if (!rewardView) return removeSelf();
            rewardView->onClose.connect(
                this, [this] { ownedAmount(itemId_) > 0 ? offerComposition() : removeSelf(); });
          });
  }

  void showLevelGift() {
    constexpr int kLastGiftLevel = 50;
    // The gift is the one for the next level: at level 12 it is gift 13. From level 49 on it stays
    // at 50, so the table isn't asked for a later row.
    const int giftLevel = std::min(int(ownedAmount(Grow::KVOR_PLAYER_LV)) + 1, kLastGiftLevel);
    const Value& gift = data().csv.getFishLeve(giftLevel);
    setShown("Panel_about", false);
    setShown("Panel_items", true);
    setText("Text_title", std::to_string(giftLevel) + "级礼包");
    // Diamonds come first, then the two items from the row of that level.
    const Value items = Value::list({{{"growId", Grow::DIAMOND}, {"value", gift["diamont"]}},
                                     {{"growId", gift["type1"]}, {"value", gift["sums1"]}},
                                     {{"growId", gift["type2"]}, {"value", gift["sums2"]}}});
    fillPanel("Panel_items", "Panel_item", items, showItem);
    // The last gift has no successor, so the text is cleared.
    setText("Text_price", giftLevel < kLastGiftLevel
                              ? "下一份：" + std::to_string(giftLevel + 1) + "级礼包"
                              : "");
    setActionButton("确定", [this] { removeSelf(); });
  }

  // chosenAmount_ is written by the callbacks of the sliders and stays 0 for items without one.
  int itemId_ = 0, chosenAmount_ = 0;
  std::string itemName_;
};

}  // namespace

REGISTER_VIEW(ItemView);
