// How the stand-in servers say what they have to say. Sensible servers differ in that, and the game
// has to be right with every one. A test chooses, a walk, or the environment of the game or of the
// program `servers`: MOOD="no-zeros rich". In any order:
//   no-zeros      whatever is 0, false or "" is left out, "optional" or not, except for gold, which
//                 has to be said: see docs/servers.md
//   totals-first  what the player owns now is told before the reply that says what he has won,
//   totals-alone  or in place of that,
//   totals-never  or not at all; else after it
//   rich          packs of five things, boards of fourteen players, ranks down to one million
//   poor          packs of one thing, and boards on which nobody stands yet
//   slow          each message is under way for a while
#pragma once

#include <set>
#include <string>

#include "engine/core/Value.h"

struct Mood {
  explicit Mood(const std::string& words = "");  // throws for a word that is none of these

  bool saysZeros = true;
  enum class Totals { Last, First, Alone, Never } totals = Totals::Last;
  enum class Lists { Usual, Rich, Poor } lists = Lists::Usual;
  bool isSlow = false;

  bool is(const std::string& word) const { return words_.contains(word); }
  Value order(Value replies) const;        // of all messages that answer one request
  Value told(const Value& message) const;  // what is in one of them

 private:
  Value withLists(const Value& message) const;

  std::set<std::string> words_;
};
