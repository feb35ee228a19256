#include "module/hall2/script/views/hall/GameItemView.h"

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layout.h"
#include "engine/ui/Progress.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/ServerConfigManager.h"

namespace {

using Status = GameItemManager::GameStatus;

constexpr const char* kAtFoot[] = {"Image_name",     "Text_name",      "Image_not_open",
                                   "Image_maintain", "Image_download", "Image_update",
                                   "Node_normal",    "Node_download",  "Text_desc"};
constexpr const char* kStatus[] = {"Node_normal", "Image_not_open", "Image_download",
                                   "Image_update", "Image_maintain"};

}  // namespace

GameItemView::GameItemView(const Value& game, Size itemSize, int style) : manager_(game) {
  root_ = &addChild(loadLayout("hall2/res/main/GameItem.csb"));
  fill(itemSize, style);
  refreshDownloadStatus();
  part("Panel_art/Image_shine")
      .runAction(repeatForever(sequence(wait(3.5), moveBy(1, {900, 0}), moveBy(0, {-900, 0}))));
  click("Button_1", SoundCue::Open, [this] { onIcon(); });
}

// The picture is cut to this size. Most of what is too much is cut off below, where the name is.
void GameItemView::fill(Size itemSize, int style) {
  constexpr int kNew = 1, kHot = 2;
  setContentSize(itemSize);
  const float border = part("Panel_art").getPositionX();
  const Size inside{itemSize.width - 2 * border, itemSize.height - 2 * border};
  part("Button_1").setContentSize(itemSize);
  part("Panel_art").setContentSize(inside);
  Node& art = part("Panel_art/Image_1");
  const float above = 0.2f * (art.getContentSize().height - inside.height);
  art.setPosition(inside.width / 2, inside.height + above);
  for (const char* centred : kAtFoot) part(centred).setPositionX(itemSize.width / 2);
  part("Image_new").setPositionY(itemSize.height);

  const int64_t tag = manager_.game["tag"].toInt();
  setPicture("Panel_art/Image_1", manager_.getIconLocal());
  setPicture("Button_1", textf("hall2/res/main/icon-dk%d.png", style));
  showName(std::min(1.f, itemSize.height / 230));
  setShown("Image_new", tag == kNew || tag == kHot);
  setPicture("Image_new", tag == kNew ? "hall2/res/main/jb-zx.png" : "hall2/res/main/jb-rm.png");
}

// Shows the name as a picture if it exists, otherwise the server's name as text.
void GameItemView::showName(float scale) {
  const std::string picture = "hall2/res/icons/" + std::to_string(gameId()) + "_name.png";
  const bool isDrawn = pictures().has(picture);
  setShown("Image_name", isDrawn);
  setShown("Text_name", !isDrawn);
  for (const char* caption : {"Image_name", "Text_name"}) {
    part(caption).setScale(scale);
    part(caption).setPositionY(part(caption).getPositionY() * scale);
  }
  if (!isDrawn) return setText("Text_name", manager_.game["gameName"]);
  auto& name = part<Sprite>("Image_name");
  name.setPicture(picture);
  name.setContentSize(name.getPicture()->size);
}

void GameItemView::showOnly(std::string_view status) {
  for (const char* name : kStatus) setShown(name, name == status);
  setShown("Node_download", status == "Node_download");
}

void GameItemView::refreshDownloadStatus() {
  const Status status = manager_.checkStatus();
  showOnly(kStatus[int(status)]);
  setText("Node_normal/Text_count", manager_.game["gamePeople"].toText("0"));
  if (!serverConfig().isShowOnlinePeople()) setShown("Node_normal", false);
  setShown("Panel_art/Image_shine", status == Status::NORMAL);
}

void GameItemView::onIcon() {
  manager_.onIcon([this] { download(); });
}

void GameItemView::download() {
  // Starts again at 0 if the server has no archive with only the changes: then the full archive is
  // downloaded.
  const auto progress = [this](int percent) {
    setText("Text_desc", "");
    showOnly("Node_download");
    setText("Node_download/Text_progress", std::to_string(percent) + "%");
    part<LoadingBar>("Node_download/LoadingBar_down").setPercent(float(percent));
  };
  const auto end = [this](const char* text) {
    refreshDownloadStatus();
    if (*text) showOnly("");  // the text takes the place of the status
    setText("Text_desc", text);
  };
  end("");
  progress(0);
  manager_.downloadGame({progress,
                         [this, end](bool arrived) {
                           showOnly("");
                           if (arrived) return setText("Text_desc", "正在安装");
                           end("");
                           newTip("下载失败");
                         },
                         [end](bool installed) { end(installed ? "" : "下载失败"); }});
}
