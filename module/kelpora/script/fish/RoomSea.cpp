// The sea round the fish: one layout for each background, with its own measure of all that moves.
#include "engine/layout/Layout.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/room/Room.h"

namespace {

class Sea : public Node {
 public:
  explicit Sea(Room& room) { addChild(loadLayout(tables().resources.sea(room.zone))); }
};

REGISTER_ROOM_PART(Sea, RoomLayer::Sea);

// What the waves throw of it falls on the fish, too.
class SeaLight : public Node {
 public:
  explicit SeaLight(Room& room) {
    const Ref<Node> light(room.part<Sea>()->findChild("sea/light"));
    if (!light) return;
    light->removeFromParent();
    addChild(light);
  }
};

REGISTER_ROOM_PART(SeaLight, RoomLayer::Fish);  // after the field

}  // namespace
