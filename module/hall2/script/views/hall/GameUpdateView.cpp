// Enters a game immediately, for example after a login that returns to the last game. If its
// package is missing or out of date, downloads it first. If that fails, the player can close this
// screen. If the connection is lost meanwhile, it continues after the new login.
#include "engine/ui/Progress.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/managers/GameItemManager.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/sdk/pb/KeepAlive.h"

namespace {

using Status = GameItemManager::GameStatus;

class GameUpdateView : public ViewBase {
 public:
  GameUpdateView() : ViewBase("hall2/res/gameitem/LayerGameUpdate.csb") {}

 protected:
  void onCreate() override {
    manager_ = make<GameItemManager>(arguments());
    click("Button_close", SoundCue::Close, [this] {
      const bool isAtLogin = getApp().getView("LoginView");
      removeSelf();
      if (isAtLogin)
        loginManager().init();  // otherwise the next login would open this screen again
    });
    observe(loginManager().loggedInOrReconnected, [this](const Value&) {
      if (!isDownloading_) enterOrDownload();
    });
    enterOrDownload();
  }

 private:
  void enterOrDownload() {
    const Status status = manager_->checkStatus();
    if (status == Status::NOTOPEN) return showFailure("游戏暂未开启");
    if (status == Status::MAINTAIN) return showFailure("游戏维护中");
    if (status == Status::NORMAL) {
      manager_->enterGame();
      return showFailureIfNotEntered();
    }
    setText("Text_desc", "正在下载");
    isDownloading_ = true;
    manager_->downloadGame({[this](int percent) {
                              part<LoadingBar>("LoadingBar_progress").setPercent(float(percent));
                            },
                            [this](bool isDownloaded) {
                              isDownloaded ? setText("Text_desc", "正在安装")
                                           : showFailure("下载失败");
                            },
                            [this](bool isInstalled) {
                              isDownloading_ = false;
                              if (!isInstalled) return showFailure("解压失败");
                              // The manager enters the game next.
                              performWithDelay([this] { showFailureIfNotEntered(); }, 0);
                            }});
  }

  // If the connection is lost, this can't be checked yet. Otherwise the program doesn't have this
  // game.
  void showFailureIfNotEntered() {
    if (keepAlive().isLogin() && mainController().isHall()) showFailure("无此游戏");
  }

  void showFailure(const char* reason) {
    isDownloading_ = false;
    setText("Text_desc", reason);
    setShown("Button_close", true);
  }

  Ref<GameItemManager> manager_;
  bool isDownloading_ = false;
};

}  // namespace

REGISTER_VIEW(GameUpdateView);
