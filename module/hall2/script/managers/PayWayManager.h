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
  PayWayManager();

  // Starts a purchase, and cancels an earlier one.
  void initConfig(int shopId, const Value& cartContents);
  void MsgData(const Value& reply);  // the offered methods; ignored if late or for other goods
  // Uses one of the order's payment methods, counted from 1. `done` is called at the end, if the
  // method reports it. On a desktop computer an unfinished order blocks the next one for some
  // minutes.
  void pay(int methodNumber, const Value& order, const Object* callbackOwner = nullptr,
           std::function<void()> done = {});
  // The goods have arrived, or the server has refused the order. Without a shopId it ends any
  // order.
  void endOrder(int64_t shopId = 0);
  void warnOfUnfinishedOrder();  // after a login, if there is one

 private:
  void chooseMethod(Value order, const Value& offeredMethods);
  void sendToDesktopStore(const std::string& storeUrl, int64_t shopId, const Value& methodId);

  // {shopId} while the server is asked for its payment methods, otherwise null.
  Value requestedGoods_;
  TimerId replyTimer_ = 0, warningTimer_ = 0;
  Weak<Scene> warningScene_;  // the last scene that showed the warning
};

PayWayManager& payWayManager();

// Starts a purchase for money; every purchase begins with this. Only purchases of the shopping cart
// activity have a `cartContents`, the contents of the cart: {propId1, cnt1, propId2, cnt2}.
void payShopGoods(int shopId, const Value& cartContents = {});
