// Tells the story of the dragon's treasure when a player enters one of its halls for the first
// time.
#include "module/game/data/PlayerSettings.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

class FirstEntry : public Node {
 public:
  explicit FirstEntry(Room&) {
    const int64_t playerId = data().player.getPlayerId();
    if (PlayerSettings::hasSeenTreasureStory.get(playerId)) return;
    performWithDelay(
        [playerId] {
          if (showPopup("popupdragonfirst"))
            PlayerSettings::hasSeenTreasureStory.set(playerId, true);
        },
        0);
  }
};
REGISTER_ROOM_PART(FirstEntry, RoomLayer::Hud,
                   [](const Zone& zone) { return zone.isDragonHall(); });

}  // namespace
