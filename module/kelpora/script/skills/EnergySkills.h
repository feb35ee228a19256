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

  void showSkill(SeatRecord& seat, const Value& message);
  void showLightning(const SeatRecord& seat, const Value& fish);  // these fish, one after the other

 private:
  struct Rest {
    double left = 0, total = 1;  // s
  };

  void refresh();
  void fill();
  void toggle();
  void slide(bool open);
  bool isReady(const EnergySkill& skill);
  void pick(const EnergySkill& skill);
  bool aim(const EnergySkill& skill, Vec2 point);
  bool isPicked(int skill) const;
  void deselectAfter(double after);

  Room& room_;
  bool isLeft_ = true, isOpen_ = false;
  int64_t shown_ = -1;         // the displayed energy
  Value slots_;                // as they are displayed
  std::map<int, Rest> rests_;  // the cooldowns, by skill
};
