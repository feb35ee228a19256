/*
 * Opens a window over the running scene and fills its list with numbered rules. showRules()
 * handles the window and the ways to close it; fillRules() only writes the text, so it also serves
 * another window that has the same children in Panel_view.
 */
#include "module/public/script/component/Rules.h"

#include "engine/layout/Layout.h"
#include "engine/node/Label.h"
#include "engine/scene/Director.h"
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "module/public/script/utils/BoxKeys.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/SoundCue.h"

void fillRules(Node& window, const std::vector<std::string>& lines, std::string_view title) {
  window.child<Label>("Panel_view/Text_title").setText(title);
  auto& list = window.child<ListView>("Panel_view/ListView_rules");
  list.setTemplate(list.child("Text_rule"));
  size_t ruleNumber = 0;
  for (const std::string& line : lines) {
    const bool isHeading = line.ends_with("：");
    // The number runs on across headings. An empty line takes a number without being shown: "A",
    // "", "B" become 1 and 3.
    if (!isHeading) ++ruleNumber;
    if (line.empty()) continue;
    dynamic_cast<Label&>(list.pushTemplateCopy())
        .setText(isHeading ? line : std::to_string(ruleNumber) + "、" + line);
  }
}

void showRules(const std::vector<std::string>& lines, std::string_view title, MaskTap maskTap) {
  Scene* scene = director().getRunningScene();
  // Without lines or a running scene, no window opens.
  if (lines.empty() || !scene) return;
  constexpr int kWindowZOrder = 995;
  Node& window = scene->addChild(loadLayout("public/res/Rules.csb"), kWindowZOrder, "Rules");
  fillRules(window, lines, title);
  auto& closeButton = window.child<Button>("Panel_view/Button_close");
  closeButton.onClick = [&window] {
    playCue(SoundCue::Close);
    window.removeFromParent();
  };
  // The mask and the keys reuse the button's way to close, so onClick must be set before this.
  if (maskTap == MaskTap::Closes)
    onTap(window.child("Panel_mask"), ignoreDoubleTap(closeButton.onClick));
  listenForKeys(window, closeButton, closeButton);
}
