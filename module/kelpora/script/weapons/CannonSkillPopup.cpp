// Shows the player's energy and the skills that use it.

#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonSkill.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/room/SkillEnergy.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Ownership depends on the item alone. The cannon level is only used for the text of a locked
// skill.
struct UnlockRule {
  // The cannon level that unlocks the skill, and the item that marks it as owned.
  int skillId, cannonLevel, skillItemId;
};
// The order here is the order on the panel, because row.index is used as the index into this
// table.
constexpr UnlockRule kUnlockRules[] = {
    {KelporaDef::ESkill_ID_Hook, KelporaDef::SHARPPIRATELEVEL,
     Grow::KELPORA_GROW_SKILL_SHARPPIRATE},
    {KelporaDef::ESkill_ID_ChainLighting, KelporaDef::LINKAGELIGHTNING,
     Grow::KELPORA_GROW_BUY_SKILL_LINKAGELIGHTNING}};

// Fills the skill rows once when it opens, and after that keeps only the energy up to date.
class PopupCannonSkill : public ViewBase {
 public:
  PopupCannonSkill() : ViewBase("kelpora/res/skills/CannonSkill.csb") {}

 private:
  void onCreate() override {
    closeOnMaskTap(SoundCue::Click);
    fillPanel("Panel_skills", "Panel_skill", Value(std::vector<Value>(std::size(kUnlockRules))),
              [](const Row& row, const Value&) { fillSkill(row, kUnlockRules[row.index]); });
    scheduleUpdate([this](double) { showEnergy(); });
    // Shows the energy at once instead of leaving the layout's own text until the first update.
    showEnergy();
  }
  static void fillSkill(const Row& row, const UnlockRule& rule) {
    const EnergySkill* skill = tables().energySkills.getRecordById(rule.skillId);
    // Without a record the row stays as the layout has it.
    if (!skill) return;
    const bool isOwned = data().player.count(rule.skillItemId) > 0;
    row.setPicture("Image_icon", isOwned ? skill->icon : skill->greyIcon);
    row.setText("Text_name", skill->name);
    row.setText("Text_desc", skill->desc);
    // An owned skill that costs 30 shows "能量 30". A locked one with level 100 shows "100倍解锁".
    row.setText("Text_cost", isOwned ? "能量 " + std::to_string(skill->costEnergy)
                                     : std::to_string(rule.cannonLevel) + "倍解锁");
    row.setShown("Image_lock", !isOwned);
  }
  void showEnergy() {
    const Room* room = Room::current();
    // Outside a room there is no energy to read, so the text is 0 of the maximum.
    setText("Text_energy", std::to_string(room ? room->roomData.skillEnergy->points : 0) + "/" +
                               std::to_string(SkillEnergy::maximum()));
  }
};
REGISTER_POPUP("cannonskill", PopupCannonSkill);

}  // namespace
