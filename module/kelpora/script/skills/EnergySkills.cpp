/*
 * Lets the local player spend the energy from shots on two aimed skills, and draws their use by
 * other seats too. A tap on a slot leads to pick(), which hands the aiming to HeldWeapons; the
 * touches come back to aim(), which only sends a request. Nothing is spent until the server's
 * success message reaches showSkill(), which draws the throws or bolts and, for the local player,
 * takes the energy and starts the cooldown. The cooldowns live in rests_, while slots_ and shown_
 * remember what is displayed, so that the per-frame update can skip needless redrawing.
 */
#include "module/kelpora/script/skills/EnergySkills.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "engine/ui/Progress.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableCannonSkill.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/room/Elapsed.h"
#include "module/kelpora/script/room/SkillEnergy.h"
#include "module/kelpora/script/skills/EnergyAnimations.h"
#include "module/kelpora/script/utils/KelporaSaveDataToLocal.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

using namespace KelporaDef;

constexpr int kLetGo = 1;  // the tag of the action that deselects a used skill
constexpr size_t kSlots = 3;
constexpr int kGuided = 3;  // the first uses of a skill show a hint

// The differences between the two skills.
struct Kind {
  int id;
  HeldWeapons::AimKind what;
  int level;  // the cannon level that unlocks it
  const char *ring, *ready;
  const Setting<int>& guide;
};
// kindOf() indexes this array with a bool, so the hook must stay first and the lightning second.
const Kind kKinds[] = {
    {ESkill_ID_Hook, HeldWeapons::AimKind::Hook, SHARPPIRATELEVEL, "hookRing", "hookReady",
     KelporaUserDefault::energySkillHookGuide},
    {ESkill_ID_ChainLighting, HeldWeapons::AimKind::Lightning, LINKAGELIGHTNING, "lightningRing",
     "lightningHit", KelporaUserDefault::energySkillFlashChainGuide}};

// Any id except ESkill_ID_ChainLighting yields the hook's entry, so fill() and showSkill() first
// look the id up in the skill table.
const Kind& kindOf(int id) { return kKinds[id == ESkill_ID_ChainLighting]; }

// The x of the closed panel, which slides in from the nearer side.
float closedAt(bool isLeft) { return isLeft ? -220 : 660; }

int64_t highestLevel() { return data().player.grow(Grow::KELPORA_GROW_GUNMAX); }

}  // namespace

EnergySkills::EnergySkills(Room& room) : room_(room) {
  addChild(loadLayout("kelpora/res/skills/EnergySkills.csb"));
  click("Button_energy", SoundCue::Open, ignoreDoubleTap([this] { toggle(); }));
  click("Button_skills", SoundCue::Open, [] { showPopup("cannonskill"); });
  room.part<Trigger>()->touched.connect(this, [this] { slide(false); });
  room.playerSeated.connect(this, [this](const SeatRecord&) { refresh(); });
  room.playerLeft.connect(this, [this](int) { refresh(); });
  data().player.changed.connect(this, [this](int id) {
    if (id == Grow::KELPORA_GROW_GUNMAX) refresh();
    // The hook was unlocked. Its energy is part of the room's state, so that is requested again.
    if (isRunning() && id == Grow::KELPORA_GROW_SKILL_SHARPPIRATE && room_.roomData.energy->rate)
      cmd("kvor_sync");
  });
  // Each shot adds energy, and the cooldowns end.
  scheduleUpdate([this, passed = Elapsed()](double) mutable {
    const double seconds = passed();
    bool isOver = false;
    // The |= evaluates its right side for each skill, so every cooldown advances even after one
    // has ended. The test for left > 0 makes an end count once: 0.01 s left and a frame of 0.02 s
    // give -0.01 and a refresh, and the next frame skips that skill.
    for (auto& [id, rest] : rests_) isOver |= rest.left > 0 && (rest.left -= seconds) <= 0;
    if (isOver || shown_ != room_.roomData.energy->energy) refresh();
  });
  refresh();
  // The hit of a bolt is reported by the client of the player who shot it, so a bolt must not be
  // lost with its flight. Those still under way land here, and the two handlers below do the same
  // before leaving and in the background.
  landBolts(room);
  roomEntry().beforeLeaving.connect(this, [&room] { landBolts(room); });
  director().onBackground.connect(this, [&room] { landBolts(room); });
}

