/*
 * Lets the player spend the energy from his shots on two aimed skills, and plays both skills for
 * every seat. select() hands a skill to HeldWeapons, which calls useSkill() with the next touch;
 * that only sends the request. Energy, gold and cooldown change when the server's reply reaches
 * handleUsedSkill(), which also starts the animations and plans the end of the aiming. The panel
 * is drawn from cooldowns_ and the room's energy through refresh() and fillSlots(), and
 * shownEnergy_ and shownSlots_ remember what is displayed so that unchanged content isn't drawn
 * again.
 */
#include "module/kelpora/script/weapons/EnergySkills.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/scene/Director.h"
#include "engine/ui/Progress.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonSkill.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/room/SkillEnergy.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/Elapsed.h"
#include "module/kelpora/script/utils/KelporaSaveDataToLocal.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/EnergyAnimations.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/Tray.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

using namespace KelporaDef;

// Marks the pending action of deselectAfter(), so that it can be replaced or stopped without
// touching other actions of this node.
constexpr int kDeselectTag = 1;
// The panel has this many slots even if fewer skills are saved or unlocked; fillSlots() pads the
// list with empty records, which show a lock.
constexpr size_t kSlotCount = 3;
constexpr int kUsesWithHint = 3;  // the first uses of a skill show a hint

// The differences between the two skills.
struct SkillKind {
  int id;
  HeldWeapons::AimKind aimKind;
  int unlockLevel;  // of the cannon
  const char *ringEffect, *readyEffect;
  const Setting<int>& useCountSetting;
};
// The order matters: skillKindOf() uses index 0 for the hook and index 1 for the lightning.
const SkillKind kSkillKinds[] = {
    {ESkill_ID_Hook, HeldWeapons::AimKind::Hook, SHARPPIRATELEVEL, "hookRing", "hookReady",
     KelporaUserDefault::hookUseCount},
    {ESkill_ID_ChainLighting, HeldWeapons::AimKind::Lightning, LINKAGELIGHTNING, "lightningRing",
     "lightningHit", KelporaUserDefault::lightningUseCount}};

// The comparison gives 0 or 1 as the index, so every id other than the lightning's yields the
// entry of the hook.
const SkillKind& skillKindOf(int skillId) {
  return kSkillKinds[skillId == ESkill_ID_ChainLighting];
}

// The x of the closed panel, which slides in from the nearer side.
float closedPanelX(bool isSeatOnLeft) { return isSeatOnLeft ? -220 : 660; }

int64_t maxUnlockedCannonLevel() { return data().player.count(Grow::KELPORA_GROW_GUNMAX); }

}  // namespace

EnergySkills::EnergySkills(Room& room) : room_(room) {
  addChild(loadLayout("kelpora/res/skills/EnergySkills.csb"));
  part("Text_guide").runAction(repeatForever(sequence(fadeTo(0.5, 102), fadeTo(0.5, 255))));
  click("Button_energy", SoundCue::Open, ignoreDoubleTap([this] { togglePanelOrStopAiming(); }));
  click("Button_skills", SoundCue::Open, [] { showPopup("cannonskill"); });
  // A touch that reaches the trigger closes the panel, so it doesn't stay in the way while the
  // player shoots.
  room.part<Trigger>()->touched.connect(this, [this](Vec2) { setOpen(false); });
  room.playerSeated.connect(this, [this](const SeatRecord&) { refresh(); });
  room.playerLeft.connect(this, [this](int) { refresh(); });
  // A higher cannon level can unlock a skill, or the whole ring, so both are checked again at
  // once.
  data().player.changed.connect(this, [this](int growId) {
    if (growId == Grow::KELPORA_GROW_GUNMAX) refresh();
    // The hook was unlocked. Its energy is part of the room's state, so that is requested again.
    if (isRunning() && growId == Grow::KELPORA_GROW_SKILL_SHARPPIRATE &&
        room_.roomData.skillEnergy->coinsPerPoint)
      cmd("kvor_sync");
  });
  // Each shot adds energy, and the cooldowns end.
  scheduleUpdate([this, secondsSinceLastCall = Elapsed()](double) mutable {
    const double seconds = secondsSinceLastCall();
    bool hasCooldownEnded = false;
    // Testing secondsLeft > 0 before subtracting makes each cooldown report its end only once.
    // With 0.01 s left and a step of 0.016 s it drops to -0.006 and counts as ended; in the next
    // frame it is skipped.
    for (auto& [id, cooldown] : cooldowns_)
      hasCooldownEnded |= cooldown.secondsLeft > 0 && (cooldown.secondsLeft -= seconds) <= 0;
    if (hasCooldownEnded || shownEnergy_ != room_.roomData.skillEnergy->points) refresh();
  });
  refresh();
  // Hits that are still pending when the room is built are sent now. The two connections below do
  // the same before the player leaves and when the program goes to the background.
  reportPendingBoltHits(room);
  roomEntry().onBeforeLeaving.connect(this, [&room] { reportPendingBoltHits(room); });
  director().onBackground.connect(this, [&room] { reportPendingBoltHits(room); });
}

