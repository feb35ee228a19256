// The style in which the test servers reply. Real servers differ in this, and the game has to work
// with all of them. Set it in a test, in a walk, or with an environment variable of the game or of
// the program `servers`: MOOD="no-zeros rich". These words can be combined:
//   no-zeros      omits all fields that are 0, false or "", even "optional" ones, except for gold,
//                 which must always be sent: see docs/servers.md
//   totals-first  sends the player's new totals before the reply that reports the win
//   totals-alone  sends only the new totals: the reply doesn't list what was won
//   totals-never  sends no new totals. By default, they are sent after the reply
//   rich          packs with five items, leaderboards with fourteen players, ranks to one million
//   poor          packs with one item, and empty leaderboards
//   slow          delays each message
#pragma once

#include <set>
#include <string>

#include "engine/core/Value.h"

struct Mood {
  explicit Mood(const std::string& words = "");  // throws if a word is unknown

  bool sendsZeros = true;
  enum class Totals { Last, First, Alone, Never } totals = Totals::Last;
  enum class Lists { Usual, Rich, Poor } lists = Lists::Usual;
  bool isSlow = false;

  bool is(const std::string& word) const { return words_.contains(word); }
  Value arrangeReplies(Value replies) const;  // orders and adapts the replies to one request
  Value applyTo(const Value& message) const;  // changes the content of a message

 private:
  Value withChangedLists(const Value& message) const;

  std::set<std::string> words_;
};
