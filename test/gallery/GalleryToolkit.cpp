/*
 * Shows the controls of the SDK's own toolkit, created in code with parameter structs instead of
 * being taken from a layout. Each helper adds one kind of control at fixed positions: rows from
 * the top down on the left, and the scroll view on the right from x = 820. A control that gets
 * wider or moves must therefore be checked against its neighbours by hand. Clicks and changes are
 * reported through showEvent.
 */
#include "engine/core/Text.h"
#include "engine/scene/Director.h"
#include "module/sdk/ui/VQButton.h"
#include "module/sdk/ui/VQDialog.h"
#include "module/sdk/ui/VQImage.h"
#include "module/sdk/ui/VQRadioGroup.h"
#include "module/sdk/ui/VQScrollView.h"
#include "module/sdk/ui/VQToast.h"
#include "test/gallery/Gallery.h"

namespace {

constexpr VQButton::Images kBlue{.normal = "common/btn_blue.png", .scale9 = true};

VQButton& addButton(Node& page, Vec2 position, const VQButton::Params& params,
                    std::function<void()> clicked) {
  // The text also becomes the name of the node, by which it can be found.
  auto& button = page.addChild(make<VQButton>(params), 0, params.text);
  button.setPosition(position);
  button.setOnClickListener(std::move(clicked));
  return button;
}

void addButtons(Node& page) {
  const struct {
    std::string_view name;
    VQButton::Images images;
  } kinds[] = {
      {"一张图", kBlue},
      {"三张图",
       {"public/common/btng3-1.png", "public/common/btng3-2.png", "public/common/btngray3.png"}},
      {"没有图", {}},
      {"禁用", kBlue},
  };
  float x = 0;
  for (auto& [name, images] : kinds) {
    // The name is copied into a string, which showEvent takes; a string_view doesn't convert to
    // one by itself. The last kind looks like the first but is disabled, and it is recognised by
    // its name, so both texts must stay equal.
    addButton(page, {x, 500}, {.images = images, .viewSize = {170, 60}, .text = name},
              [name = std::string(name)] { showEvent(name); })
        .setEnable(name != "禁用");
    x += 190;
  }
}

void addBoxes(Node& page) {
  const VQCheckBox::Images images{.on = "box_on.png", .off = "common/check.png"};
  auto& remind = page.addChild(
      make<VQCheckBox>(VQCheckBox::Params{images, {.text = "不再提示", .fontSize = 22}}), 0,
      "remind");
  remind.setLabelOffset(10);
  remind.setPosition(0, 410);
  remind.setOnCheckedChangeListener([&] { showEvent(remind.isSelected() ? "不再提示" : "提示"); });

  auto& group = page.addChild(make<VQRadioGroup>());
  for (int id = 1; id <= 3; ++id) {
    const std::string text = textf("选项 %d", id);
    auto& box = group.addBox(
        make<VQCheckBox>(VQCheckBox::Params{images, {.text = text, .fontSize = 22}}), id);
    box.setName(textf("option_%d", id));
    box.setLabelOffset(10);
    // The options start at x = 250, 440 and 630, to the right of the check box at 0.
    box.setPosition(60.f + 190 * float(id), 410);
  }
  // Selected before the listener is attached, so the initial choice shows no event.
  group.check(2);
  group.setOnCheckedChangeListener([](int id) { showEvent(textf("选项 %d", id)); });
}

void addTexts(Node& page) {
  // The cases differ in viewSize: none, so the label is as wide as its text; a fixed size, where
  // text that doesn't fit ends in an ellipsis; and a width with height 0, where the text wraps and
  // sets the height.
  const VQLabel::Params kinds[] = {
      {.text = "一行，和文字一样宽", .color = {255, 215, 94}},
      {.text = "放不下的文字以省略号结尾", .viewSize = {220, 30}},
      {.text = "给了宽度就换行，高度随文字而定", .fontSize = 20, .viewSize = {220, 0}},
  };
  float x = 0;
  for (auto& params : kinds) {
    page.addChild(make<VQLabel>(params)).setPosition(x, 330);
    x += 250;
  }
  auto& coin = page.addChild(make<VQImage>("coin.png"));
  coin.setPosition(50, 260);
  coin.setOnClickListener([] { showEvent("金币"); });
  auto& bar = page.addChild(make<VQImage>());
  bar.setScale9("common/bg_title.png", {500, 60});
  bar.setPosition(400, 260);
}

void addScrollView(Node& page) {
  auto& view = page.addChild(make<VQScrollView>(Size{400, 540}), 0, "scroll");
  view.setPosition(820, 20);
  // The height is exactly that of the rows: 15 * (70 + 10) = 1200. Change it together with their
  // number, height or margin. It exceeds the 540 of the view, so there is something to scroll.
  auto rows = make<VQViewGroup>(Size{400, 1200});
  rows->setLayout(VQLayout::LinearVertical);
  for (int i = 1; i <= 15; ++i) {
    const std::string text = textf("第 %d 行", i);
    auto& row = rows->addView(
        make<VQButton>(VQButton::Params{.images = kBlue, .viewSize = {400, 70}, .text = text}));
    row.setLayoutParams({.marginBottom = 10});
    row.setOnClickListener([text] { showEvent(text); });
  }
  view.setContentView(rows);
}

void addDialogs(Node& page) {
  const Size size{170, 60};
  addButton(page, {0, 120}, {.images = kBlue, .viewSize = size, .text = "对话框"}, [] {
    // Each click makes a new dialog and shows it on the scene that is running at that moment.
    make<VQDialog>(
        "标题", "按返回键也能关掉", std::vector<VQDialog::Button>{{"确认"}, {"取消"}},
        VQDialog::Params{.backKey = true, .onDismissListener = [] { showEvent("对话框关了"); }})
        ->show(*director().getRunningScene(), 10);
  });
  // The handler shares ownership, so the one toast object lives on after this function. It gets
  // three messages at once, the last long enough to wrap.
  auto toasts = std::make_shared<VQToast>();
  addButton(page, {190, 120}, {.images = kBlue, .viewSize = size, .text = "三条消息"}, [toasts] {
    for (auto* text : {"第一条消息", "第二条消息",
                       "最后一条消息比较长，所以它要换行，"
                       "而且还要再长一点，才真的会换到下一行去"})
      toasts->show(text);
  });
}

}  // namespace

void fillSdkControls(Node& page) {
  addButtons(page);
  addBoxes(page);
  addTexts(page);
  addScrollView(page);
  addDialogs(page);
}
