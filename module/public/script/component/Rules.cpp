#include "module/public/script/component/Rules.h"

#include "engine/draw/Label.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "module/public/script/component/Motions.h"
#include "module/public/script/utils/Cue.h"

void fillRules(Node& box, const std::vector<std::string>& lines, std::string_view title) {
  box.child<Label>("Panel_view/Text_title").setText(title);
  auto& list = box.child<ListView>("Panel_view/ListView_rules");
  list.setTemplate(list.child("Text_rule"));
  for (size_t i = 0; i < lines.size(); ++i) {
    if (lines[i].empty()) continue;
    dynamic_cast<Label&>(list.pushTemplate()).setText(std::to_string(i + 1) + "、" + lines[i]);
  }
  popIn(box.child("Panel_view"));
}

void showRules(const std::vector<std::string>& lines, std::string_view title) {
  Scene* scene = director().getRunningScene();
  if (lines.empty() || !scene) return;
  constexpr int kOrder = 995;
  Node& box = scene->addChild(loadLayout("public/res/Rules.csb"), kOrder, "Rules");
  fillRules(box, lines, title);
  box.child<Button>("Panel_view/Button_close").onClick = [&box] {
    playCue(Cue::Close);
    box.removeFromParent();
  };
}