void EnergySkills::refresh() {
  const SeatRecord* own = room_.ownSeat();
  const SkillEnergy& energy = *room_.roomData.energy;
  const bool has = own && own->entered && energy.rate > 0 && highestLevel() >= SHARPPIRATELEVEL;
  setShown("Node_energy", has);
  if (!has) return;
  isLeft_ = room_.fieldView.isLeft(own->seat);
  part("Node_ring").setPosition(isLeft_ ? 100 : 1150, room_.fieldView.visibleArea().y + 146);
  part("Panel_window").setPosition(isLeft_ ? 300 : 980, room_.fieldView.visibleArea().y + 256);
  // The closed panel waits at the side of the own seat. While it is open or sliding, its x belongs
  // to slide().
  if (!isOpen_ && !part("Panel_skills").actionCount())
    part("Panel_skills").setPositionX(closedAt(isLeft_));
  shown_ = energy.energy;
  // An energy of 30 out of 120 gives 25 percent. The maximum is raised to at least 1, so that a
  // maximum of 0 is not divided by.
  part<RadialProgress>("Radial_energy")
      .setPercent(float(100 * shown_) / float(std::max<int64_t>(SkillEnergy::maximum(), 1)));
  if (isOpen_) fill();
}

// The energy changes with every shot. But the panel is filled again only if a skill becomes ready
// or stops being ready, since a finger may be on a button.
void EnergySkills::fill() {
  Value slots = Value::list();
  // A saved skill is left out while the player's highest cannon level is below the one that
  // unlocks it. The free places are padded with empty records up to kSlots, so that the panel
  // keeps its rows.
  for (const Value& chosen : KelporaSaveDataToLocal::getSavedCannonSkills()) {
    const int id = int(chosen["id"].toInt());
    const EnergySkill* skill = tables().skills.getRecordById(id);
    if (skill && highestLevel() >= kindOf(id).level)
      slots.push({{"id", id}, {"ready", isReady(*skill)}});
  }
  while (slots.size() < kSlots) slots.push(Value::record());
  if (slots == slots_) return;
  slots_ = slots;
  fillPanel(
      "Panel_slots", "Panel_slot", slots,
      [this](Row row, const Value& slot) {
        const EnergySkill* skill = tables().skills.getRecordById(int(slot["id"].toInt()));
        row.setShown("Image_lock", !skill);
        row.setShown("Image_skill", skill);
        row.setShown("Node_cost", skill && skill->costFishcoin);
        if (!skill) return;
        const bool ready = slot["ready"].toBool();
        const Rest& rest = rests_[skill->id];
        row.setPicture("Image_skill", ready ? skill->img : skill->disable);
        row.setText("Text_cost", std::to_string(skill->costFishcoin) + "倍炮台消耗", 100);
        auto& ring = row.part<RadialProgress>("Radial_rest");
        // With 6 of 10 s left the ring starts at 60 percent, and the action below runs it down to
        // 0 in those 6 s without another call of fill().
        ring.setPercent(float(std::max(rest.left / rest.total, 0.) * 100));
        if (rest.left > 0) ring.runAction(progressTo(rest.left, 0));
        if (ready) row.click([this, skill] { pick(*skill); });
      },
      1);
}

// Opens or closes the panel. If the player is aiming with a skill, stops that instead.
void EnergySkills::toggle() {
  room_.part<GunMenu>()->close();
  const bool isInHand = isPicked(ESkill_ID_Hook) || isPicked(ESkill_ID_ChainLighting);
  isInHand ? room_.part<HeldWeapons>()->stopAiming() : slide(!isOpen_);
}

void EnergySkills::slide(bool open) {
  Node& panel = part("Panel_skills");
  // A call during the slide is dropped, not queued, so isOpen_ cannot contradict the running move.
  if (open == isOpen_ || panel.actionCount()) return;
  isOpen_ = open;
  // Forgetting the displayed slots makes fill() rebuild the rows even if nothing has changed,
  // which restarts the rings at the current cooldowns.
  slots_ = {};
  if (open) fill();
  panel.runAction(moveTo(0.2, {open ? 220 : closedAt(isLeft_), panel.getPositionY()}));
}