// Brings the ring, and the panel if it is open, up to date with the seat, the energy and the
// cannon level. It can be called at any time and as often as needed.
void EnergySkills::refresh() {
  const SeatRecord* ownSeat = room_.ownSeat();
  const SkillEnergy& energy = *room_.roomData.skillEnergy;
  // Everything stays hidden until the player's own seat has its full record, the room has sent a
  // rate for the energy, and the cannon level reaches that of the hook.
  const bool hasSkills = ownSeat && ownSeat->hasFullRecord && energy.coinsPerPoint > 0 &&
                         maxUnlockedCannonLevel() >= SHARPPIRATELEVEL;
  setShown("Node_energy", hasSkills);
  if (!hasSkills) return;
  isSeatOnLeft_ = room_.fieldView.isLeft(ownSeat->seatNumber);
  part("Node_ring").setPosition(isSeatOnLeft_ ? 100 : 1150, room_.fieldView.visibleArea().y + 146);
  part("Panel_window")
      .setPosition(isSeatOnLeft_ ? 300 : 980, room_.fieldView.visibleArea().y + 256);
  // A closed panel is moved to the side of the seat, but not during a slide, because that would
  // fight with the running action.
  if (!isOpen_ && !part("Panel_skills").actionCount())
    part("Panel_skills").setPositionX(closedPanelX(isSeatOnLeft_));
  shownEnergy_ = energy.points;
  // The lower limit of 1 prevents a division by zero while the maximum is 0. With 30 of 120 points
  // the ring shows 25 percent.
  part<RadialProgress>("Radial_energy")
      .setPercent(float(100 * shownEnergy_) / float(std::max<int64_t>(SkillEnergy::maximum(), 1)));
  if (isOpen_) fillSlots();
}

// The energy changes with every shot. But the panel is filled again only if a skill becomes ready
// or stops being ready, since a finger may be on a button.
void EnergySkills::fillSlots() {
  // This value describes what the player will see and is compared with the last one. It holds
  // `ready` instead of the energy itself: if a skill costs 100 points, going from 40 to 41 leaves
  // the value equal and the buttons untouched.
  Value slots = Value::list();
  for (const Value& savedSkill : KelporaSaveDataToLocal::getSavedCannonSkills()) {
    const int skillId = int(savedSkill["id"].toInt());
    const EnergySkill* skill = tables().energySkills.getRecordById(skillId);
    if (skill && maxUnlockedCannonLevel() >= skillKindOf(skillId).unlockLevel)
      slots.push({{"id", skillId}, {"ready", isReady(*skill)}});
  }
  while (slots.size() < kSlotCount) slots.push(Value::record());
  if (slots == shownSlots_) return;
  shownSlots_ = slots;
  fillPanel(
      "Panel_slots", "Panel_slot", slots,
      [this](Row row, const Value& slot) {
        // The padding records have no skill, so the pointer is null and the row shows only the
        // lock.
        const EnergySkill* skill = tables().energySkills.getRecordById(int(slot["id"].toInt()));
        row.setShown("Image_lock", !skill);
        row.setShown("Image_skill", skill);
        row.setShown("Node_cost", skill && skill->costFishcoin);
        if (!skill) return;
        const bool isSkillReady = slot["ready"].toBool();
        // For a skill that hasn't been used yet this creates the default entry, 0 s left of 1 s,
        // so the division below gives 0.
        const Cooldown& cooldown = cooldowns_[skill->id];
        row.setPicture("Image_skill", isSkillReady ? skill->icon : skill->greyIcon);
        row.setText("Text_cost", std::to_string(skill->costFishcoin) + "倍炮台消耗", 92);
        auto& cooldownRing = row.part<RadialProgress>("Radial_rest");
        // With 3 s left of 12 s the ring starts at 25 percent.
        cooldownRing.setPercent(
            float(std::max(cooldown.secondsLeft / cooldown.totalSeconds, 0.) * 100));
        // The ring then runs down to 0 by itself over the remaining time, because the panel isn't
        // filled again while the cooldown runs.
        if (cooldown.secondsLeft > 0) cooldownRing.runAction(progressTo(cooldown.secondsLeft, 0));
        if (isSkillReady) row.click([this, skill] { select(*skill); });
      },
      1);
}

