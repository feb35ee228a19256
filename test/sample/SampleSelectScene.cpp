/*
 * Shows the sample game's room selection, with two room buttons and one to go back. The scene
 * holds no logic of its own: each tap is passed to the match selection controller, which signs up
 * for the room or handles going back.
 */
#include "engine/layout/Layout.h"
#include "engine/ui/Control.h"
#include "module/game/def/VQSceneDef.h"
#include "module/game/ui/controller/MatchSelectSceneController.h"
#include "module/sdk/scenestack/SceneRegistry.h"
#include "test/sample/Sample.h"

namespace {

class SampleSelectScene : public SceneBase {
 public:
  using SceneBase::SceneBase;

  void initView() override {
    const Node& layout = getRootView().addView(parseLayout(R"(Panel select 1280x720 fill=#0c4a75
  Button Button_room1 @440,360 300x100 "一号房"
  Button Button_room2 @840,360 300x100 "二号房"
  Button Button_back @120,660 160x60 "返回")",
                                                           "SampleSelectScene"));
    // The tap handlers keep this reference, so the controller must live as long as the buttons.
    auto& rooms = controller<MatchSelectSceneController>();
    onTap(layout.child("Button_room1"), [&rooms] { rooms.signupMatch(1); });
    onTap(layout.child("Button_room2"), [&rooms] { rooms.signupMatch(2); });
    onTap(layout.child("Button_back"), [&rooms] { rooms.onBackPressed(); });
  }
};

}  // namespace

REGISTER_SCENE(Sample::kId, VQSceneDef::ID_MATCH_SELECT, SampleSelectScene);
