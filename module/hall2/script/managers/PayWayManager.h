// Purchases for money. The server offers payment methods for the goods. If the program supports
// only one of them, it is used immediately; otherwise the player chooses. When the goods are paid,
// the server sends a message: see ChargeMsgManager.h.
#pragma once

#include <functional>

#include "engine/core/Scheduler.h"
#include "engine/core/Value.h"
#include "engine/scene/Scene.h"

class PayWayManager : public Object {
 public:
  void initConfig(int shopId, const Value& happyPurchase);  // cancels an earlier purchase
  void MsgData(const Value& reply);  // the offered methods; ignored if late or for other goods
  // Uses one of the order's payment methods, counted from 1. `done` is called at the end, if the
  // method reports it. On a desktop computer an open order blocks the next one for some minutes.
  void pay(int method, const Value& order, const Object* owner = nullptr,
           std::function<void()> done = {});
  // The goods have arrived, or the server has refused the order. Without a shopId it ends any
  // order.
  void endOrder(int64_t shopId = 0);
  void warnOfOrder();  // after a login, if an order is still open

 private:
  void choose(Value order, const Value& offers);
  void sendToDesktopStore(const std::string& store, int64_t shopId, const Value& label);

  // {shopId} while the server is asked for its payment methods, otherwise null.
  Value requestedGoods_;
  TimerId replyTimer_ = 0, warningTimer_ = 0;
  Weak<Scene> warningScene_;
};

PayWayManager& payWayManager();
