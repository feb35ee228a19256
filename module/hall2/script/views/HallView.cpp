// The lobby's main screen.
#include "engine/draw/Label.h"
#include "module/hall2/script/MyApp.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/upgrade/script/views/Sea.h"

namespace {

class HallView : public ViewBase {
 public:
  HallView() : ViewBase("hall2/res/main/LayerHall.csb") {}

 protected:
  void onCreate() override {
    addChild(makeSea(), -1);
    observe(data().game.changed, [this](int) { refresh(); });
    observe(loginManager().reconnecting, [this](int seconds) {
      part("Panel_wait").setVisible(true);
      part<Label>("Panel_wait/Text_wait")
          .setText("网络不给力，拼命重连中...(" + std::to_string(seconds) + ")");
    });
    observe(loginManager().succeeded,
            [this](const Value&) { part("Panel_wait").setVisible(false); });
    observe(loginManager().lost,
            [] { newDialog("自动连接失败，请重新登录", [] { hall().showLogin(); }); });
    refresh();
  }

 private:
  void refresh() {
    const auto& player = data().game;
    part<Label>("Text_nick").setText(player.getPlayer()["nick"].toText());
    part<Label>("Text_gold").setText(std::to_string(player.grow(PlayerStore::GOLD)));
    part<Label>("Text_diamond").setText(std::to_string(player.grow(PlayerStore::DIAMOND)));
  }
};

}  // namespace

REGISTER_VIEW(HallView);
