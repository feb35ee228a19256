// Hints for new players about their gun and its props. Each is shown only once on a device.
#include <algorithm>
#include <array>

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/public/script/mvc/Parts.h"

namespace {

struct Guide {
  const Setting<bool>& seenSetting;
  const char* text;
  int shotsNeeded;         // with a level in the range below, until the hint appears
  int minLevel, maxLevel;  // of the player's highest level
  const char* propButton;  // "" if the hint is about the gun
  int propId;              // the player must have some of it
  double seconds;          // 0: until the player does what the hint says
  bool (*isDue)(const SeatRecord&) = nullptr;
};

bool ownsAnotherSkin(const SeatRecord& ownSeat) {
  return !KelporaUserDefault::everEnterCannonView.get() &&
         std::ranges::any_of(tables().skins.getRecords(), [&](const CannonSkin& skin) {
           return skin.growId != ownSeat.skinId && skin.isOwned();
         });
}

const Setting<bool>& kGunWasTapped = KelporaUserDefault::guideCannon;

const Guide kGuides[] = {
    {kGunWasTapped, "点击炮台查看其他捕鱼辅助功能吧", 30, 0, 100, "", 0, 0},
    {KelporaUserDefault::guideCannonChange, "点击炮台可以更换外观", 60, 0, 100, "", 0, 5,
     ownsAnotherSkin},
    {KelporaUserDefault::clickLockToolGuide, "试试锁定，子弹会追踪目标", 20, 25, 50,
     "SkillBar/icon_lockSkill", KelporaDef::ItemID::Prop_Lock, 9},
    {KelporaUserDefault::clickCrazyToolGuide, "试试狂暴，火力大增", 20, 50, 100,
     "SkillBar/icon_violentSkill", KelporaDef::ItemID::Prop_Violent, 9},
};

class Hints : public Node {
 public:
  explicit Hints(Room& room) : room_(room) {
    if (room.zone.islandLevel != KelporaDef::Junior) return;
    room.part<Trigger>()->pulled.connect(this, [this] { countShot(); });
    room.part<GunMenu>()->opened.connect(this, [this] {
      kGunWasTapped.set(true);
      close(0);
    });
    room.seatChanged.connect(this, [this](const SeatRecord& player) {
      if (player.isSelf && player.runningProp) close(player.runningProp);
    });
  }

 private:
  void countShot() {
    const SeatRecord* ownSeat = room_.ownSeat();
    if (!ownSeat) return;
    for (size_t i = 0; i < std::size(kGuides); ++i) {
      const Guide& guide = kGuides[i];
      const int level = ownSeat->unlockedMaxLevel;
      if (guide.seenSetting.get() || level < guide.minLevel || level > guide.maxLevel) continue;
      if (++shots_[i] < guide.shotsNeeded || (guide.propId && ownSeat->item(guide.propId) <= 0))
        continue;
      // The hints about props are too wide to be shown together, so the second one waits.
      if (*guide.propButton && isAnyPropShown()) continue;
      if ((!guide.isDue || guide.isDue(*ownSeat)) && !findChild(guide.text)) show(guide, *ownSeat);
    }
  }

  bool isAnyPropShown() const {
    return std::ranges::any_of(
        kGuides, [this](const Guide& guide) { return *guide.propButton && findChild(guide.text); });
  }

  void show(const Guide& guide, const SeatRecord& ownSeat) {
    Vec2 position = room_.fieldView.inFrontOf(ownSeat.seat, 190);
    if (!*guide.propButton) {
      if (room_.part<GunMenu>()->isVisible()) return;  // he has found it already
    } else {
      const Node* button = getParent()->findChild(guide.propButton);
      if (!button) return;
      const Size size = button->getContentSize();
      position = convertToNodeSpace(button->convertToWorldSpace({size.width / 2, size.height}));
    }
    Node& hint = addChild(loadLayout("kelpora/res/guns/Guide.csb"), 0, guide.text);
    hint.setPosition(position);
    Parts(hint).setText("Text_hint", guide.text);
    Parts(hint).part("Text_arrow").runAction(repeatForever(jumpBy(1, {}, 10)));
    if (!guide.seconds) return;
    guide.seenSetting.set(true);
    hint.runAction(sequence(wait(guide.seconds), removeSelf()));
  }

  // Closes the hint about this prop. If `propId` is 0, closes those about the gun.
  void close(int propId) {
    for (const Guide& guide : kGuides)
      if (Node* hint = guide.propId == propId ? findChild(guide.text) : nullptr)
        hint->removeFromParent();
  }

  Room& room_;
  std::array<int, std::size(kGuides)> shots_{};
};
REGISTER_ROOM_PART(Hints, RoomLayer::Drops);

}  // namespace
