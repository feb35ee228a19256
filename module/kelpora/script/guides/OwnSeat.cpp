// Shows an arriving player which gun is his. The arrow disappears when he shoots, or opens the menu
// of his gun or the energy skills. It also disappears when he uses a prop or unlocks a cannon
// level, and it isn't shown during a bounty, because texts about these appear in the same place. If
// he has played before, it disappears after a moment.
#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/weapons/EnergySkills.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"

namespace {

class OwnSeat : public Node {
 public:
  explicit OwnSeat(Room& room) : room_(room) {
    constexpr int kGuideEndLevel = 2;
    if (room.zone.isFirstShotGuideOnlyForNewcomers &&
        data().player.count(Grow::KVOR_PLAYER_LV) >= kGuideEndLevel)
      KelporaUserDefault::isFirstShotGuideDone.set(data().player.getPlayerId(), true);
    room.playerSeated.connect(this, [this](const SeatRecord& player) {
      if (player.isSelf && !std::exchange(hasShownArrow_, true) &&
          !room_.roomData.bounty->isRunning())
        showArrow(player.seatNumber);
    });
    room.part<Trigger>()->touched.connect(this, [this](Vec2) { handleTouch(); });
    room.part<HeldWeapons>()->changed.connect(this, [this] { removeAllChildren(); });
    room.part<GunMenu>()->opened.connect(this, [this] { removeAllChildren(); });
    room.part<EnergySkills>()->opened.connect(this, [this] { removeAllChildren(); });
    room.playerLeft.connect(this, [this](int) {
      if (!room_.ownSeat()) removeAllChildren();
    });
  }

 private:
  static bool hasDoneFirstShotGuide() {
    return KelporaUserDefault::isFirstShotGuideDone.get(data().player.getPlayerId());
  }

  void showArrow(int seatNumber) {
    Node& arrow = addChild(loadLayout("kelpora/res/hud/OwnSeat.csb"));
    arrow.setPosition(room_.fieldView.gunFoot(seatNumber));
    arrow.child("Image_arrow")
        .runAction(repeatForever(sequence(moveBy(0.5, {0, -10}), moveBy(0.5, {0, 10}))));
    isFirstShotPending_ = !hasDoneFirstShotGuide();
    if (!isFirstShotPending_) removeLater(arrow);
  }
  static void removeLater(Node& arrow) {
    constexpr double kRemoveDelay = 5;
    arrow.runAction(sequence(wait(kRemoveDelay), ::removeSelf()));
  }

  // If a guide has just led the player to his first shot, he still has to find his gun. So the
  // arrow stays for a moment.
  void handleTouch() {
    if (!isFirstShotPending_ || !hasDoneFirstShotGuide()) return removeAllChildren();
    isFirstShotPending_ = false;
    for (const auto& arrow : getChildren()) removeLater(*arrow);
  }

  Room& room_;
  bool hasShownArrow_ = false, isFirstShotPending_ = false;
};
REGISTER_ROOM_PART(OwnSeat, RoomLayer::Drops);

void hideArrow(Room& room, SeatRecord& seat, const Value&) {
  if (seat.isSelf) room.part<OwnSeat>()->removeAllChildren();
}
const bool areHandlersAdded =
    Room::addHandlers({{"kvor_user_prop", hideArrow},
                       {"kvor_user_prop_summon", hideArrow},
                       {"fish_cannon_upgrade", hideArrow},
                       {"kvor_create_time_task", [](Room& room, const Value&) {
                          room.part<OwnSeat>()->removeAllChildren();
                        }}});

}  // namespace
