#include "module/sdk/ui/VQDialog.h"

#include "engine/ui/Control.h"
#include "module/sdk/ui/VQButton.h"

namespace {

constexpr float kWidth = 640, kButtonHeight = 54, kGap = 10;

VQViewGroup& section(VQViewGroup& body) {
  auto& section = body.addView(make<VQViewGroup>());
  section.setLayoutParams({});
  return section;
}

}  // namespace

VQDialog::VQDialog(Params params)
    : VQDialogBase(std::move(params)),
      body_(addView(make<VQViewGroup>())),
      title_(section(body_)),
      content_(section(body_)),
      buttons_(section(body_)) {
  body_.setAnchorPoint({0.5f, 0.5f});
  body_.setPosition(getContentSize().width / 2, getContentSize().height / 2);
  body_.setFill({16, 52, 84, 240});
  body_.setLayout(VQLayout::LinearVertical);
  buttons_.setLayout(VQLayout::LinearHorizontal);
}

void VQDialog::setTitle(std::string_view text) {
  fill(title_, make<VQLabel>(VQLabel::Params{.text = text, .viewSize = {kWidth, 0}}));
}

void VQDialog::setContent(std::string_view text) {
  fill(content_, make<VQLabel>(VQLabel::Params{.text = text, .viewSize = {kWidth, 0}}));
}

void VQDialog::setContentView(Ref<Node> view) { fill(content_, std::move(view)); }

void VQDialog::addButton(std::string_view text, std::function<void()> act) {
  auto& button = buttons_.addView(make<VQButton>(VQButton::Params{
      .images = {.normal = "img/ui/btn_default_normal.9.png",
                 .highlight = "img/ui/btn_default_pressed.9.png",
                 .disable = "img/ui/btn_default_normal_disable.9.png",
                 .scale9 = true},
      .text = text,
  }));
  button.setLayoutParams({.marginLeft = kGap});
  button.setOnClickListener([this, act = std::move(act)] {
    tell(act);
    dismiss();
  });
  const auto count = float(buttons_.getChildren().size());
  for (auto& each : buttons_.getChildren())
    each->setContentSize({(kWidth - (count + 1) * kGap) / count, kButtonHeight});
  buttons_.setContentSize({kWidth, kButtonHeight});
  arrange();
}

void VQDialog::addCloseButton() {
  close_ = make<VQButton>(VQButton::Params{
      .images = {.normal = "img/ui/close_btn_n.png", .highlight = "img/ui/close_btn_d.png"}});
  close_->setAnchorPoint({1, 1});
  close_->setOnClickListener([this] { dismiss(true); });
  body_.addView(close_);
  arrange();
}

void VQDialog::fill(VQViewGroup& section, Ref<Node> content) {
  section.removeAllChildren();
  section.setContentSize(content->getContentSize());
  content->setAnchorPoint({});
  content->setPosition(0, 0);
  section.addChild(std::move(content));
  arrange();
}

void VQDialog::arrange() {
  const float height = title_.getContentSize().height + content_.getContentSize().height +
                       buttons_.getContentSize().height;
  body_.setContentSize({kWidth, height});
  if (close_) close_->setPosition(kWidth, height);
}
