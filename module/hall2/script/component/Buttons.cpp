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

struct Look {
  const char* name;
  Color outline;
};
constexpr Look kLooks[] = {{"btny", {122, 48, 0}},
                           {"btng", {20, 96, 26}},
                           {"btnb", {11, 60, 140}},
                           {"btnr", {122, 18, 8}},
                           {"btngray", {58, 68, 82}}};

// The pictures exist for three heights. The nearest one is distorted least.
int pictureSize(float height) { return height < 50 ? 2 : height < 64 ? 3 : 5; }

void dress(Button& button, ButtonColor color, const char* text, std::function<void()> act) {
  setButtonColor(button, color);
  button.setText(text);
  button.setEnabled(bool(act));
  button.onClick = [act = std::move(act)] {
    playCue(SoundCue::Open);
    act();
  };
}

}  // namespace

void setButtonColor(Button& button, ButtonColor color) {
  const auto [name, outline] = kLooks[int(color)];
  const Size size = button.getContentSize();
  const std::string picture = textf("public/common/%s%d", name, pictureSize(size.height));
  if (color == ButtonColor::Gray)
    button.setPictures(picture + ".png");
  else
    button.setPictures(picture + "-1.png", picture + "-2.png");
  button.caption().setOutline(outline, 3);
}

void disableFor(Control& button, double seconds) {
  constexpr int kTag = 666;
  button.stopActionByTag(kTag);
  button.setEnabled(false);
  button.runAction(sequence(wait(seconds), call([&button] { button.setEnabled(true); })), kTag);
}

void claimButton(Button& button, AwardState state, std::function<void()> claim,
                 const ClaimTexts& texts) {
  switch (state) {
    case AwardState::NotReached:
      return dress(button, ButtonColor::Gray, texts.notReached, {});
    case AwardState::Claimable:
      return dress(button, ButtonColor::Yellow, texts.claimable, std::move(claim));
    case AwardState::Claimed:
      return dress(button, ButtonColor::Gray, texts.claimed, {});
  }
}

void setPrice(Button& button, int growId, int64_t price) {
  constexpr std::string_view kName = "price";
  const Size size = button.getContentSize();
  const float icon = size.height * 0.6f;
  if (Node* before = button.findChild(kName)) before->removeFromParent();
  auto& picture = button.addChild(make<Sprite>(itemIcon(growId)), 0, kName);
  picture.setContentSize({icon, icon});
  button.setText(amountText(price));
  const float half = (icon + button.caption().getContentSize().width) / 2;
  picture.setPosition(size.width / 2 - half + icon / 2, size.height * 0.54f);
  button.caption().setPositionX(size.width / 2 + icon / 2);
}

void buyButton(Button& button, int shopId, int64_t fen, bool bought, const BuyTexts& texts) {
  if (bought) return dress(button, ButtonColor::Gray, texts.bought, {});
  dress(button, ButtonColor::Yellow, fen > 0 ? yuanText(fen, texts.price).c_str() : "购买",
        [shopId] { data().shop.payShopGoods(shopId); });
}

void shopButton(Button& button, const Value& row) {
  for (const auto& [currency, growId] :
       {std::pair("diamond", Grow::DIAMOND), {"gold", Grow::GOLD}}) {
    const int64_t price = row[currency].toInt();
    if (price <= 0) continue;
    const Value order{
        {"id", row["shopId"]},
        {"num", 1},
        {"groupType", row.has("serverGroupType") ? row["serverGroupType"] : row["groupType"]}};
    // The request belongs to the scene: the button may be deleted before the reply, since each
    // purchase refills its list.
    dress(button, ButtonColor::Yellow, "",
          [order] { ask(*director().getRunningScene(), "game_shop_buy", order); });
    return setPrice(button, growId, price);
  }
  buyButton(button, int(row["shopId"].toInt()), row["price"].toInt());
}

void GoodsFill::operator()(const Row& row, const Value& given, const BuyTexts& texts) const {
  Value goods = given;
  goods.setSchema(nullptr);  // no error if this kind of goods lacks a field
  const auto has = [&](const char* name) { return !row.all(name).empty(); };
  const Value& name = goods.has("giftName") ? goods["giftName"] : goods["name"];
  const Value& known = data().csv.getGameShopByShopId(int(goods["shopId"].toInt()))["name"];
  if (has("Text_name"))
    row.setText("Text_name", name ? name : known, row.node.getContentSize().width);
  if (has("Panel_items")) row.fillPanel("Panel_items", "Panel_item", itemsOf(goods), showItem, 6);
  showStock(row, given, texts);
}
