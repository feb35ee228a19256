// The loading screens of the game and of its rooms. They show the game's own picture, or the one
// for the style of the channel.
#include <random>

#include "engine/file/Files.h"
#include "engine/layout/Layout.h"
#include "host/Host.h"
#include "module/game/def/VQSceneDef.h"
#include "module/game/ui/scene/SwitchToGameScene.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/KelporaUI.h"
#include "module/kelpora/script/room/KelporaRoundWaitView.h"
#include "module/public/script/mvc/Parts.h"
#include "module/sdk/scenestack/SceneRegistry.h"

namespace {

constexpr const char* kLayout = "kelpora/res/Loading.csb";

// Puts the picture in place of Panel_picture. If the file isn't found, nothing is touched and the
// layout keeps what it shows.
void showPicture(const Parts& layout, const std::string& picture) {
  if (files().find(picture).empty()) return;
  layout.setPicture("Image_bg", picture);
  layout.setShown("Image_bg", true);
  layout.setShown("Panel_picture", false);
}

// A random tip. Half of the time it is the first one.
const char* randomTip() {
  static constexpr const char* kTips[] = {
      "点击自己的炮台，可以使用自动开炮、换炮等功能",
      "每个炮台的狂暴技能各不相同，炮台可以在商店购买",
      "炮倍率越大，奖励越高；威力越大，越容易捕获鱼",
  };
  std::random_device randomDevice;
  // The weights add up to 12, so the chances are 1/2, 1/3 and 1/6. Each tip needs its own weight:
  // a fourth weight would give an index past the end of kTips, and a tip without one would never
  // appear.
  return kTips[std::discrete_distribution<size_t>{6, 4, 2}(randomDevice)];
}

class KelporaSwitchToGameScene : public SwitchToGameScene {
 public:
  using SwitchToGameScene::SwitchToGameScene;

  void initView() override {
    const Parts layout(getRootView().addView(loadLayout(kLayout)));
    const auto& [appTitle, channel] = std::tie(host().facts.appTitle, host().facts.channel);
    showPicture(layout, channel == "14501" ? "UI/14501/14501loading.jpg"
                                           : KelporaUI::current().loadingPicture);
    // The logo needs all three: this app title, a channel other than the excluded one, and a logo
    // file that exists.
    layout.setShown("Image_logo", appTitle == "Tessarin" && channel != "44801" &&
                                      !files().find("switchtogame/lologo.png").empty());
  }
};
REGISTER_SCENE(Kelpora::kId, VQSceneDef::ID_SWITCH_TO_GAME, KelporaSwitchToGameScene);

}  // namespace

KelporaRoundWaitView::KelporaRoundWaitView(PlaySceneController& controller)
    : RoundWaitView(controller, kLayout) {
  const Parts parts(layout());
  // Unlike the game's loading screen, which shares the layout, a room's picture doesn't depend on
  // the channel.
  showPicture(parts, "game/loading/loadingdi.jpg");
  parts.setText("Text_tip", randomTip());
}