// Opens or closes the panel. If the player is aiming with a skill, stops that instead.
void EnergySkills::togglePanelOrStopAiming() {
  room_.part<GunMenu>()->close();
  const bool isSkillSelected = isSelected(ESkill_ID_Hook) || isSelected(ESkill_ID_ChainLighting);
  isSkillSelected ? room_.part<HeldWeapons>()->stopAiming() : setOpen(!isOpen_);
}

// A call during the slide of 0.2 s is ignored, not queued, so callers can't rely on the panel
// having the requested state afterwards; isOpen() tells.
void EnergySkills::setOpen(bool isOpen) {
  Node& panel = part("Panel_skills");
  if (isOpen == isOpen_ || panel.actionCount()) return;
  isOpen_ = isOpen;
  // Forgetting the displayed slots forces fillSlots() to fill the panel even if the same skills
  // are ready as last time. The cooldown rings would otherwise show old values.
  shownSlots_ = {};
  if (isOpen) {
    fillSlots();
    if (Tray* tray = room_.part<Tray>()) tray->setOpen(false);  // it would cover the panel
    opened();
  }
  panel.runAction(moveTo(0.2, {isOpen ? 220 : closedPanelX(isSeatOnLeft_), panel.getPositionY()}));
}

// --- Use ---

bool EnergySkills::isReady(const EnergySkill& skill) {
  // The zone can forbid the lightning but not the hook. Energy equal to the cost is enough.
  const bool isAllowed = skill.id != ESkill_ID_ChainLighting || room_.zone.allowsChainLightning;
  return isAllowed && cooldowns_[skill.id].secondsLeft <= 0 &&
         room_.roomData.skillEnergy->points >= skill.costEnergy;
}

void EnergySkills::select(const EnergySkill& skill) {
  const SeatRecord* ownSeat = room_.ownSeat();
  // The button was filled earlier, so the seat and the readiness are checked again at the moment
  // of the click.
  if (!ownSeat || !isReady(skill)) return;
  if (ownSeat->specialWeapon.kind == SeatRecord::Weapon::SkyGun)
    return newTip("星空炮期间不能使用技能");
  HeldWeapons& weapons = *room_.part<HeldWeapons>();
  // Shows its own tip if something else is already being aimed, so a skill never replaces another
  // aim here.
  if (weapons.warnIfAiming()) return;
  setOpen(false);

  const SkillKind& kind = skillKindOf(skill.id);
  const bool isHook = skill.id == ESkill_ID_Hook;
  // The lambda keeps a reference to the skill, so the record in the table must outlive the aiming.
  // `onEnd` undoes everything that is set up below, whether the skill was used or cancelled; a new
  // effect of the selection has to be removed there too.
  weapons.startAiming({.kind = kind.aimKind,
                       .onTouch = [this, &skill](Vec2 point) { return useSkill(skill, point); },
                       .onEnd =
                           [this] {
                             // Without this, a deselection planned for this use could later cancel
                             // the next thing that the player aims.
                             stopActionByTag(kDeselectTag);
                             part("Node_ready").removeAllChildren();
                             setShown("Text_guide", false);
                             setPicture("Button_energy", "game/cannonskill/skill_icon.png");
                             room_.part<FishField>()->showHookAndTorpedoTargets(false, false);
                           }});
  setPicture("Button_energy", "game/cannonskill/cancel_icon.png");
  // The hint appears while the count is 0, 1 or 2. handleUsedSkill() raises it, so cancelled
  // attempts don't count.
  setShown("Text_guide", kind.useCountSetting.get() < kUsesWithHint);
  Node& readyNode = part("Node_ready");
  readyNode.setPosition(room_.fieldView.inFrontOf(ownSeat->seatNumber, 70));
  showEffect(kind.ringEffect, readyNode, {});
  // The name lets handleUsedSkill() remove this effect alone when the skill is used, while the
  // ring stays until the aiming ends.
  if (*kind.readyEffect) showEffect(kind.readyEffect, readyNode, {}).setName("Ready");
  if (isHook) room_.part<FishField>()->showHookAndTorpedoTargets(true, false);
}

