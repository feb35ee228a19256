/*
 * Creates the notice on the first non-empty text, reuses it for later texts and removes it on an
 * empty one; the vertical offset centres a 720-point layout, so a scene 800 high moves it up by
 * 40.
 */
#include "module/kelpora/script/hud/ExitNotice.h"

#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "module/public/script/mvc/Parts.h"

void ExitNotice::setText(const std::string& text) {
  constexpr int kNoticeZOrder = 11;
  if (text.empty()) {
    if (notice_) notice_->removeFromParent();
    return;
  }
  if (!notice_) {
    Scene& scene = *director().getRunningScene();
    Node& notice = scene.addChild(loadLayout("kelpora/res/hud/Idle.csb"), kNoticeZOrder);
    notice.setPositionY((scene.getContentSize().height - 720) / 2);
    notice_ = &notice;
  }
  Parts(*notice_.get()).setText("Text_idle", text);
}
