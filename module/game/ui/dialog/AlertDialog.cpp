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
  Value shown = Value::list();
  for (const std::string& line : lines)
    if (!line.empty()) shown.push(line);
  fillList("ListView_lines", "Text_line", shown, [](Row row, const Value& line) {
    dynamic_cast<Label&>(row.node).setText(line.toText());
  });
  setShown("ListView_lines", true);
  setShown("Text_prompt", false);
}

void AlertDialog::set(const char* name, std::string_view text, std::function<void()> act) {
  auto& button = part<Button>(name);
  button.setVisible(true);
  if (!text.empty()) button.setText(text);
  button.onClick = [this, act = std::move(act)] {
    const Ref<AlertDialog> open(this);
    callIfSet(act);
    open->dismiss();
  };
  Node &first = part("Button_1"), &second = part("Button_2");
  if (!first.isVisible() || !second.isVisible()) return;
  const float middle = root_->getContentSize().width / 2;
  const float aside = first.getContentSize().width / 2 + 18;
  first.setPositionX(middle - aside);
  second.setPositionX(middle + aside);
}