// --- Use ---

bool EnergySkills::isReady(const EnergySkill& skill) {
  // The lightning needs a zone that allows it, while the hook has no such limit. For a skill that
  // was not used yet, rests_ creates an entry with 0 s left, so it counts as rested.
  const bool isHere = skill.id != ESkill_ID_ChainLighting || room_.zone.chainLightning;
  return isHere && rests_[skill.id].left <= 0 && room_.roomData.energy->energy >= skill.costEnergy;
}

void EnergySkills::pick(const EnergySkill& skill) {
  const SeatRecord* own = room_.ownSeat();
  if (!own || !isReady(skill)) return;
  if (own->weapon.kind == SeatRecord::Weapon::SkyGun) return newTip("星空炮期间不能使用技能");
  HeldWeapons& hand = *room_.part<HeldWeapons>();
  if (hand.warnIfAiming()) return;
  slide(false);

  const Kind& kind = kindOf(skill.id);
  const bool isHook = skill.id == ESkill_ID_Hook;
  // The touched callback keeps a reference to the table's record, which therefore has to outlive
  // the aiming. The ended callback undoes what pick() shows below, so anything added there needs
  // its counterpart here.
  hand.startAiming({.what = kind.what,
                    .touched = [this, &skill](Vec2 point) { return aim(skill, point); },
                    .ended =
                        [this] {
                          // Without this, the timer of this use could go off later and end the
                          // aiming of the next skill.
                          stopActionByTag(kLetGo);
                          part("Node_ready").removeAllChildren();
                          setShown("Text_guide", false);
                          setPicture("Button_energy", "game/cannonskill/skill_icon.png");
                          room_.part<FishField>()->showTargets(false, false);
                        }});
  setPicture("Button_energy", "game/cannonskill/cancel_icon.png");
  setShown("Text_guide", kind.guide.get() < kGuided);
  Node& ready = part("Node_ready");
  ready.setPosition(room_.fieldView.inFrontOf(own->seat, 70));
  showEffect(kind.ring, ready, {});
  // The name lets showSkill() remove this effect alone, while the ring stays until the aiming
  // ends.
  if (*kind.ready) showEffect(kind.ready, ready, {}).setName("Ready");
  if (isHook) room_.part<FishField>()->showTargets(true, false);
}

// Returns whether a request was sent.
bool EnergySkills::aim(const EnergySkill& skill, Vec2 point) {
  const bool isHook = skill.id == ESkill_ID_Hook;
  const FishField& field = *room_.part<FishField>();
  if (!room_.ownSeat()) return false;
  if (!room_.ownSeat()->canPaySkill(skill.id)) {
    newTip("您的鱼币不足");
    return false;
  }
  // The hook passes over fish that it cannot pull and gives no message. The lightning accepts any
  // fish here and explains a refusal afterwards.
  const Fish* fish = field.fishAt(
      point, [isHook](const Fish& one) { return !isHook || FishField::isHookTarget(one); });
  if (!fish) return false;
  if (!isHook && !fish->kind.refusesLightning.empty()) {
    newTip(fish->kind.refusesLightning);
    return false;
  }
  cmd("kvor_use_energy_skill",
      {{"energySkillType", skill.id}, {"attackFishId", Value::list({fish->id})}});
  return true;
}

bool EnergySkills::isPicked(int skill) const {
  return room_.part<HeldWeapons>()->aimed() == kindOf(skill).what;
}

// Deselects the skill after this time, even if the server sends nothing more.
void EnergySkills::deselectAfter(double after) {
  // The tag keeps a single timer, since a later call replaces the earlier wait: showLightning()
  // puts its 1.2 s in place of the 3 s that showSkill() allows for the flight.
  stopActionByTag(kLetGo);
  runAction(sequence(wait(after), call([this] { room_.part<HeldWeapons>()->stopAiming(); })),
            kLetGo);
}

// --- Server messages ---

