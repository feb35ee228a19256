// The skills that own shots gather energy for: the hook and the lightning. A ring at the edge shows
// the energy; its button slides them out, and with one in hand puts that back.
#pragma once

#include <map>

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

struct EnergySkill;

class EnergySkills : public PartsNode {
 public:
  explicit EnergySkills(Room& room);

  void used(SeatRecord& seat, const Value& news);
  void struck(const SeatRecord& seat, const Value& fish);  // by the lightning, one after the other

 private:
  struct Rest {
    double left = 0, total = 1;  // s
  };

  void refresh();
  void fill();
  void slide(bool open);
  bool isReady(const EnergySkill& skill);
  void pick(const EnergySkill& skill);
  bool aim(const EnergySkill& skill, Vec2 point);
  bool isPicked(int skill) const;
  void letGo(double after);

  Room& room_;
  bool isLeft_ = true, isOpen_ = false;
  int64_t shown_ = -1;         // energy
  Value slots_;                // as they are on show
  std::map<int, Rest> rests_;  // by skill
};
