#include "module/hall2/script/component/Buttons.h"

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/ui/Button.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/component/Stock.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/SoundCue.h"
#include "module/sdk/pb/Ask.h"

namespace {

struct ColorStyle {
  const char* picturePrefix;
  Color outline;
};
constexpr ColorStyle kColorStyles[] = {{"btny", {122, 48, 0}},
                                       {"btng", {20, 96, 26}},
                                       {"btnb", {11, 60, 140}},
                                       {"btnr", {122, 18, 8}},
                                       {"btngray", {58, 68, 82}}};

// The pictures exist for three heights. The nearest one is distorted least.
int pictureNumber(float height) { return height < 50 ? 2 : height < 64 ? 3 : 5; }

void setUpButton(Button& button, ButtonColor color, const char* text,
                 std::function<void()> clicked) {
  setButtonColor(button, color);
  button.setText(text);
  button.setEnabled(bool(clicked));
  button.onClick = [clicked = std::move(clicked)] {
    playCue(SoundCue::Open);
    clicked();
  };
}

}  // namespace

void setButtonColor(Button& button, ButtonColor color) {
  const auto [picturePrefix, outline] = kColorStyles[int(color)];
  const Size size = button.getContentSize();
  const std::string picture =
      textf("public/common/%s%d", picturePrefix, pictureNumber(size.height));
  if (color == ButtonColor::Gray)
    button.setPictures(picture + ".png");
  else
    button.setPictures(picture + "-1.png", picture + "-2.png");
  button.caption().setOutline(outline, 3);
}

void disableFor(Control& button, double seconds) {
  constexpr int kActionTag = 666;
  button.stopActionByTag(kActionTag);
  button.setEnabled(false);
  button.runAction(sequence(wait(seconds), call([&button] { button.setEnabled(true); })),
                   kActionTag);
}

void setClaimButton(Button& button, AwardState state, std::function<void()> claim,
                    const ClaimTexts& texts) {
  switch (state) {
    case AwardState::NotReached:
      return setUpButton(button, ButtonColor::Gray, texts.notReached, {});
    case AwardState::Claimable:
      return setUpButton(button, ButtonColor::Yellow, texts.claimable, std::move(claim));
    case AwardState::Claimed:
      return setUpButton(button, ButtonColor::Gray, texts.claimed, {});
  }
}

void setPrice(Button& button, int growId, int64_t price) {
  constexpr std::string_view kPriceName = "price";
  const Size size = button.getContentSize();
  const float iconSize = size.height * 0.6f;
  if (Node* oldPicture = button.findChild(kPriceName)) oldPicture->removeFromParent();
  auto& picture = button.addChild(make<Sprite>(itemIcon(growId)), 0, kPriceName);
  picture.setContentSize({iconSize, iconSize});
  button.setText(amountText(price));
  const float halfWidth = (iconSize + button.caption().getContentSize().width) / 2;
  picture.setPosition(size.width / 2 - halfWidth + iconSize / 2, size.height * 0.54f);
  button.caption().setPositionX(size.width / 2 + iconSize / 2);
}

void setBuyButton(Button& button, int shopId, int64_t priceFen, bool isBought,
                  const BuyTexts& texts) {
  if (isBought) return setUpButton(button, ButtonColor::Gray, texts.bought, {});
  setUpButton(button, ButtonColor::Yellow,
              priceFen > 0 ? yuanText(priceFen, texts.price).c_str() : "购买",
              [shopId] { data().shop.payShopGoods(shopId); });
}

void setGoodsButton(Button& button, const Value& row) {
  for (const auto& [currency, growId] :
       {std::pair("diamond", Grow::DIAMOND), {"gold", Grow::GOLD}}) {
    const int64_t price = row[currency].toInt();
    if (price <= 0) continue;
    const Value request{
        {"id", row["shopId"]},
        {"num", 1},
        {"groupType", row.has("serverGroupType") ? row["serverGroupType"] : row["groupType"]}};
    // The request belongs to the scene: the button may be deleted before the reply, since each
    // purchase refills its list.
    setUpButton(button, ButtonColor::Yellow, "",
                [request] { ask(*director().getRunningScene(), "game_shop_buy", request); });
    return setPrice(button, growId, price);
  }
  setBuyButton(button, int(row["shopId"].toInt()), row["price"].toInt());
}

void GoodsFill::operator()(const Row& row, const Value& record, const BuyTexts& texts) const {
  Value goods = record;
  goods.setSchema(nullptr);  // no error if this kind of goods lacks a field
  const auto hasPart = [&](const char* name) { return !row.all(name).empty(); };
  const Value& name = goods.has("giftName") ? goods["giftName"] : goods["name"];
  const Value& fallbackName = data().csv.getGameShopByShopId(int(goods["shopId"].toInt()))["name"];
  if (hasPart("Text_name"))
    row.setText("Text_name", name ? name : fallbackName, row.node.getContentSize().width);
  if (hasPart("Panel_items"))
    row.fillPanel("Panel_items", "Panel_item", itemsOf(goods), showItem, 6);
  showStock(row, record, texts);
}
