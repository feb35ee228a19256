// Covers the screen during a reconnection and counts down the seconds.
#include "engine/node/Actions.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

class ReconnectView : public ViewBase {
 public:
  ReconnectView() : ViewBase("hall2/res/public/ReconnectView.csb") {}

 protected:
  void onCreate() override {
    part("Image_1/Image_ing").runAction(repeatForever(rotateBy(1, 360)));
    observe(loginManager().reconnecting, [this](int secondsLeft) {
      setText("Image_1/Text_1", "网络不给力，拼命重连中...(" + std::to_string(secondsLeft) + ")");
    });
  }
};

}  // namespace

REGISTER_VIEW(ReconnectView);
