// The rules of a feature. The arguments are {title, rule}, where "rule" is a list with one text for
// each line.
#include "engine/node/Label.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/component/Rules.h"

namespace {

struct PopupGameRule : ViewBase {
  PopupGameRule() : ViewBase("public/res/Rules.csb") {}

  void onCreate() override {
    std::vector<std::string> lines;
    for (const Value& line : arguments()["rule"]) lines.push_back(line.toText());
    const std::string title = arguments()["title"].toText(kRulesTitle);  // can also be a picture
    fillRules(*root_, lines, title.ends_with(".png") ? kRulesTitle : title);
  }
};
REGISTER_POPUP("popupGameRule", PopupGameRule);

// Nothing opens this yet: rules as a single text without numbered lines.
struct PopupRule : ViewBase {
  PopupRule() : ViewBase("public/res/Rules.csb") {}

  void onCreate() override {
    setText("Text_title", kRulesTitle);
    fillList(
        "ListView_rules", "Text_rule", Value::list({arguments()}),
        [](Row row, const Value& text) { dynamic_cast<Label&>(row.node).setText(text.toText()); });
  }
};
REGISTER_POPUP("Rule", PopupRule);

}  // namespace
