// Hints for newcomers beside the own gun. Each is seen once on a device.
#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/public/script/mvc/Parts.h"

namespace {

struct Guide {
  const Setting<bool>& seen;
  const char* text;
  int shots;              // before it shows
  int leastLevel, level;  // of the highest that the player's gun can have
  int prop;               // that he must own; 0: none
  Vec2 place;             // from the gun's foot
  double seconds;         // 0: until the gun is tapped
};
const Guide kGuides[] = {
    {KelporaUserDefault::guideCannon, "点击炮台查看其他捕鱼辅助功能吧", 30, 0, 100, 0, {0, 190}, 0},
    {KelporaUserDefault::guideCannonChange, "点击炮台可以更换外观", 60, 0, 100, 0, {0, 190}, 5},
    {KelporaUserDefault::clickLockToolGuide,
     "试试锁定，子弹会追踪目标",
     20,
     25,
     50,
     KelporaDef::ItemID::Prop_Lock,
     {206, 130},
     9},
    {KelporaUserDefault::clickCrazyToolGuide,
     "试试狂暴，火力大增",
     20,
     50,
     100,
     KelporaDef::ItemID::Prop_Violent,
     {461, 130},
     9},
};

class Hints : public Node {
 public:
  explicit Hints(Room& room) : room_(room) {
    if (room.zone.islandLevel != KelporaDef::Junior) return;
    room.part<Trigger>()->pulled.connect(this, [this] { count(); });
    room.part<GunMenu>()->opened.connect(this, [this] {
      kGuides[0].seen.set(true);
      if (Node* open = findChild(kGuides[0].text)) open->removeFromParent();
    });
  }

 private:
  void count() {
    ++shots_;
    for (const Guide& guide : kGuides) {
      const SeatRecord& own = *room_.own();
      const int highest = own.unlockedMaxLevel;
      const bool isDue = shots_ >= guide.shots && !guide.seen.get() &&
                         highest >= guide.leastLevel && highest <= guide.level &&
                         (!guide.prop || own.item(guide.prop) > 0);
      if (isDue && !findChild(guide.text)) show(guide, own);
    }
  }

  void show(const Guide& guide, const SeatRecord& own) {
    Node& hint = addChild(loadLayout("kelpora/res/guns/Guide.csb"), 0, guide.text);
    hint.setPosition(room_.sight.foot(own.seat) + guide.place);
    Parts(hint).setText("Text_hint", guide.text);
    Parts(hint).part("Text_arrow").runAction(repeatForever(jumpBy(1, {}, 10)));
    if (!guide.seconds) return;
    guide.seen.set(true);
    hint.runAction(sequence(wait(guide.seconds), removeSelf()));
  }

  Room& room_;
  int shots_ = 0;
};
REGISTER_ROOM_PART(Hints, RoomLayer::Drops);

}  // namespace
