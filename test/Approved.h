// Compares screens with approved texts, to find mistakes that have no separate test, such as a
// price from the wrong field or a button that claims the wrong reward. Tests that open a screen
// anyway record its texts, numbers and items. They also record which requests each button sends and
// what appears then. test/approved/ has a file for each such test, with a block for each screen.
//
//   ./check EveryScreen             fails and prints the lines that differ
//   APPROVE=1 ./check EveryScreen   saves the new texts. Read the difference before you commit it.
//                                   To drop the blocks of deleted screens, delete the file first
//
// Positions, sizes and frames are not recorded, so that a layout can be changed. Texts that change
// by themselves, such as a countdown, are not recorded either.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/node/Node.h"
#include "peer/server/GameServer.h"

// Returns a request and its record as text, such as "vip_award_get index=2".
std::string requestText(const std::string& request, const Value& record);

class Approved {
 public:
  explicit Approved(GameServer& game);
  ~Approved() { game_.onRequest = nullptr; }

  void recordScreen(const Node& screen);            // records everything that is visible
  void preparePress();                              // call this before pressing a button
  void recordPress(const std::string& buttonName);  // records what the button has changed
  void compareWithFile(const std::string& fileName, const std::string& screenName) const;

 private:
  GameServer& game_;
  std::vector<std::string> sentRequests_, recordedLines_;
  // The texts that were visible before the button was pressed.
  std::multiset<std::string> previousTexts_;
};
