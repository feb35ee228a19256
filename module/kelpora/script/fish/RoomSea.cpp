// The background of the room: one layout for each sea, including its animations.
#include "engine/layout/Layout.h"
#include "engine/layout/Skeleton.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/utils/Random.h"

namespace {

class Sea : public Node {
 public:
  explicit Sea(Room& room) {
    addChild(loadLayout(tables().resources.backgroundLayout(room.zone)));
    // The ground is at the lower edge of every screen.
    setPositionY(room.fieldView.visibleArea().y);
    // Each visit starts the animation of the distant shoals at a random point.
    if (auto* shoals = dynamic_cast<Skeleton*>(findChild("sea/shoals")))
      shoals->play({}, Skeleton::Play::AsInFile, 0, randomBetween(0., 1.));
  }
};

REGISTER_ROOM_PART(Sea, RoomLayer::Sea);

// The light of the waves is also drawn over the fish.
class SeaLight : public Node {
 public:
  explicit SeaLight(Room& room) {
    const Ref<Node> light(room.part<Sea>()->findChild("sea/light"));
    if (!light) return;
    light->removeFromParent();
    addChild(light);
  }
};

REGISTER_ROOM_PART(SeaLight, RoomLayer::Light);

}  // namespace
