// What somebody has approved: the words, numbers and goods that stand on a screen, what each of its
// buttons asks the servers, and what comes up then. Tests that open a screen anyway tell what they
// see; test/approved/ holds what it was when somebody read it, a block a screen. So a price from
// the wrong field and a button for the wrong gift are seen without a row of their own.
//
//   ./check EveryScreen             fails with the lines that differ
//   APPROVE=1 ./check EveryScreen   writes them down, for whoever has read them; the block of a
//                                   screen that is gone stays until the file is removed first
//
// Places, sizes and frames aren't told, so that a layout can be changed. What runs by itself, such
// as a countdown, is left out: it reads otherwise a second later.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "peer/GameServer.h"

// "vip_award_get index=2": a request with its record.
std::string lineOf(const std::string& request, const Value& record);

class Approved {
 public:
  explicit Approved(GameServer& game);
  ~Approved() { game_.onRequest = nullptr; }

  void opened(const Node& screen);          // tells all that stands there
  void pressing();                          // a button will be pressed
  void pressed(const std::string& button);  // tells what that has brought
  void compare(const std::string& file, const std::string& screen) const;

 private:
  GameServer& game_;
  std::vector<std::string> sent_, lines_;
  std::multiset<std::string> known_;  // what stood there before the button was pressed
};
