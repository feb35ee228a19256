/*
 * Opens the sibling game and downloads its package where needed. checkVDQVersion gives the package
 * manager two ways to go on: showVDQ, or the loading view. That view starts its own download as
 * soon as it is created, and ends either in fail() or in the callback of its manager.
 */
#include "module/kelpora/script/selection/VDQLoadingView.h"

#include "engine/ui/Progress.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/managers/GameItemManager.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

// The downloaded package contains only resources. The views must be part of the program.
void showVDQ() {
  // Even a complete download gives the player only a tip if the program doesn't have this view.
  if (hall().hasView("VDQMainView"))
    hall().open("showVDQView");
  else
    newTip("活动尚未开放");
}

// Downloads the package. If the player closes this view, nothing changes.
class VDQLoadingView : public ViewBase {
 public:
  VDQLoadingView() : ViewBase("VDQDownLoad/VDQLoadimgLayer.csb") {}

 private:
  void onCreate() override {
    packageManager_.downloadGame(
        {[this](int percent) {
           part<LoadingBar>("LoadingProgress").setPercent(float(percent));
           setText("Text_state", "正在下载 " + std::to_string(percent) + "%");
         },
         [this](bool isDownloaded) {
           // Success here changes only the text, as the installation still has to report its
           // result.
           isDownloaded ? setText("Text_state", "正在安装") : fail("下载失败");
         },
         [this](bool isInstalled) {
           // Success needs no branch, because the callback given to packageManager_ closes this
           // view and opens the game.
           if (!isInstalled) fail("解压失败");
         }});
  }
  void fail(const char* message) {
    newTip(message);
    removeSelf();
  }

  GameItemManager packageManager_{TopicData::getVdqInfo(), [this] {
                                    removeSelf();
                                    showVDQ();
                                  }};
};
REGISTER_VIEW(VDQLoadingView);

}  // namespace

void checkVDQVersion() {
  GameItemManager(TopicData::getVdqInfo(), showVDQ).onIcon([] {
    kelpora().addView("VDQLoadingView");
  });
}
