// Shows what an energy skill does and costs. The argument is {id}. The game doesn't open it yet.
#include "module/kelpora/script/data/TableCannonSkill.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

struct PopupEnergySkillDetail : ViewBase {
  PopupEnergySkillDetail() : ViewBase("kelpora/res/popup/PopupEnergySkillDetail.csb") {}

  void onCreate() override {
    closeOnMaskTap(SoundCue::Click);
    const EnergySkill* skill = tables().energySkills.getRecordById(int(arguments()["id"].toInt()));
    if (!skill) return setText("Text_name", "没有这个技能");
    setPicture("Image_icon", skill->icon);
    setText("Text_name", skill->name);
    setText("Text_energy", "能量 " + std::to_string(skill->costEnergy));
    setText("Text_coin", "金币 " + std::to_string(skill->costFishcoin) + "X倍率");
    setShown("Text_coin", skill->costFishcoin > 0);
    setText("Text_desc", skill->desc);
  }
};
REGISTER_POPUP("energyskill", PopupEnergySkillDetail);

}  // namespace
