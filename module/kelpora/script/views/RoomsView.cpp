// The choice of a room: every zone of the game, with what it takes to enter.
#include "module/game/controller/MainController.h"
#include "module/game/def/VQSceneDef.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/scenestack/SceneBase.h"
#include "module/sdk/scenestack/SceneRegistry.h"

namespace {

// The rows come from the local table of zones, and only the limits come from the server. So the
// list can be shown before any reply, and each change of the room data fills it again.
struct RoomsView : ViewBase {
  RoomsView() : ViewBase("kelpora/res/Rooms.csb") {}

  void onCreate() override {
    click("Button_back", [] { mainController().backToHallforOriginal(); });
    observe(data().fishRooms.changed, [this] { show(); });
    cmd("fish_zone_info", {{"gameId", Kelpora::kId}});
    // Doesn't wait for the request above. Limits that aren't known yet stay blank until the
    // observer calls show() again.
    show();
  }

  void show() {
    Value zones;
    for (const Zone& zone : tables().zones.records())
      zones.push({{"id", zone.id}, {"name", zone.name}});
    fillList("ListView_rooms", "Panel_room", zones, [](Row row, const Value& zone) {
      // A plain number for the handler below to capture, since `zones` is gone once show()
      // returns.
      const int id = int(zone["id"].toInt());
      row.setText("Text_name", zone["name"]);
      const auto least = data().fishRooms.getClassicRoomMinPower(id);
      row.setText("Text_limit", least ? std::to_string(*least) + "炮" : "");
      row.click("Button_enter", [id] { roomEntry().enter({Kelpora::kId, id}); });
    });
  }
};
REGISTER_VIEW(RoomsView);

// Makes the view above the content of a scene. The view is created by its name, which must stay
// the one registered with REGISTER_VIEW.
class RoomsScene : public SceneBase {
 public:
  using SceneBase::SceneBase;
  void initView() override { kelpora().addView("RoomsView", {}, &getRootView()); }
};
// Ties the scene to this game's id and the id of the match selection, by which it is looked up.
REGISTER_SCENE(Kelpora::kId, VQSceneDef::ID_MATCH_SELECT, RoomsScene);

}  // namespace
