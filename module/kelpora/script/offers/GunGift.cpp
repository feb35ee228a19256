// Shows the gift for the next cannon level that has one, until the player has unlocked all of them.
#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/room/HudButtons.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/mvc/Parts.h"

namespace {

class GunGift : public PartsNode {
 public:
  explicit GunGift(Room& room) {
    addHudLayout(*this, Side::Right, "kelpora/res/hud/GunGift.csb");
    room.part<HudEdges>()->placeAtEdge(part("corner"), {Side::Right, 5});
    // The two moves cancel each other out, so the gift doesn't drift however long it runs.
    part("Node_gift").runAction(repeatForever(sequence(moveBy(1, {0, 7}), moveBy(1, {0, -7}))));
    click("Button_gift", SoundCue::Open, [] { showPopup("Gift"); });
    // The unlocked level alone decides which gift is next, so other changes of the player are
    // ignored.
    data().player.changed.connect(this, [this](int growId) {
      if (growId == Grow::KELPORA_GROW_GUNMAX) refresh();
    });
    refresh();
  }

 private:
  void refresh() {
    constexpr int kMaxGiftLevel = 1000;
    // Null when no gift is left. The node is then hidden, and the texts below, which read the
    // record, must not be reached.
    const CannonLevel* levelWithGift = tables().cannons.getNextGiftRecord(unlockedCannonLevel());
    setVisible(levelWithGift && unlockedCannonLevel() < kMaxGiftLevel);
    if (!levelWithGift) return;
    setText("Text_gift", std::to_string(levelWithGift->level) + "炮倍奖励", 74);
    const bool isSingleItem = levelWithGift->awards.size() == 1;  // several are shown as a box
    setShown("Image_item", isSingleItem);
    // The button is made transparent rather than hidden, as it also takes the tap that opens the
    // popup. Only the picture of the single item is seen then.
    part("Button_gift").setOpacity(isSingleItem ? 0 : 255);
    if (isSingleItem)
      showItemIcon(part<Sprite>("Image_item"), int(levelWithGift->awards[0]["growId"].toInt()));
  }
};
REGISTER_ROOM_PART(GunGift, RoomLayer::Hud);

}  // namespace
