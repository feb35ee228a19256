// The table of playing cards that lies over the room of the palace. Fish drop cards on it; two
// alike take what lies between them, and whoever laid the second one is paid for it.
#pragma once

#include <deque>

#include "module/kelpora/script/hud/HudButtons.h"
#include "module/public/script/mvc/Parts.h"

class GoldMedal : public PartsNode {
 public:
  explicit GoldMedal(Room& room);

  void lay(const Value& cards);  // the whole table, whatever was still to be shown
  void drop(const Value& record);
  // The coins for what was taken, from the table to the seat.
  void pay(SeatRecord& seat, const Value& record);
  const Value& cards() const { return table_; }
  Signal<> changed;

 private:
  struct Drop {
    Value before, after;
    int card;
    bool takes;
  };
  void showNext();
  void show(const Value& cards);
  void blinkTaken(const Drop& drop);

  Room& room_;
  Value table_ = Value::list();
  bool isLaid_ = false;
  std::deque<Drop> drops_;
  std::vector<Row> shown_;
};

// A card as it lies on the table; "K".
void showCard(const Row& row, int card);