// Returns whether a request was sent.
bool EnergySkills::useSkill(const EnergySkill& skill, Vec2 point) {
  const bool isHook = skill.id == ESkill_ID_Hook;
  const FishField& field = *room_.part<FishField>();
  if (!room_.ownSeat()) return false;
  // Checked before the fish, so a player without enough gold gets the tip wherever he touches.
  if (!room_.ownSeat()->canPaySkill(skill.id)) {
    newTip("您的鱼币不足", 3);
    return false;
  }
  // For the hook, only fish that it can pull are candidates. The lightning accepts every fish here
  // and refuses afterwards, so that the player learns the reason from a tip.
  const Fish* fish = field.fishAt(point, [isHook](const Fish& candidate) {
    return !isHook || FishField::isHookTarget(candidate);
  });
  // Returning false leaves the aiming active without a waiting time, so the player can try again
  // with his next touch.
  if (!fish) return false;
  if (!isHook && !fish->kind.lightningRefusalText.empty()) {
    newTip(fish->kind.lightningRefusalText);
    return false;
  }
  // Nothing is deducted yet. That happens in handleUsedSkill(), so a refused request needs no
  // correction.
  cmd("kvor_use_energy_skill",
      {{"energySkillType", skill.id}, {"attackFishId", Value::list({fish->id})}});
  return true;
}

bool EnergySkills::isSelected(int skillId) const {
  return room_.part<HeldWeapons>()->aimKind() == skillKindOf(skillId).aimKind;
}

// Deselects the skill after this time, even if the server sends nothing more.
void EnergySkills::deselectAfter(double delay) {
  // Only the latest call counts. After a bolt was shot the delay is 3 s, but when its hit is
  // reported, showLightning() replaces this with the time of the chain.
  stopActionByTag(kDeselectTag);
  runAction(sequence(wait(delay), call([this] { room_.part<HeldWeapons>()->stopAiming(); })),
            kDeselectTag);
}

// --- Server messages ---

