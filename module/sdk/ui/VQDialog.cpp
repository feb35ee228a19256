#include "module/sdk/ui/VQDialog.h"

#include "engine/ui/Control.h"
#include "module/sdk/ui/VQButton.h"

VQDialog::VQDialog(std::string_view title, std::string_view message,
                   const std::vector<Button>& buttons, Params params)
    : VQDialogBase(std::move(params)) {
  constexpr float kWidth = 640, kTitle = 30, kBar = 54, kGap = 10, kText = kWidth - 2 * kGap;
  const auto text = make<VQLabel>(VQLabel::Params{.text = message, .viewSize = {kText, 0}});
  const float top = kBar + text->getContentSize().height;
  auto& body = addView(make<VQViewGroup>(Size{kWidth, top + kTitle}));
  body.setFill({16, 52, 84, 240});
  body.setAnchorPoint({0.5f, 0.5f});
  body.setPosition(getContentSize().width / 2, getContentSize().height / 2);
  body.addView(text).setPosition(kGap, kBar);
  body.addView(make<VQLabel>(VQLabel::Params{.text = title, .viewSize = {kText, kTitle}}))
      .setPosition(kGap, top);

  const auto count = float(buttons.size());
  const Size size{(kWidth - (count + 1) * kGap) / count, kBar};
  float x = kGap;
  for (const auto& [name, act] : buttons) {
    auto& button = body.addView(
        make<VQButton>(VQButton::Params{.images = {.normal = "img/ui/btn_default_normal.9.png",
                                                   .highlight = "img/ui/btn_default_pressed.9.png",
                                                   .scale9 = true},
                                        .viewSize = size,
                                        .text = name}));
    button.setPosition(x, 0);
    button.setOnClickListener([this, act = act] {
      callIfSet(act);
      dismiss();
    });
    x += size.width + kGap;
  }
}
