// Goods that a show reveals. They are the winner's from the server's message on, and he sees them
// counted when the show lets go of them, at the latest when it is gone. Unlike HeldPrizes they
// belong to any seat: coins fly there, and a list tells only of what the player's own show could
// not tell him, since it ended too early.
#pragma once

#include <functional>
#include <vector>

#include "module/kelpora/script/room/Room.h"

class Winnings {
 public:
  // Coins are added here, too, unless the message has told the new total.
  Winnings(Room& room, SeatRecord& seat, const Value& items);
  Winnings(Winnings&&) = default;
  ~Winnings();

  // They fall from a row there and fly home, once.
  void fall(Vec2 middle = {640, 190});
  void reveal();                                  // without any show
  const Value& listed();                          // for a list, which outlives the show
  Hold takeCoins() { return std::move(coins_); }  // for who lets them burst

  const int seat;
  Value items;

 private:
  Room& room_;
  bool isTold_;
  std::vector<Hold> held_;
  Hold coins_;
};

// The own player's: a list tells of them, and they fall when that closes.
void award(Room& room, const Value& items, std::function<void()> then = {});
