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
  const Setting<bool>& seen;
  const char* text;
  int shots;            // with a level in the range below, until the hint appears
  int lowest, highest;  // of the player's highest level
  const char* prop;     // the button of the prop; "" if the hint is about the gun
  int item;             // the prop, of which the player must have some
  double seconds;       // 0: until the player does what the hint says
  bool (*isDue)(const SeatRecord&) = nullptr;
};

bool ownsAnotherSkin(const SeatRecord& own) {
  return !KelporaUserDefault::everEnterCannonView.get() &&
         std::ranges::any_of(tables().skins.getRecords(), [&](const CannonSkin& skin) {
           return skin.growId != own.skinId && skin.isOwned();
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
    room.part<Trigger>()->pulled.connect(this, [this] { count(); });
    room.part<GunMenu>()->opened.connect(this, [this] {
      kGunWasTapped.set(true);
      close(0);
    });
    room.seatChanged.connect(this, [this](const SeatRecord& player) {
      if (player.isSelf && player.runningProp) close(player.runningProp);
    });
  }

 private:
  void count() {
    const SeatRecord* own = room_.ownSeat();
    if (!own) return;
    for (size_t i = 0; i < std::size(kGuides); ++i) {
      const Guide& guide = kGuides[i];
      const int level = own->unlockedMaxLevel;
      if (guide.seen.get() || level < guide.lowest || level > guide.highest) continue;
      if (++shots_[i] < guide.shots || (guide.item && own->item(guide.item) <= 0)) continue;
      // The hints about props are too wide to be shown together, so the second one waits.
      if (*guide.prop && isAnyPropShown()) continue;
      if ((!guide.isDue || guide.isDue(*own)) && !findChild(guide.text)) show(guide, *own);
    }
  }

  bool isAnyPropShown() const {
    return std::ranges::any_of(
        kGuides, [this](const Guide& guide) { return *guide.prop && findChild(guide.text); });
  }

  void show(const Guide& guide, const SeatRecord& own) {
    Vec2 place = room_.fieldView.inFrontOf(own.seat, 190);
    if (!*guide.prop) {
      if (room_.part<GunMenu>()->isVisible()) return;  // he has found it already
    } else {
      const Node* button = getParent()->findChild(guide.prop);
      if (!button) return;
      const Size size = button->getContentSize();
      place = convertToNodeSpace(button->convertToWorldSpace({size.width / 2, size.height}));
    }
    Node& hint = addChild(loadLayout("kelpora/res/guns/Guide.csb"), 0, guide.text);
    hint.setPosition(place);
    Parts(hint).setText("Text_hint", guide.text);
    Parts(hint).part("Text_arrow").runAction(repeatForever(jumpBy(1, {}, 10)));
    if (!guide.seconds) return;
    guide.seen.set(true);
    hint.runAction(sequence(wait(guide.seconds), removeSelf()));
  }

  // Closes the hint about this prop. If `item` is 0, closes those about the gun.
  void close(int item) {
    for (const Guide& guide : kGuides)
      if (Node* open = guide.item == item ? findChild(guide.text) : nullptr)
        open->removeFromParent();
  }

  Room& room_;
  std::array<int, std::size(kGuides)> shots_{};
};
REGISTER_ROOM_PART(Hints, RoomLayer::Drops);

}  // namespace
