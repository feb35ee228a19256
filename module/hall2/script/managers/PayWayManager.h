// How a purchase for money is paid. The server offers pay ways for the goods; of those that this
// program knows, a single one is taken at once and several are given to the player to choose from.
// What is paid comes back as the server's notice.
#pragma once

#include <functional>

#include "engine/core/Object.h"
#include "engine/core/Value.h"

class PayWayManager : public Object {
 public:
  void initConfig(int shopId, const Value& happyPurchase);  // a newer purchase replaces the older
  void MsgData(const Value& reply);  // the server's offer; a late one or for other goods is dropped
  // In one of the order's ways, from 1; "done" hears of the end from those that tell it. At a desk
  // nothing more can be ordered while an order is open.
  void pay(int way, const Value& order, const Object* owner = nullptr,
           std::function<void()> done = {});

 private:
  struct Order : Object {
    int64_t shopId, playerId;
    double since;
  };

  void choose(Value order, const Value& offers);
  bool isOpen() const;  // the order: its player is here, and its goods may still come
  void sendToDesk(const std::string& store, const Value& label);
  void warn();

  Value wanted_;  // {shopId}, null unless the server is asked for the ways to pay for it
  double askedAt_ = 0;
  Ref<Order> order_;  // given to a store that has neither delivered nor refused
};

PayWayManager& payWayManager();
