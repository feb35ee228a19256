/*
 * Fills four pages with controls of the engine: rich text, simple input controls, lists and pages,
 * and a prize wheel. The functions look up nodes by path, give them content and, except for the
 * rich text, attach handlers that report through showEvent or change a label. The handlers run
 * after the function has returned, so they refer to nodes and copy plain values such as a row
 * number. They are valid only as long as those nodes exist.
 */
#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/ui/Widgets.h"
#include "test/gallery/Gallery.h"

void fillTexts(Node& page) {
  const RichText::Style plain{.fontSize = 22}, gold{{255, 215, 94}, 30, {90, 45, 0}, 2};
  auto& text = page.child<RichText>("Panel_rich/Rich");
  text.addText("恭喜玩家 ", plain);
  text.addText("海底小霸王", gold);
  text.addText(" 在深海宝藏中捕获了 ", plain);
  text.addPicture("fish_1.png", {64, 40});
  text.addText(" 黄金鲨鱼，获得 ", plain);
  text.addPicture("coin.png", {30, 30});
  text.addText("1,888,000", gold);
  text.addText(" 金币！\n换行以后继续，字号和颜色可以", plain);
  text.addText("随时", {{168, 240, 76}, 34});
  text.addText("改变。", plain);

  auto& centred = page.child<RichText>("Panel_rich/Rich_center");
  centred.setAlign(Align::Center);
  centred.addText("居中的富文本\n", gold);
  auto button = make<Button>("common/btn_blue.png");
  button->setText("按钮也行");
  centred.addText("中间可以放", plain);
  centred.addNode(button);
}

void fillWidgets(Node& page) {
  auto& buttons = page.child("Panel_buttons");
  // Only direct children get a handler here, and those that are neither a button nor a check box
  // are passed over. The event shows the name of the node, so a new button in the layout needs no
  // code.
  for (auto& child : buttons.getChildren())
    if (auto* button = dynamic_cast<Button*>(child.get()))
      button->onClick = [button] { showEvent(button->getName()); };
    else if (auto* box = dynamic_cast<CheckBox*>(child.get()))
      box->onChange = [box](bool isOn) { showEvent(box->getName() + (isOn ? " on" : " off")); };

  auto& volume = buttons.child<Label>("Text_volume");
  buttons.child<Slider>("Slider_volume").onChange = [&volume](float percent) {
    volume.setText(textf("%.0f", percent));
  };
  auto& name = page.child<TextField>("Panel_fields/TextField_name");
  name.onChange = [&name] { showEvent(name.getText()); };
}

void fillViews(Node& page) {
  auto& mails = page.child<ListView>("Panel_list/ListView_mails");
  mails.setTemplate(mails.row(0));
  for (int i = 1; i <= 20; ++i) {
    auto& row = mails.pushTemplateCopy();
    row.child<Label>("Text_name").setText(textf("第 %d 封邮件", i));
    row.child<Label>("Text_time").setText(textf("%d 分钟前", i * 7));
    // Rows 3, 6, 9 and so on up to 18 show the fish, the others the coin.
    row.child<Sprite>("Image_icon").setPicture(i % 3 ? "coin.png" : "fish_1.png");
    auto& claimButton = row.child<Button>("Button_get");
    // The number is copied because the loop variable is gone when the button is clicked.
    claimButton.onClick = [&claimButton, i] {
      claimButton.setEnabled(false);
      claimButton.setText("已领取");
      showEvent(textf("领取 %d", i));
    };
  }
  mails.onSelect = [](size_t row) { showEvent(textf("选中 %zu", row + 1)); };

  auto& pages = page.child<PageView>("Panel_pages/PageView_adverts");
  auto& number = page.child<Label>("Panel_pages/Text_page");
  pages.onTurn = [&](size_t index) {
    number.setText(textf("%zu / %zu", index + 1, pages.count()));
  };

  std::string rules;
  for (int i = 1; i <= 12; ++i)
    rules += textf("%d. 本活动期间，捕获指定的鱼即可获得积分，积分可以兑换奖励。\n", i);
  page.child<Label>("Panel_scroll/ScrollView_text/Text_long").setText(rules);
}

// The wheel makes some turns at full speed, then slows down and stops at the field that was won.
void fillWheel(Node& page) {
  constexpr int kWonField = 5;  // of eight fields
  page.child("Image_light").runAction(repeatForever(rotateBy(8, 360)));
  page.child<Button>("Panel_prize/Button_turn").onClick = [&page] {
    auto& button = page.child<Button>("Panel_prize/Button_turn");
    // Stays disabled until the call at the end of the sequence, so a second click can't start
    // another turn meanwhile.
    button.setEnabled(false);
    // The target is 5 * 360 - 5 * 45 = 1575 degrees, which is four full turns and 135 degrees.
    // That is 225 degrees, or five fields of 45, short of the fifth turn.
    page.child("Image_wheel")
        .runAction(sequence(ease(Ease::Out, rotateTo(4, 5 * 360 - kWonField * 45), 3),
                            call([&page, &button] {
                              button.setEnabled(true);
                              page.child<Label>("Panel_prize/Text_gold").setText("600");
                              page.child<Label>("Panel_prize/Text_prize").setText("恭喜获得");
                            })));
  };
}
