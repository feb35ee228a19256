/*
 * Styles buttons and turns them into buttons for claiming, paying or buying. setUpButton() sets
 * colour, text, enabled state and handler together, so a button that is filled again keeps nothing
 * from its previous state. Goods priced in diamonds or gold are requested from the server, others
 * go through setBuyButton() to payShopGoods(). setPrice() writes the caption and adds an icon, so
 * it has to follow setUpButton(), which replaces the text.
 */
#include "module/hall2/script/component/Buttons.h"

#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/ui/Button.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/component/Stock.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/SoundCue.h"
#include "module/sdk/pb/Ask.h"

namespace {

// The colour of a button's caption outline goes with the pictures of that colour.
struct ColorStyle {
  const char* picturePrefix;
  Color outlineColor;
};
// Indexed by ButtonColor, so the rows must keep the order of the enum, and a new colour needs a
// row at the same position.
constexpr ColorStyle kColorStyles[] = {{"btny", {122, 48, 0}},
                                       {"btng", {20, 96, 26}},
                                       {"btnb", {11, 60, 140}},
                                       {"btnr", {122, 18, 8}},
                                       {"btngray", {58, 68, 82}}};

// The pictures exist for three heights. The nearest one is distorted least.
int pictureNumber(float height) { return height < 50 ? 2 : height < 64 ? 3 : 5; }

// An empty handler means that the button is disabled, so callers express "can't be tapped" by
// passing {}.
void setUpButton(Button& button, ButtonColor color, const char* text,
                 std::function<void()> clickHandler) {
  setButtonColor(button, color);
  button.setText(text);
  // Must come before the handler is moved into onClick, because a moved-from function no longer
  // tells whether it was set.
  button.setEnabled(bool(clickHandler));
  button.onClick = [clickHandler = std::move(clickHandler)] {
    playCue(SoundCue::Open);
    clickHandler();
  };
}

}  // namespace

void setButtonColor(Button& button, ButtonColor color) {
  const auto [picturePrefix, outlineColor] = kColorStyles[int(color)];
  const Size size = button.getContentSize();
  // A yellow button 60 high gets picture number 3, so the path is "public/common/btny3" and the
  // pictures are "btny3-1.png" and "btny3-2.png". Grey has a single picture without a suffix.
  const std::string pathWithoutEnding =
      textf("public/common/%s%d", picturePrefix, pictureNumber(size.height));
  if (color == ButtonColor::Gray)
    button.setPictures(pathWithoutEnding + ".png");
  else
    button.setPictures(pathWithoutEnding + "-1.png", pathWithoutEnding + "-2.png");
  button.caption().setOutline(outlineColor, 3);
}

void disableFor(Control& button, double seconds) {
  constexpr int kEnableActionTag = 666;
  // Restarts the waiting time on a repeated call. Otherwise the action of the first call would
  // enable the button too early.
  button.stopActionByTag(kEnableActionTag);
  button.setEnabled(false);
  button.runAction(sequence(wait(seconds), call([&button] { button.setEnabled(true); })),
                   kEnableActionTag);
}

void setClaimButton(Button& button, AwardState state, std::function<void()> claim,
                    const ClaimTexts& texts) {
  switch (state) {
    case AwardState::NotReached:
      return setUpButton(button, ButtonColor::Gray, texts.notReached, {});
    case AwardState::Claimable:
      // The one state that passes on `claim`. The other two pass no handler, which disables the
      // button.
      return setUpButton(button, ButtonColor::Yellow, texts.claimable, std::move(claim));
    case AwardState::Claimed:
      return setUpButton(button, ButtonColor::Gray, texts.claimed, {});
  }
}

void setPrice(Button& button, int growId, int64_t price) {
  constexpr std::string_view kPriceIconName = "price";
  const Size size = button.getContentSize();
  const float iconSize = size.height * 0.6f;
  // The button may already show a price, so the old icon is found by its name and removed before a
  // new one is added.
  if (Node* previousIcon = button.findChild(kPriceIconName)) previousIcon->removeFromParent();
  auto& priceIcon = button.addChild(make<Sprite>(itemIconPath(growId)), 0, kPriceIconName);
  priceIcon.setContentSize({iconSize, iconSize});
  button.setText(amountText(price));
  // Centres the icon and the text as one block. On a button 160 wide and 60 high the icon is 36
  // wide; with a text of 64 the half width is 50, so the icon's centre is at 48 and the text's at
  // 98. The text must be set before, since its width is measured here.
  const float halfContentWidth = (iconSize + button.caption().getContentSize().width) / 2;
  priceIcon.setPosition(size.width / 2 - halfContentWidth + iconSize / 2, size.height * 0.54f);
  button.caption().setPositionX(size.width / 2 + iconSize / 2);
}

void setBuyButton(Button& button, int shopId, int64_t priceFen, bool isBought,
                  const BuyTexts& texts) {
  if (isBought) return setUpButton(button, ButtonColor::Gray, texts.bought, {});
  // 600 fen are shown as "6元". Without a price the caption is just "购买", and the tap still goes to
  // payShopGoods().
  setUpButton(button, ButtonColor::Yellow,
              priceFen > 0 ? yuanText(priceFen, texts.priceSuffix).c_str() : "购买",
              [shopId] { payShopGoods(shopId); });
}

void setGoodsButton(Button& button, const Value& shopGoods) {
  // The first positive price wins, so goods with both prices are sold for diamonds. If neither is
  // positive, the loop ends and the goods are sold for money.
  for (const auto& [priceField, currencyId] :
       {std::pair("diamond", Grow::DIAMOND), {"gold", Grow::GOLD}}) {
    const int64_t price = shopGoods[priceField].toInt();
    if (price <= 0) continue;
    // Built now and captured by value, so the tap doesn't depend on `shopGoods` still existing.
    const Value request{
        {"id", shopGoods["shopId"]},
        {"num", 1},
        {"groupType",
         shopGoods.has("serverGroupType") ? shopGoods["serverGroupType"] : shopGoods["groupType"]}};
    // The request belongs to the scene: the button may be deleted before the reply, since each
    // purchase refills its list.
    setUpButton(button, ButtonColor::Yellow, "",
                [request] { askServer(*director().getRunningScene(), "game_shop_buy", request); });
    return setPrice(button, currencyId, price);
  }
  setBuyButton(button, int(shopGoods["shopId"].toInt()), shopGoods["price"].toInt());
}

void ShowGoodsFunction::operator()(const Row& row, const Value& goodsRecord,
                                   const BuyTexts& texts) const {
  // Works on a copy, because the schema is removed from it. The unchanged record goes to
  // showLimitAndBuyButton() below.
  Value goods = goodsRecord;
  goods.setSchema(nullptr);  // no error if this kind of goods lacks a field
  // Rows may lack some of these nodes, so each part is looked for before it is filled.
  const auto hasPart = [&](const char* name) { return !row.findAll(name).empty(); };
  const Value& name = goods.has("giftName") ? goods["giftName"] : goods["name"];
  // The name is taken from "giftName", else from "name", and if that is empty, from the shop table
  // by the goods' shopId.
  const Value& fallbackName = data().csv.getGameShopByShopId(int(goods["shopId"].toInt()))["name"];
  if (hasPart("Text_name"))
    row.setText("Text_name", name ? name : fallbackName, row.node.getContentSize().width);
  if (hasPart("Panel_items"))
    row.fillPanel("Panel_items", "Panel_item", itemsOf(goods), showItem, 6);
  showLimitAndBuyButton(row, goodsRecord, texts);
}
