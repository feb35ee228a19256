/*
 * Creates a SkillButton for each prop of the zone and keeps the buttons placed and up to date. The
 * constructor connects refresh() to changes of the seats, the held weapons and the player's items,
 * and a timer also calls it every second. refresh() hides the bar until the player's own seat has
 * its full record, then places and refreshes each button. Code that handles a server message finds
 * the right button with button().
 */
#include "module/kelpora/script/weapons/SkillBar.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/HudButtons.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/SkillButton.h"

namespace {

using namespace KelporaDef;

constexpr float kButtonStep = 85, kButtonY = 45;

std::vector<Prop> propsOf(const Zone& zone) {
  std::vector<Prop> props{
      {Prop_Lock, "icon_lockSkill", diamondCostNum::Lock, zone.freeLockItemId, true},
      {Prop_Frozen, "icon_frozenSkill", diamondCostNum::Frozen},
      {Prop_Summon, "icon_summonSkill", diamondCostNum::Summon},
      {Prop_Violent, "icon_violentSkill", diamondCostNum::Violent, zone.freeFuryItemId, true,
       "会员1解锁消耗钻石使用狂暴道具功能"}};
  // This prop must stay last. refresh() places the row by index, so a corner button in the middle
  // would leave a gap next to the gun.
  if (zone.summonPropId)
    props.push_back({.id = zone.summonPropId,
                     .picture = zone.summonPicture,
                     .price = zone.summonPrice,
                     .helpOffset = {-410, -134}});  // not behind the gift for the gun
  return props;
}

}  // namespace

SkillBar::SkillBar(Room& room) : room_(room) {
  // After a reconnection, a prop that was active before has ended.
  if (SeatRecord* ownSeat = room.ownSeat()) ownSeat->runningPropId = 0;
  Node& rightCorner = addHudLayout(*this, Side::Right);
  rightCorner.setPositionY(rightCorner.getPositionY() + room.fieldView.visibleArea().y);
  for (const Prop& prop : propsOf(room.zone)) {
    Node& parent = prop.id == room.zone.summonPropId ? rightCorner : *this;
    // The buttons live in the node tree, and buttons_ only points to them.
    buttons_.push_back(&parent.addChild(make<SkillButton>(room, prop), 0, prop.picture));
  }
  const auto refreshIfOwn = [this](const SeatRecord& seat) {
    if (seat.isSelf) refresh();
  };
  room.playerSeated.connect(this, refreshIfOwn);
  room.seatChanged.connect(this, refreshIfOwn);
  room.playerLeft.connect(this, [this](int) { refresh(); });
  room.part<HeldWeapons>()->changed.connect(this, [this] { refresh(); });
  data().player.changed.connect(this, [this](int growId) {
    // Gold can be skipped because a button checks the coins for a shot only when it is tapped.
    if (growId != Grow::GOLD) refresh();
  });
  schedule([this] { refresh(); }, 1);  // the free use of a prop may end
  refresh();
}

Vec2 SkillBar::firstButtonPosition() const {
  const SeatRecord* ownSeat = room_.ownSeat();
  const bool isRight = ownSeat && !room_.fieldView.isLeft(ownSeat->seatNumber);
  return {isRight ? 488.5f : 536.5f, room_.fieldView.visibleArea().y + kButtonY};
}

void SkillBar::refresh() {
  const SeatRecord* ownSeat = room_.ownSeat();
  setVisible(ownSeat && ownSeat->hasFullRecord);
  // The buttons keep their old state while the bar is hidden, and catch up at the first refresh
  // after it appears.
  if (!isVisible()) return;
  constexpr Vec2 kSummonPosition{1234, 475};  // in the right corner
  for (size_t i = 0; i < buttons_.size(); ++i) {
    const bool isSummonProp = buttons_[i]->prop.id == room_.zone.summonPropId;
    // With the gun on the right side, the third button has index 2 and gets x = 488.5 + 85 * 2 =
    // 658.5.
    buttons_[i]->setPosition(
        isSummonProp ? kSummonPosition : firstButtonPosition() + Vec2{kButtonStep * float(i), 0});
    buttons_[i]->refresh();
  }
}

SkillButton* SkillBar::button(int propId) const {
  const auto found =
      std::ranges::find_if(buttons_, [propId](auto* button) { return button->prop.id == propId; });
  return found == buttons_.end() ? nullptr : *found;
}

REGISTER_ROOM_PART(SkillBar, RoomLayer::Seats);
