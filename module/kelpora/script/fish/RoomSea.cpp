// The sea round the fish: one layout for each background, with its own measure of all that moves.
#include "engine/anim/Skeleton.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/utils/Random.h"

namespace {

class Sea : public Node {
 public:
  explicit Sea(Room& room) {
    addChild(loadLayout(tables().resources.sea(room.zone)));
    setPositionY(
        room.fieldView.visibleArea().y);  // its ground stands on the lower edge of any screen
    constexpr double kRound = 90;  // s, of the far shoals: each visit meets them somewhere else
    if (auto* shoals = dynamic_cast<Skeleton*>(findChild("sea/shoals")))
      shoals->play({}, Skeleton::Play::AsMade, 0, randomBetween(0., kRound));
  }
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