void EnergySkills::showSkill(SeatRecord& seat, const Value& message) {
  const EnergySkill* skill = tables().skills.getRecordById(int(message["energySkillType"].toInt()));
  if (!skill) return;
  double lasts = 0;
  const Value& hook = message["energySkillHook"];
  for (const Value& caught : hook["grapFishInfo"]) {
    const Vec2 to{float(caught["destinationX"].toDouble()),
                  float(caught["destinationY"].toDouble())};
    // The destination is divided by 100 first, so 64000 becomes 640 before toScreen() maps it. The
    // flight takes at least 0.1 s, even if runTime is 0.
    const HookThrow thrown{
        seat.seat, caught["grapFishId"].toInt(), room_.fieldView.toScreen(to / 100),
        std::max(secondsOf(caught["runTime"]), 0.1), secondsOf(hook["dizzniss"])};
    throwHook(room_, *this, thrown);
    // This ends as the longest throw at a fish that is still on the field. If there is none, it
    // stays 0 and the skill is deselected without a wait.
    if (room_.part<FishField>()->find(thrown.fish)) lasts = std::max(lasts, thrown.seconds);
  }
  const Value& chain = message["energyChainLighting"];
  for (size_t i = 0; i < chain["bulletId"].size(); ++i) {
    constexpr double kFlight = 3;
    // Entries with the same index in bulletId, lockFishId and speed belong together. The speed is
    // raised to at least 10,000 and then divided by 100, so no bolt is slower than 100.
    const Bolt bolt{seat.seat, chain["bulletId"][i].toInt(), chain["lockFishId"][i].toInt(),
                    float(std::max(chain["speed"][i].toDouble(100'000), 10'000.) / 100)};
    shootBolt(room_, *this, bolt);
    if (room_.part<FishField>()->find(bolt.fish)) lasts = kFlight;
  }
  if (const int64_t cost = message["costFishCoin"].toInt()) room_.addGold(seat, -cost);
  if (!seat.isSelf) return;

  room_.roomData.energy->use(message["costEnergy"].toInt());
  // The cooldown began when the skill was used. The time since then is limited to the cooldown,
  // because a new season may have reset the room's clock to 0.
  const double total = secondsOf(message["cdTime"]);
  const double passed = room_.clock.now() - room_.clock.at(message["startTime"]);
  // With a cooldown of 10 s, a start 4 s ago leaves 6 s, one 15 s ago leaves 0, and one that seems
  // to lie ahead leaves all 10. The total is at least 0.01 because fill() divides by it.
  rests_[skill->id] = {total - std::clamp(passed, 0., total), std::max(total, 0.01)};
  const Setting<int>& guide = kindOf(skill->id).guide;
  if (guide.get() < kGuided) guide.set(guide.get() + 1);
  refresh();
  if (!isPicked(skill->id)) return;  // deselected; something else may be selected now
  room_.part<FishField>()->showTargets(false, false);
  if (Node* ready = part("Node_ready").findChild("Ready")) ready->removeFromParent();
  deselectAfter(lasts);
}

void EnergySkills::showLightning(const SeatRecord& seat, const Value& fish) {
  std::vector<Vec2> points;
  // A fish that has left the field is skipped, and the lightning then joins its neighbours
  // directly.
  for (const Value& id : fish)
    if (const Fish* one = room_.part<FishField>()->find(id.toInt())) points.push_back(one->aim());
  strikeChain(*this, points);
  if (seat.isSelf && isPicked(ESkill_ID_ChainLighting)) deselectAfter(kChain);
}

REGISTER_ROOM_PART(EnergySkills, RoomLayer::Seats);

static const bool energy = Room::addHandlers({
    {"kvor_use_energy_skill_success",
     [](Room& room, SeatRecord& seat, const Value& message) {
       room.part<EnergySkills>()->showSkill(seat, message);
     }},
    {"kvor_use_energy_skill_fail",
     [](Room& room, const Value&) { room.part<HeldWeapons>()->answered(); }},
    {"kvor_chain_lighting_bullet_bomb",
     [](Room& room, SeatRecord& seat, const Value& message) {
       room.part<EnergySkills>()->showLightning(seat, message["fishId"]);
     }},
});
