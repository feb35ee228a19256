// The sea behind the fish: one layout for each background.
#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Room.h"

namespace {

class Sea : public Node {
 public:
  explicit Sea(Room& room) {
    addChild(loadLayout(textf("game/background/%d.csb", room.zone.background)));
  }
};

REGISTER_ROOM_PART(Sea, RoomLayer::Sea);

}  // namespace
