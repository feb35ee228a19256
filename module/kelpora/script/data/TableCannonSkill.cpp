/*
 * Loads the energy skills when constructed and finds them by id. The column list ties the JSON
 * names to the fields; "img" and "disable" are the normal and the grey icon. Pointers from
 * getRecordById() point into records_, so they are valid only as long as the table lives.
 */
#include "module/kelpora/script/data/TableCannonSkill.h"

#include "module/kelpora/script/data/TableRows.h"

template <>
const Columns<EnergySkill>& columns<EnergySkill>() {
  using Skill = EnergySkill;
  static const Columns<Skill> all{{"id", &Skill::id},
                                  {"name", &Skill::name},
                                  {"desc", &Skill::desc},
                                  {"costEnergy", &Skill::costEnergy},
                                  {"costFishcoin", &Skill::costFishcoin},
                                  {"img", &Skill::icon},
                                  {"disable", &Skill::greyIcon}};
  return all;
}

TableCannonSkill::TableCannonSkill() : records_(readRows<EnergySkill>("energy-skills")) {}

const EnergySkill* TableCannonSkill::getRecordById(int id) const {
  return findRow(records_, &EnergySkill::id, id);
}
