// The gold medal game: a table of playing cards in the palace's room. Fish drop cards on it. If two
// cards are alike, they and the cards between them are taken. The player who has added the second
// one gets coins for them.
#pragma once

#include <deque>

#include "module/kelpora/script/room/HudButtons.h"
#include "module/public/script/mvc/Parts.h"

class GoldMedal : public PartsNode {
 public:
  explicit GoldMedal(Room& room);

  void setCards(const Value& cards);  // replaces the table and stops its animations
  void addDrop(const Value& record);  // a fish has dropped a card on the table
  // Pays the coins for the taken cards. They fly from the table to the seat.
  void payForTakenCards(SeatRecord& seat, const Value& record);
  const Value& cards() const { return cards_; }
  Signal<> changed;

 private:
  struct Drop {
    Value cardsBefore, cardsAfter;
    int cardId;
    bool takesCards;
  };
  void showNextDrop();
  void showCards(const Value& cards);
  void blinkTakenCards(const Drop& drop);

  Room& room_;
  Value cards_ = Value::list();
  bool hasReceivedCards_ = false;
  std::deque<Drop> pendingDrops_;
  std::vector<Row> cardRows_;
};

// Shows a card with its letter, such as "K".
void showCard(const Row& row, int cardId);
