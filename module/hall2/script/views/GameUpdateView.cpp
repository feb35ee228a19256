// The way into a game that the player did not choose from the lobby: it starts at once, after a
// download if need be. Where it ends here, the player can leave.
#include "engine/ui/Progress.h"
#include "module/hall2/script/managers/GameItemManager.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

using Status = GameItemManager::GameStatus;

class GameUpdateView : public ViewBase {
 public:
  GameUpdateView() : ViewBase("hall2/res/gameitem/LayerGameUpdate.csb") {}

 protected:
  void onCreate() override {
    closeBy("Button_close");
    manager_ = make<GameItemManager>(arguments());
    const Status status = manager_->checkStatus();
    if (status == Status::NOTOPEN) return stop("游戏暂未开启");
    if (status == Status::MAINTAIN) return stop("游戏维护中");
    if (status == Status::NORMAL) return manager_->enterGame();
    setText("Text_desc", "正在下载");
    manager_->downloadGame(
        {[this](int percent) {
           part<LoadingBar>("LoadingBar_progress").setPercent(float(percent));
         },
         [this](bool arrived) { arrived ? setText("Text_desc", "正在安装") : stop("下载失败"); },
         [this](bool installed) {
           if (!installed) stop("解压失败");
         }});
  }

 private:
  void stop(const char* why) {
    setText("Text_desc", why);
    setShown("Button_close", true);
  }

  Ref<GameItemManager> manager_;
};

}  // namespace

REGISTER_VIEW(GameUpdateView);
