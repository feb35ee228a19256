/*
 * Provides the sample game's room: a controller that supplies the play view, and the view itself,
 * which shows the room's number and a button to leave. The registration at the end ties the
 * controller to the game's id and the play scene.
 */
#include "engine/layout/Layout.h"
#include "engine/node/Label.h"
#include "engine/ui/Control.h"
#include "module/game/def/VQSceneDef.h"
#include "module/game/ui/controller/PlaySceneController.h"
#include "module/sdk/scenestack/SceneRegistry.h"
#include "test/sample/Sample.h"

namespace {

class SamplePlayView : public VQMatchView {
 public:
  explicit SamplePlayView(PlaySceneController& room) : VQMatchView(room) {
    const Node& layout = addView(parseLayout(R"(Panel room 1280x720 fill=#04223c
  Label Text_room @640,360 "" size=40
  Button Button_exit @120,660 160x60 "离开")",
                                             "SampleRoom"));
    // The label is empty in the layout because the number is known only here: zone 2 gives "2号房".
    layout.child<Label>("Text_room").setText(std::to_string(room.zoneId) + "号房");
    onTap(layout.child("Button_exit"), [&room] { room.exitMatch(); });
  }
};

class SamplePlaySceneController : public PlaySceneController {
 public:
  using PlaySceneController::PlaySceneController;

 protected:
  // Replaces just the play view; other ids get the base's views.
  Ref<VQMatchView> getMatchView(int viewId) override {
    if (viewId == MATCH_VIEW_PLAY) return make<SamplePlayView>(*this);
    return PlaySceneController::getMatchView(viewId);
  }
  std::vector<std::function<void()>> loadingSteps() override {
    return std::vector<std::function<void()>>(10, [] {});  // stands for the files of a real room
  }
};

}  // namespace

REGISTER_CONTROLLER(Sample::kId, VQSceneDef::ID_PLAY, SamplePlaySceneController);
