// How a purchase for money is paid. The server offers pay ways for the goods; of those that this
// program knows, a single one is taken at once and several are given to the player to choose from.
// What is paid comes back as the server's notice.
#pragma once

#include <functional>

#include "engine/core/Scheduler.h"
#include "engine/core/Value.h"
#include "engine/scene/Scene.h"

class PayWayManager : public Object {
 public:
  void initConfig(int shopId, const Value& happyPurchase);  // a newer purchase replaces the older
  void MsgData(const Value& reply);  // the server's offer; a late one or for other goods is dropped
  // In one of the order's ways, from 1; "done" hears of the end from those that tell it. At a desk
  // an open order holds the next one back for some minutes.
  void pay(int way, const Value& order, const Object* owner = nullptr,
           std::function<void()> done = {});
  // Its goods are there, or the server refuses it. Without a shopId it is whatever was ordered.
  void endOrder(int64_t shopId = 0);
  void warnOfOrder();  // whoever logs in with an open one

 private:
  void choose(Value order, const Value& offers);
  void sendToDesk(const std::string& store, int64_t shopId, const Value& label);

  Value wanted_;  // {shopId}, null unless the server is asked for the ways to pay for it
  TimerId patience_ = 0, warning_ = 0;
  Weak<Scene> warnedOn_;
};

PayWayManager& payWayManager();
