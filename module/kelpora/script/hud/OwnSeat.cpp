// Shows an arriving player which gun is his. The arrow disappears when he shoots or uses a prop,
// because the name of the prop appears in the same place. If he has played before, it disappears
// after a moment.
#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"

namespace {

class OwnSeat : public Node {
 public:
  explicit OwnSeat(Room& room) : room_(room) {
    constexpr int kKnowsIt = 2;
    if (room.zone.firstFireMark && data().player.grow(Grow::KVOR_PLAYER_LV) >= kKnowsIt)
      KelporaUserDefault::firstFire.set(data().player.getPlayerId(), true);
    room.playerSeated.connect(this, [this](const SeatRecord& player) {
      if (player.isSelf && !std::exchange(shown_, true)) show(player.seat);
    });
    room.part<Trigger>()->touched.connect(this, [this] { touched(); });
    room.part<HeldWeapons>()->changed.connect(this, [this] { removeAllChildren(); });
    room.playerLeft.connect(this, [this](int) {
      if (!room_.ownSeat()) removeAllChildren();
    });
  }

 private:
  static bool hasFired() { return KelporaUserDefault::firstFire.get(data().player.getPlayerId()); }

  void show(int seat) {
    Node& sign = addChild(loadLayout("kelpora/res/hud/OwnSeat.csb"));
    sign.setPosition(room_.fieldView.foot(seat));
    sign.child("Image_arrow")
        .runAction(repeatForever(sequence(moveBy(0.5, {0, -10}), moveBy(0.5, {0, 10}))));
    isNew_ = !hasFired();
    if (!isNew_) leaveSoon(sign);
  }
  static void leaveSoon(Node& sign) {
    constexpr double kSeconds = 5;
    sign.runAction(sequence(wait(kSeconds), ::removeSelf()));
  }

  // If a guide has just led the player to his first shot, he still has to find his gun. So the
  // arrow stays for a moment.
  void touched() {
    if (!isNew_ || !hasFired()) return removeAllChildren();
    isNew_ = false;
    for (const auto& sign : getChildren()) leaveSoon(*sign);
  }

  Room& room_;
  bool shown_ = false, isNew_ = false;
};
REGISTER_ROOM_PART(OwnSeat, RoomLayer::Drops);

void used(Room& room, SeatRecord& seat, const Value&) {
  if (seat.isSelf) room.part<OwnSeat>()->removeAllChildren();
}
const bool handlers =
    Room::addHandlers({{"kvor_user_prop", used}, {"kvor_user_prop_summon", used}});

}  // namespace
