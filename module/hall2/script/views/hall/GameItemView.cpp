/*
 * Builds one game's tile from a layout, stretches it to the size its caller gives, and shows one
 * status node at a time. The layout is loaded first, because the later steps look up their nodes
 * in it by name. A tap goes to the manager, which gets download() as a function to call. The
 * progress and results of a download come back through callbacks, which switch the same nodes and
 * the text that takes their place.
 */
#include "module/hall2/script/views/hall/GameItemView.h"

#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Progress.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/ServerConfigManager.h"

namespace {

using Status = GameItemManager::GameStatus;

constexpr const char* kCentredNodes[] = {"Image_name",     "Text_name",      "Image_not_open",
                                         "Image_maintain", "Image_download", "Image_update",
                                         "Node_normal",    "Node_download",  "Text_desc"};
// refreshStatus() uses the numeric value of GameStatus as an index here, so the order must match
// that enum. A status that is added or moved there needs the same change here.
constexpr const char* kStatusNodes[] = {"Node_normal", "Image_not_open", "Image_download",
                                        "Image_update", "Image_maintain"};

}  // namespace

GameItemView::GameItemView(const Value& game, Size itemSize, int borderNumber) : manager_(game) {
  root_ = &addChild(loadLayout("hall2/res/main/GameItem.csb"));
  build(itemSize, borderNumber);
  refreshStatus();
  // The jump back takes no time and undoes the 900 exactly, so each round starts from the same
  // place.
  part("Panel_art/Image_shine")
      .runAction(repeatForever(sequence(wait(3.5), moveBy(1, {900, 0}), moveBy(0, {-900, 0}))));
  click("Button_1", SoundCue::Open, [this] { handleTap(); });
}

// The picture is cut to this size. Most of what is too much is cut off below, where the name is.
void GameItemView::build(Size itemSize, int borderNumber) {
  constexpr int kNewTag = 1, kHotTag = 2;
  setContentSize(itemSize);
  // The panel's x in the layout serves as the border width on all four sides. With 10, an item of
  // 300 x 200 gets art of 280 x 180.
  const float borderWidth = part("Panel_art").getPositionX();
  const Size artSize{itemSize.width - 2 * borderWidth, itemSize.height - 2 * borderWidth};
  part("Button_1").setContentSize(itemSize);
  part("Panel_art").setContentSize(artSize);
  Node& art = part("Panel_art/Image_1");
  // A fifth of the excess height goes above the upper edge. If the image is 300 high and the panel
  // 200, its y becomes 220, so 20 are lost at the top and 80 at the bottom.
  const float cutTopHeight = 0.2f * (art.getContentSize().height - artSize.height);
  art.setPosition(artSize.width / 2, artSize.height + cutTopHeight);
  for (const char* node : kCentredNodes) part(node).setPositionX(itemSize.width / 2);
  part("Image_new").setPositionY(itemSize.height);

  const int64_t tag = manager_.game["tag"].toInt();
  setPicture("Panel_art/Image_1", manager_.getIconLocal());
  setPicture("Button_1", textf("hall2/res/main/icon-dk%d.png", borderNumber));
  // Items lower than 230 shrink the name in proportion, for example to 0.5 at 115. Higher items
  // leave it at its full size.
  showName(std::min(1.f, itemSize.height / 230));
  setShown("Image_new", tag == kNewTag || tag == kHotTag);
  setPicture("Image_new", tag == kNewTag ? "hall2/res/main/jb-zx.png" : "hall2/res/main/jb-rm.png");
}

// Shows the name as a picture if it exists, otherwise the server's name as text.
void GameItemView::showName(float nameScale) {
  const std::string picture = "hall2/res/icons/" + std::to_string(gameId()) + "_name.png";
  const bool hasPicture = pictures().has(picture);
  setShown("Image_name", hasPicture);
  setShown("Text_name", !hasPicture);
  for (const char* nodeName : {"Image_name", "Text_name"}) {
    part(nodeName).setScale(nameScale);
    // Multiplies the current position, so a second call on the same item would move the name down
    // again. build() calls this once.
    part(nodeName).setPositionY(part(nodeName).getPositionY() * nameScale);
  }
  if (!hasPicture) return setText("Text_name", manager_.game["gameName"]);
  auto& nameSprite = part<Sprite>("Image_name");
  nameSprite.setPicture(picture);
  nameSprite.setContentSize(nameSprite.getPicture()->size);
}

// Shows one node and hides the others. Node_download is handled apart because it isn't a status of
// the manager. A name that matches nothing, such as "", hides them all.
void GameItemView::showStatusNode(std::string_view nodeName) {
  for (const char* name : kStatusNodes) setShown(name, name == nodeName);
  setShown("Node_download", nodeName == "Node_download");
}

void GameItemView::refreshStatus() {
  const Status status = manager_.checkStatus();
  showStatusNode(kStatusNodes[int(status)]);
  setText("Node_normal/Text_count", manager_.game["gamePeople"].toText("0"));
  // Must come after showStatusNode(), which may just have shown this node. With the numbers
  // switched off, a normal game has no status node at all.
  if (!serverConfig().isShowOnlinePeople()) setShown("Node_normal", false);
  setShown("Panel_art/Image_shine", status == Status::NORMAL);
}

void GameItemView::handleTap() {
  manager_.onIcon([this] { download(); });
}

void GameItemView::download() {
  // Starts again at 0 if the server has no archive with only the changes: then the full archive is
  // downloaded.
  const auto showProgress = [this](int percent) {
    // The text and the status nodes share one place, so a message from before must go when the
    // progress appears.
    setText("Text_desc", "");
    showStatusNode("Node_download");
    setText("Node_download/Text_progress", std::to_string(percent) + "%");
    part<LoadingBar>("Node_download/LoadingBar_down").setPercent(float(percent));
  };
  const auto showStatusOrText = [this](const char* text) {
    // Asks the manager again, so an installed game gets its new status. This also runs before a
    // text is shown, and the next line then hides the status again.
    refreshStatus();
    if (*text) showStatusNode("");  // the text takes the place of the status
    setText("Text_desc", text);
  };
  showStatusOrText("");
  showProgress(0);
  // The three functions report the progress, the end of the download and the end of the
  // installation. A failed download brings the status back and shows a tip, while a failed
  // installation leaves its text in place of the status.
  manager_.downloadGame(
      {showProgress,
       [this, showStatusOrText](bool isDownloaded) {
         showStatusNode("");
         if (isDownloaded) return setText("Text_desc", "正在安装");
         showStatusOrText("");
         newTip("下载失败");
       },
       [showStatusOrText](bool isInstalled) { showStatusOrText(isInstalled ? "" : "下载失败"); }});
}