void EnergySkills::handleUsedSkill(SeatRecord& seat, const Value& message) {
  const EnergySkill* skill =
      tables().energySkills.getRecordById(int(message["energySkillType"].toInt()));
  if (!skill) return;
  double animationSeconds = 0;
  const Value& hook = message["energySkillHook"];
  // The message can pull several fish, each with its own destination and duration; the aiming ends
  // after the longest of them.
  for (const Value& caughtFish : hook["grapFishInfo"]) {
    const Vec2 destination{float(caughtFish["destinationX"].toDouble()),
                           float(caughtFish["destinationY"].toDouble())};
    // Destinations arrive in hundredths of a point and are turned to the view of the player's own
    // seat, so 64000 becomes 640 before the flip. The duration is at least 0.1 s, even if the
    // message has none.
    const HookThrow hookThrow{seat.seatNumber, caughtFish["grapFishId"].toInt(),
                              room_.fieldView.flipForOwnSeat(destination / 100),
                              std::max(secondsFromMillis(caughtFish["runTime"]), 0.1),
                              secondsFromMillis(hook["dizzniss"])};
    throwHook(room_, *this, hookThrow);
    // A fish that isn't in the field doesn't extend the aiming. If none is found, animationSeconds
    // stays 0 and the skill is deselected without a wait.
    if (room_.part<FishField>()->find(hookThrow.fishId))
      animationSeconds = std::max(animationSeconds, hookThrow.totalSeconds);
  }
  const Value& chain = message["energyChainLighting"];
  // The lists run in parallel: entry i of each belongs to the same bolt.
  for (size_t i = 0; i < chain["bulletId"].size(); ++i) {
    constexpr double kFlightSeconds = 3;
    // The speed also comes in hundredths. A missing one counts as 100,000, which is 1000 points
    // per second, and the lower limit of 10,000 gives 100.
    const Bolt bolt{seat.seatNumber, chain["bulletId"][i].toInt(), chain["lockFishId"][i].toInt(),
                    float(std::max(chain["speed"][i].toDouble(100'000), 10'000.) / 100)};
    shootBolt(room_, *this, bolt);
    if (room_.part<FishField>()->find(bolt.fishId)) animationSeconds = kFlightSeconds;
  }
  // Everything up to here applies to all seats. What follows concerns only the player's own
  // energy, cooldown and selection.
  if (const int64_t cost = message["costFishCoin"].toInt()) room_.addGold(seat, -cost);
  if (!seat.isSelf) return;

  room_.roomData.skillEnergy->use(message["costEnergy"].toInt());
  // The cooldown began when the skill was used. The time since then is limited to the cooldown,
  // because a new season may have reset the room's clock to 0.
  const double totalSeconds = secondsFromMillis(message["cdTime"]);
  // With a cooldown of 20 s and a message that is 2 s old, 18 s remain. If the clock was reset and
  // the difference is -500, it is limited to 0 and the full 20 s remain.
  const double elapsed = room_.clock.now() - room_.clock.toRoomTime(message["startTime"]);
  // The total is at least 0.01 s because fillSlots() divides by it.
  cooldowns_[skill->id] = {totalSeconds - std::clamp(elapsed, 0., totalSeconds),
                           std::max(totalSeconds, 0.01)};
  const Setting<int>& useCountSetting = skillKindOf(skill->id).useCountSetting;
  if (useCountSetting.get() < kUsesWithHint) useCountSetting.set(useCountSetting.get() + 1);
  refresh();
  if (!isSelected(skill->id)) return;  // deselected; something else may be selected now
  room_.part<FishField>()->showHookAndTorpedoTargets(false, false);
  // The skill can't be aimed again during the animation, so the sign that it is ready goes first;
  // `onEnd` removes the rest.
  if (Node* readyEffect = part("Node_ready").findChild("Ready")) readyEffect->removeFromParent();
  deselectAfter(animationSeconds);
}

void EnergySkills::showLightning(const SeatRecord& seat, const Value& fishIds) {
  std::vector<Vec2> fishPositions;
  // Fish that have already left the field are skipped, and the chain joins the remaining ones in
  // the order of the message.
  for (const Value& id : fishIds)
    if (const Fish* fish = room_.part<FishField>()->find(id.toInt()))
      fishPositions.push_back(fish->aimPoint());
  showLightningChain(*this, fishPositions);
  if (seat.isSelf && isSelected(ESkill_ID_ChainLighting)) deselectAfter(kChainSeconds);
}

REGISTER_ROOM_PART(EnergySkills, RoomLayer::Seats);

// A refusal only ends the wait for the reply: the skill stays selected, and the next touch sends a
// new request.
static const bool areHandlersAdded = Room::addHandlers({
    {"kvor_use_energy_skill_success",
     [](Room& room, SeatRecord& seat, const Value& message) {
       room.part<EnergySkills>()->handleUsedSkill(seat, message);
     }},
    {"kvor_use_energy_skill_fail",
     [](Room& room, const Value&) { room.part<HeldWeapons>()->handleRefusal(); }},
    {"kvor_chain_lighting_bullet_bomb",
     [](Room& room, SeatRecord& seat, const Value& message) {
       room.part<EnergySkills>()->showLightning(seat, message["fishId"]);
     }},
});
