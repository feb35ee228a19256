// The buttons of the player's props: next to his gun, and at the right edge the prop that summons
// the zone's boss.
#pragma once

#include <vector>

#include "module/kelpora/script/room/Room.h"

class SkillButton;

class SkillBar : public Node {
 public:
  explicit SkillBar(Room& room);

  SkillButton* button(int propId) const;  // null if the room doesn't have this prop
  Vec2 firstButtonPosition() const;       // the middle of the first button

 private:
  void refresh();

  Room& room_;
  std::vector<SkillButton*> buttons_;
};
