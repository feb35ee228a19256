#include "module/hall2/script/component/Buttons.h"

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Button.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/Cue.h"

namespace {

struct Look {
  const char* name;
  Color outline;
};
constexpr Look kLooks[] = {{"btny", {184, 88, 0}},
                           {"btng", {3, 129, 0}},
                           {"btnb", {0, 94, 191}},
                           {"btnr", {191, 27, 10}},
                           {"btngray", {103, 103, 103}}};

// The pictures are drawn in three heights; the nearest one keeps its shape best.
int pictureSize(float height) { return height < 50 ? 2 : height < 64 ? 3 : 5; }

void dress(Button& button, ButtonColor color, const char* text, std::function<void()> act) {
  setButtonColor(button, color);
  button.setText(text);
  button.setEnabled(bool(act));
  button.onClick = [act = std::move(act)] {
    playCue(Cue::Click);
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
  button.caption().setOutline(outline, 1);
}

void coolDown(Control& button, double seconds) {
  constexpr int kTag = 666;
  button.stopActionByTag(kTag);
  button.setEnabled(false);
  button.runAction(sequence(wait(seconds), call([&button] { button.setEnabled(true); })), kTag);
}

void claimButton(Button& button, AwardState state, std::function<void()> claim,
                 const ClaimTexts& texts) {
  if (state == AwardState::Ready) return dress(button, ButtonColor::Yellow, texts.ready, claim);
  dress(button, ButtonColor::Gray, state == AwardState::Ahead ? texts.ahead : texts.taken, {});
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

void buyButton(Button& button, int shopId, int64_t fen, bool bought) {
  if (bought) return dress(button, ButtonColor::Gray, "已购买", {});
  dress(button, ButtonColor::Yellow, yuanText(fen).c_str(),
        [shopId] { data().shop.payShopGoods(shopId); });
}
