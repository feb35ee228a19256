/*
 * Builds one button for each prop that the zone offers and keeps the buttons placed and up to
 * date. The constructor connects refresh() to the signals of the seats, the held weapons and the
 * player's data, and to a timer of one second. While the own player has not entered, refresh()
 * hides the bar; after that it passes the call on to each SkillButton. The handlers of server
 * messages find their button through button().
 */
#include "module/kelpora/script/skills/SkillBar.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/hud/HudButtons.h"
#include "module/kelpora/script/skills/SkillButton.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"

namespace {

using namespace KelporaDef;

constexpr float kButtonStep = 85, kButtonY = 45;

std::vector<Prop> propsOf(const Zone& zone) {
  std::vector<Prop> props{
      {Prop_Lock, "icon_lockSkill", diamondCostNum::Lock, zone.freeLockUntil, true},
      {Prop_Frozen, "icon_frozenSkill", diamondCostNum::Frozen},
      {Prop_Summon, "icon_summonSkill", diamondCostNum::Summon},
      {Prop_Violent, "icon_violentSkill", diamondCostNum::Violent, zone.freeFuryUntil, true,
       "会员1解锁消耗钻石使用狂暴道具功能"}};
  // This entry has to stay last. refresh() uses the index as the place in the row, so a summoning
  // prop in the middle would leave a gap of 85.
  if (zone.summonProp)
    props.push_back({.id = zone.summonProp,
                     .picture = zone.summonArt,
                     .price = zone.summonPrice,
                     .helpOffset = {-410, -134}});  // not behind the gift for the gun
  return props;
}

}  // namespace

SkillBar::SkillBar(Room& room) : room_(room) {
  // After a reconnection, a prop that was active before has ended.
  if (SeatRecord* ownSeat = room.ownSeat()) ownSeat->runningProp = 0;
  Node& edge = addHudSide(*this, Corner::Right);
  edge.setPositionY(edge.getPositionY() + room.fieldView.visibleArea().y);
  for (const Prop& prop : propsOf(room.zone)) {
    // The summoning prop's button hangs on the edge node, so the position that refresh() gives it
    // is relative to that node.
    Node& parent = prop.id == room.zone.summonProp ? edge : *this;
    buttons_.push_back(&parent.addChild(make<SkillButton>(room, prop), 0, prop.picture));
  }
  const auto refreshOwn = [this](const SeatRecord& seat) {
    if (seat.isSelf) refresh();
  };
  room.playerSeated.connect(this, refreshOwn);
  room.seatChanged.connect(this, refreshOwn);
  room.playerLeft.connect(this, [this](int) { refresh(); });
  room.part<HeldWeapons>()->changed.connect(this, [this] { refresh(); });
  data().player.changed.connect(this, [this](int id) {
    // Gold changes nothing that the buttons show; whether the player can pay for shots is tested
    // only on a tap.
    if (id != Grow::GOLD) refresh();
  });
  schedule([this] { refresh(); }, 1);  // the free use of a prop may end
  refresh();
}

Vec2 SkillBar::firstPosition() const {
  const SeatRecord* ownSeat = room_.ownSeat();
  const bool isRight = ownSeat && !room_.fieldView.isLeft(ownSeat->seat);
  return {isRight ? 488.5f : 536.5f, room_.fieldView.visibleArea().y + kButtonY};
}

void SkillBar::refresh() {
  const SeatRecord* ownSeat = room_.ownSeat();
  setVisible(ownSeat && ownSeat->entered);
  // The buttons are not refreshed while the bar is hidden, so their display may be old until the
  // player has entered.
  if (!isVisible()) return;
  constexpr Vec2 kSummonPosition{1234, 475};
  for (size_t i = 0; i < buttons_.size(); ++i) {
    const bool isSummonProp = buttons_[i]->prop.id == room_.zone.summonProp;
    buttons_[i]->setPosition(isSummonProp ? kSummonPosition
                                          : firstPosition() + Vec2{kButtonStep * float(i), 0});
    buttons_[i]->refresh();
  }
}

SkillButton* SkillBar::button(int prop) const {
  const auto found =
      std::ranges::find_if(buttons_, [prop](auto* button) { return button->prop.id == prop; });
  return found == buttons_.end() ? nullptr : *found;
}

REGISTER_ROOM_PART(SkillBar, RoomLayer::Seats);
