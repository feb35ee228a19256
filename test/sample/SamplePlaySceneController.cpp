#include "engine/draw/Label.h"
#include "engine/layout/Layout.h"
#include "engine/ui/Control.h"
#include "module/game/def/VQSceneDef.h"
#include "module/game/ui/controller/PlaySceneController.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/scenestack/SceneRegistry.h"
#include "test/sample/Sample.h"

namespace {

class SamplePlaySceneController : public PlaySceneController {
 public:
  using PlaySceneController::PlaySceneController;

  void onSceneEnterFinish() override {
    cmd("enter_game_verify", {{"gameId", gameId}, {"zoneId", zoneId}}, this,
        [this](const Value&) { transferView(MATCH_VIEW_PLAY); });
  }

 protected:
  Ref<VQMatchView> getMatchView(int viewId) override {
    auto view = make<VQMatchView>(Size{1280, 720});
    if (viewId == MATCH_VIEW_ROUND_WAIT) {
      view->addView(make<Label>("正在进入房间"), {}, 1);
      return view;
    }
    const Node& layout = view->addView(parseLayout(R"(Panel room 1280x720 fill=#04223c
  Label Text_room @640,360 "" size=40
  Button Button_exit @120,660 160x60 "离开")",
                                                   "SampleRoom"));
    layout.child<Label>("Text_room").setText(std::to_string(zoneId) + "号房");
    onTap(layout.child("Button_exit"), [this] { exitMatch(); });
    return view;
  }
};

}  // namespace

REGISTER_CONTROLLER(Sample::kId, VQSceneDef::ID_PLAY, SamplePlaySceneController);
