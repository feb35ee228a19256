/*
 * Builds a centred panel on top of the base dialog, with a row of buttons at the bottom, the
 * message above it and the title at the top. The message is made first, since its height decides
 * where the title goes and how high the panel is. Each button runs its function and then dismisses
 * the dialog.
 */
#include "module/sdk/ui/VQDialog.h"

#include "engine/ui/Control.h"
#include "module/sdk/ui/VQButton.h"

VQDialog::VQDialog(std::string_view title, std::string_view message,
                   const std::vector<Button>& buttons, Params params)
    : VQDialogBase(std::move(params)) {
  setCanceledOnTouchOutside(false);
  constexpr float kWidth = 640, kTitleHeight = 30, kButtonHeight = 54, kGap = 10,
                  kTextWidth = kWidth - 2 * kGap;
  const auto messageLabel =
      make<VQLabel>(VQLabel::Params{.text = message, .viewSize = {kTextWidth, 0}});
  // A message 100 high puts the title at 154 and makes the panel 184 high.
  const float titleY = kButtonHeight + messageLabel->getContentSize().height;
  auto& panel = addView(make<VQViewGroup>(Size{kWidth, titleY + kTitleHeight}));
  panel.setFill({16, 52, 84, 240});
  panel.setAnchorPoint({0.5f, 0.5f});
  panel.setPosition(getContentSize().width / 2, getContentSize().height / 2);
  panel.addView(messageLabel).setPosition(kGap, kButtonHeight);
  panel
      .addView(
          make<VQLabel>(VQLabel::Params{.text = title, .viewSize = {kTextWidth, kTitleHeight}}))
      .setPosition(kGap, titleY);

  const auto buttonCount = float(buttons.size());
  // The buttons share the width left by the gaps around them: two are (640 - 30) / 2 = 305 wide
  // and start at 10 and 325.
  const Size buttonSize{(kWidth - (buttonCount + 1) * kGap) / buttonCount, kButtonHeight};
  float x = kGap;
  for (const auto& [caption, onClick] : buttons) {
    auto& button = panel.addView(
        make<VQButton>(VQButton::Params{.images = {.normal = "img/ui/btn_default_normal.9.png",
                                                   .highlight = "img/ui/btn_default_pressed.9.png",
                                                   .scale9 = true},
                                        .viewSize = buttonSize,
                                        .text = caption}));
    button.setPosition(x, 0);
    // Copies the function, because the list of buttons belongs to the caller and may be gone by
    // the time of the tap.
    button.setOnClickListener([this, onClick = onClick] {
      callIfSet(onClick);
      dismiss();
    });
    x += buttonSize.width + kGap;
  }
}
