// The way into a game that the player did not choose from the lobby: it starts at once, after a
// download if need be. Where it ends here, the player can leave. When the line is lost meanwhile,
// it goes on after the new login.
#include "engine/ui/Progress.h"
#include "module/game/controller/KeepAlive.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/managers/GameItemManager.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

using Status = GameItemManager::GameStatus;

class GameUpdateView : public ViewBase {
 public:
  GameUpdateView() : ViewBase("hall2/res/gameitem/LayerGameUpdate.csb") {}

 protected:
  void onCreate() override {
    manager_ = make<GameItemManager>(arguments());
    click("Button_close", SoundCue::Close, [this] {
      const bool atLogin = getApp().getView("LoginView");
      removeSelf();
      if (atLogin) loginManager().init();  // or the next login would lead here again by itself
    });
    observe(loginManager().loggedIn, [this](const Value&) {
      if (!isDownloading_) start();
    });
    start();
  }

 private:
  void start() {
    const Status status = manager_->checkStatus();
    if (status == Status::NOTOPEN) return stop("游戏暂未开启");
    if (status == Status::MAINTAIN) return stop("游戏维护中");
    if (status == Status::NORMAL) {
      manager_->enterGame();
      return checkEntered();
    }
    setText("Text_desc", "正在下载");
    isDownloading_ = true;
    manager_->downloadGame(
        {[this](int percent) {
           part<LoadingBar>("LoadingBar_progress").setPercent(float(percent));
         },
         [this](bool arrived) { arrived ? setText("Text_desc", "正在安装") : stop("下载失败"); },
         [this](bool installed) {
           isDownloading_ = false;
           if (!installed) return stop("解压失败");
           performWithDelay([this] { checkEntered(); }, 0);  // it enters the game next
         }});
  }

  // The line may be lost just now. Otherwise the program has no such game.
  void checkEntered() {
    if (keepAlive().isLogin() && mainController().isHall()) stop("无此游戏");
  }

  void stop(const char* why) {
    isDownloading_ = false;
    setText("Text_desc", why);
    setShown("Button_close", true);
  }

  Ref<GameItemManager> manager_;
  bool isDownloading_ = false;
};

}  // namespace

REGISTER_VIEW(GameUpdateView);
