// The skills that use the energy of the player's shots: the hook and the lightning. A ring at the
// edge shows the energy. Its button opens the panel with the skills; if a skill is selected, it
// deselects that.
#pragma once

#include <map>

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

struct EnergySkill;

class EnergySkills : public PartsNode {
 public:
  explicit EnergySkills(Room& room);

  void handleUsedSkill(SeatRecord& seat, const Value& message);
  // Strikes these fish, one after the other.
  void showLightning(const SeatRecord& seat, const Value& fishIds);
  void setOpen(bool isOpen);  // the panel
  bool isOpen() const { return isOpen_; }
  Signal<> opened;

 private:
  struct Cooldown {
    double secondsLeft = 0, totalSeconds = 1;
  };

  void refresh();
  void fillSlots();
  void togglePanelOrStopAiming();
  bool isReady(const EnergySkill& skill);
  void select(const EnergySkill& skill);
  bool useSkill(const EnergySkill& skill, Vec2 point);
  bool isSelected(int skillId) const;
  void deselectAfter(double delay);

  Room& room_;
  bool isSeatOnLeft_ = true, isOpen_ = false;
  int64_t shownEnergy_ = -1;
  Value shownSlots_;                   // as they are displayed
  std::map<int, Cooldown> cooldowns_;  // by the id of the skill
};
