// The skills that cost energy, kelporaconfig/energy-skills.json. Shots add to this energy.
#pragma once

#include <string>
#include <vector>

struct EnergySkill {
  int id = 0;  // an ESkillTypeID
  std::string name, desc;
  int costEnergy = 0;    // for one use
  int costFishcoin = 0;  // coins, times the cannon's level
  std::string icon, greyIcon;
};

class TableCannonSkill {
 public:
  TableCannonSkill();
  const std::vector<EnergySkill>& getRecords() const { return records_; }
  const EnergySkill* getRecordById(int id) const;  // null if there is none

 private:
  std::vector<EnergySkill> records_;
};
