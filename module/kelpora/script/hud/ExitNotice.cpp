#include "module/kelpora/script/hud/ExitNotice.h"

#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "module/public/script/mvc/Parts.h"

void ExitNotice::say(const std::string& text) {
  constexpr int kOverPopups = 11;
  if (text.empty()) {
    if (shown_) shown_->removeFromParent();
    return;
  }
  if (!shown_) {
    Scene& scene = *director().getRunningScene();
    Node& notice = scene.addChild(loadLayout("kelpora/res/hud/Idle.csb"), kOverPopups);
    notice.setPositionY((scene.getContentSize().height - 720) / 2);
    shown_ = &notice;
  }
  Parts(*shown_.get()).setText("Text_idle", text);
}
