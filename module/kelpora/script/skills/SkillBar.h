// The props of the own player, beside his gun, and at the right edge the one that summons the
// zone's boss.
#pragma once

#include <vector>

#include "module/kelpora/script/room/Room.h"

class SkillButton;

class SkillBar : public Node {
 public:
  explicit SkillBar(Room& room);

  SkillButton* button(int prop) const;  // null when this room has none
  Vec2 corner() const;                  // the middle of the first one

 private:
  void refresh();

  Room& room_;
  std::vector<SkillButton*> buttons_;
};
