/*
 * Loads one layout, centres it and then switches its named parts. The list of lines takes the
 * place of the single text, and each button goes through setUpButton, which shows it and makes a
 * click close the dialog.
 */
#include "module/game/ui/dialog/AlertDialog.h"

#include "engine/layout/Layout.h"
#include "engine/ui/Button.h"

AlertDialog::AlertDialog(std::string_view title, std::string_view prompt, Params params)
    : VQDialogBase(std::move(params)) {
  root_ = &addView(loadLayout("game/res/AlertDialog.csb"));
  root_->setAnchorPoint({0.5f, 0.5f});
  root_->setPosition(getContentSize().width / 2, getContentSize().height / 2);
  setText("Text_title", title);
  setPrompt(prompt);
}

void AlertDialog::setMultiPrompt(const std::vector<std::string>& lines) {
  Value visibleLines = Value::list();
  for (const std::string& line : lines)
    if (!line.empty()) visibleLines.push(line);
  fillList("ListView_lines", "Text_line", visibleLines, [](Row row, const Value& line) {
    dynamic_cast<Label&>(row.node).setText(line.toText());
  });
  setShown("ListView_lines", true);
  setShown("Text_prompt", false);
}

void AlertDialog::setUpButton(const char* buttonName, std::string_view text,
                              std::function<void()> onClick) {
  auto& button = part<Button>(buttonName);
  button.setVisible(true);
  if (!text.empty()) button.setText(text);
  button.onClick = [this, onClick = std::move(onClick)] {
    // The button's function may drop the last other reference to the dialog. This one keeps it
    // alive until dismiss() has returned.
    const Ref<AlertDialog> self(this);
    callIfSet(onClick);
    self->dismiss();
  };
  // Checked after each setup, so either button may come first. With a layout 600 wide and buttons
  // 200 wide, the offset is 118 and the buttons go to 182 and 418.
  Node &firstButton = part("Button_1"), &secondButton = part("Button_2");
  if (!firstButton.isVisible() || !secondButton.isVisible()) return;
  const float middleX = root_->getContentSize().width / 2;
  const float buttonOffset = firstButton.getContentSize().width / 2 + 18;
  firstButton.setPositionX(middleX - buttonOffset);
  secondButton.setPositionX(middleX + buttonOffset);
}
