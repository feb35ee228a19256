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

constexpr float kGap = 85, kHeight = 45;

std::vector<Prop> propsOf(const Zone& zone) {
  std::vector<Prop> props{
      {Prop_Lock, "icon_lockSkill", diamondCostNum::Lock, zone.freeLockUntil, true},
      {Prop_Frozen, "icon_frozenSkill", diamondCostNum::Frozen},
      {Prop_Summon, "icon_summonSkill", diamondCostNum::Summon},
      {Prop_Violent, "icon_violentSkill", diamondCostNum::Violent, zone.freeFuryUntil, true,
       "会员1解锁消耗钻石使用狂暴道具功能"}};
  if (zone.summonProp)
    props.push_back({.id = zone.summonProp,
                     .picture = zone.summonArt,
                     .price = zone.summonPrice,
                     .help = {-410, -134}});  // not behind the gift for the gun
  return props;
}

}  // namespace

SkillBar::SkillBar(Room& room) : room_(room) {
  // After a reconnection, a prop that was active before has ended.
  if (SeatRecord* own = room.ownSeat()) own->runningProp = 0;
  Node& edge = addHudSide(*this, Corner::Right);
  edge.setPositionY(edge.getPositionY() + room.fieldView.visibleArea().y);
  for (const Prop& prop : propsOf(room.zone)) {
    Node& parent = prop.id == room.zone.summonProp ? edge : *this;
    buttons_.push_back(&parent.addChild(make<SkillButton>(room, prop), 0, prop.picture));
  }
  const auto look = [this](const SeatRecord& seat) {
    if (seat.isSelf) refresh();
  };
  room.playerSeated.connect(this, look);
  room.seatChanged.connect(this, look);
  room.playerLeft.connect(this, [this](int) { refresh(); });
  room.part<HeldWeapons>()->changed.connect(this, [this] { refresh(); });
  data().player.changed.connect(this, [this](int id) {
    if (id != Grow::GOLD) refresh();
  });
  schedule([this] { refresh(); }, 1);  // the free use of a prop may end
  refresh();
}

Vec2 SkillBar::corner() const {
  const SeatRecord* own = room_.ownSeat();
  const bool isRight = own && !room_.fieldView.isLeft(own->seat);
  return {isRight ? 488.5f : 536.5f, room_.fieldView.visibleArea().y + kHeight};
}

void SkillBar::refresh() {
  const SeatRecord* own = room_.ownSeat();
  setVisible(own && own->entered);
  if (!isVisible()) return;
  constexpr Vec2 kSummon{1234, 475};
  for (size_t i = 0; i < buttons_.size(); ++i) {
    const bool isZones = buttons_[i]->prop.id == room_.zone.summonProp;
    buttons_[i]->setPosition(isZones ? kSummon : corner() + Vec2{kGap * float(i), 0});
    buttons_[i]->refresh();
  }
}

SkillButton* SkillBar::button(int prop) const {
  const auto found =
      std::ranges::find_if(buttons_, [prop](auto* button) { return button->prop.id == prop; });
  return found == buttons_.end() ? nullptr : *found;
}

REGISTER_ROOM_PART(SkillBar, RoomLayer::Seats);
