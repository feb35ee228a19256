// The rules of a feature: {title, rule}, one text each line.
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/public/script/component/Rules.h"

namespace {

struct PopupGameRule : ViewBase {
  PopupGameRule() : ViewBase("public/res/Rules.csb") {}

  void onCreate() override {
    std::vector<std::string> lines;
    for (const Value& line : arguments()["rule"]) lines.push_back(line.toText());
    fillRules(*root_, lines, arguments()["title"].toText(kRulesTitle));
  }
};
REGISTER_POPUP("popupGameRule", PopupGameRule);

}  // namespace
