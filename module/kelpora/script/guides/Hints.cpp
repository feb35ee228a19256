// Hints for new players about their gun and its props. Each is shown only once on a device.
#include <algorithm>
#include <array>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/public/script/mvc/Parts.h"

namespace {

struct Hint {
  const Setting<bool>& seenSetting;
  const char* text;
  int shotsNeeded;             // with a level in the range below, until the hint appears
  int minLevel, maxLevel;      // of the player's highest cannon level
  const char* propButtonPath;  // "" if the hint is about the gun
  int propId;                  // the player must have some of it
  double visibleSeconds;       // 0: until the player does what the hint says
  bool (*isExtraConditionMet)(const SeatRecord&) = nullptr;
};

bool hasUndiscoveredSkin(const SeatRecord& ownSeat) {
  return !KelporaUserDefault::hasOpenedWardrobe.get() &&
         std::ranges::any_of(tables().skins.getRecords(), [&](const CannonSkin& skin) {
           return skin.growId != ownSeat.skinId && skin.isOwned();
         });
}

const Setting<bool>& kGunMenuOpenedSetting = KelporaUserDefault::hasOpenedGunMenu;

const Hint kHints[] = {
    {kGunMenuOpenedSetting, "点击炮台查看其他捕鱼辅助功能吧", 30, 0, 100, "", 0, 0},
    {KelporaUserDefault::hasSeenSkinHint, "点击炮台可以更换外观", 60, 0, 100, "", 0, 5,
     hasUndiscoveredSkin},
    {KelporaUserDefault::hasSeenLockHint, "试试锁定，子弹会追踪目标", 20, 25, 50,
     "SkillBar/icon_lockSkill", KelporaDef::ItemID::Prop_Lock, 9},
    {KelporaUserDefault::hasSeenFuryHint, "试试狂暴，火力大增", 20, 50, 100,
     "SkillBar/icon_violentSkill", KelporaDef::ItemID::Prop_Violent, 9},
};

class Hints : public Node {
 public:
  explicit Hints(Room& room) : room_(room) {
    if (room.zone.islandLevel != KelporaDef::Junior) return;
    room.part<Trigger>()->shotAttempted.connect(this, [this] { countShotAndShowHints(); });
    room.part<GunMenu>()->opened.connect(this, [this] {
      kGunMenuOpenedSetting.set(true);
      closeHints(0);
    });
    room.seatChanged.connect(this, [this](const SeatRecord& player) {
      if (player.isSelf && player.runningPropId) closeHints(player.runningPropId);
    });
  }

 private:
  void countShotAndShowHints() {
    const SeatRecord* ownSeat = room_.ownSeat();
    if (!ownSeat) return;
    for (size_t i = 0; i < std::size(kHints); ++i) {
      const Hint& hint = kHints[i];
      const int level = ownSeat->unlockedCannonLevel;
      if (hint.seenSetting.get() || level < hint.minLevel || level > hint.maxLevel) continue;
      if (++shotCounts_[i] < hint.shotsNeeded ||
          (hint.propId && ownSeat->itemCount(hint.propId) <= 0))
        continue;
      // The hints about props are too wide to be shown together, so the second one waits.
      if (*hint.propButtonPath && isAnyPropHintShown()) continue;
      if ((!hint.isExtraConditionMet || hint.isExtraConditionMet(*ownSeat)) &&
          !findChild(hint.text))
        show(hint, *ownSeat);
    }
  }

  bool isAnyPropHintShown() const {
    return std::ranges::any_of(
        kHints, [this](const Hint& hint) { return *hint.propButtonPath && findChild(hint.text); });
  }

  void show(const Hint& hint, const SeatRecord& ownSeat) {
    Vec2 position = room_.fieldView.inFrontOf(ownSeat.seatNumber, 190);
    if (!*hint.propButtonPath) {
      if (room_.part<GunMenu>()->isVisible()) return;  // he has found it already
    } else {
      const Node* button = getParent()->findChild(hint.propButtonPath);
      if (!button) return;
      const Size size = button->getContentSize();
      position = convertToNodeSpace(button->convertToWorldSpace({size.width / 2, size.height}));
    }
    Node& hintNode = addChild(loadLayout("kelpora/res/guns/Guide.csb"), 0, hint.text);
    hintNode.setPosition(position);
    Parts(hintNode).setText("Text_hint", hint.text);
    Parts(hintNode).part("Text_arrow").runAction(repeatForever(jumpBy(1, {}, 10)));
    if (!hint.visibleSeconds) return;
    hint.seenSetting.set(true);
    hintNode.runAction(sequence(wait(hint.visibleSeconds), removeSelf()));
  }

  // Closes the hint about this prop. If `propId` is 0, closes those about the gun.
  void closeHints(int propId) {
    for (const Hint& hint : kHints)
      if (Node* hintNode = hint.propId == propId ? findChild(hint.text) : nullptr)
        hintNode->removeFromParent();
  }

  Room& room_;
  std::array<int, std::size(kHints)> shotCounts_{};
};
REGISTER_ROOM_PART(Hints, RoomLayer::Drops);

}  // namespace
