// What is seen for a moment in a room, or until its owner takes it away: bursts, flashes, boards
// and banners. Each is a row of kelporaconfig/effects.json and looks as its figure does.
//   play("bomb", drops, point, [this] { … });
// It ends in its time even when its art is missing, so the game may wait for that.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/Skeleton.h"
#include "engine/core/Signal.h"

struct Effect {
  std::string name;
  std::string figure;    // as figures.json calls it, or its path; "x.plist" for particles
  std::string movement;  // "" is its first
  bool loops = false;    // until its seconds are over, or else its owner or its parent goes
  double seconds = 0;    // until it ends by itself; 0: as long as its movement
  float scale = 1;
  int z = 0;
  std::string sound;
};

class TableEffects {
 public:
  TableEffects();
  const Effect* find(std::string_view name) const;  // null when there is none
  const std::vector<Effect>& records() const { return records_; }

 private:
  std::vector<Effect> records_;
};

inline Signal<const Effect&> effectBegins;

// What is played can be moved, turned, written on and taken away by who started it; by itself it
// goes right after the call.
Node& play(std::string_view effect, Node& parent, Vec2 at, std::function<void()> then = {});
// What its figure calls so; without such a part, or without a figure, what is played itself.
Node& partOf(Node& played, std::string_view name);
// The text of that name. One that gets too wide for the room it is given is squeezed.
void write(Node& played, std::string_view part, std::string_view text, float room = 0);
