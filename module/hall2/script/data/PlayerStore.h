// Who the player is and what the player owns: the record of the login reply and the grow table, the
// number of each thing by its id. Gold, diamonds, head and VIP level live in the grow table alone.
#pragma once

#include <cstdint>
#include <unordered_map>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class PlayerStore : public Object {
 public:
  enum Grow { GOLD = 100001, DIAMOND = 100010, VIP = 100200, PLAYER_LOGO = 100202 };

  // With the grow id that changed. Listeners redraw from the store; they never add up.
  Signal<int> changed;

  void setPlayer(const Value& info);  // merged into what is known
  const Value& getPlayer() const { return player_; }
  int64_t getPlayerId() const { return player_["playerId"].toInt(); }

  int64_t grow(int id) const;
  bool hasGrow(int id) const { return grows_.contains(id); }
  void setGrow(int id, int64_t value);
  void setGrows(const Value& ids,
                const Value& values);  // parallel lists, as long as the shorter one

  void resetData();

 private:
  Value player_;
  std::unordered_map<int, int64_t> grows_;
};
