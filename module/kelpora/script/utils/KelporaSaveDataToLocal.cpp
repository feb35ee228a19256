#include "module/kelpora/script/utils/KelporaSaveDataToLocal.h"

#include "engine/file/Files.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaDef.h"

// Null if the player has no list, or if the file is missing or can't be read.
static Value savedList(const char* file) {
  const Value lists =
      files().readJson(std::string("update/module/kelpora/res/config/") + file + ".json");
  return lists[std::to_string(data().player.getPlayerId())];
}

Value KelporaSaveDataToLocal::getSavedCannonSkills() {
  Value skills = savedList("fish_ChoosedSkills");
  if (skills.isList()) return skills;
  for (const int id : {KelporaDef::ESkill_ID_Hook, KelporaDef::ESkill_ID_ChainLighting})
    skills.push({{"id", id}});
  return skills;
}

Value KelporaSaveDataToLocal::getLuckyDrawData() {
  const Value draws = savedList("fish_LuckyDraw");
  return draws.isList() ? draws : Value::list();
}
