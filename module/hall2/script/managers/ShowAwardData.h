// Adds received items to the player's items and shows them. If they were bought, it also updates
// the player record when the player has closed that window. hall2/res/pay/goods.json lists what
// each group of goods changes.
#pragma once

#include <functional>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ShowAwardData : public Object {
 public:
  // `goods` has two parallel lists, growId and growValue, and for a purchase the shopId. If there
  // are no items to show, no window opens.
  void showView(const Value& goods, std::function<void()> onClosed = {});

  // The player record is up to date after a purchase. The argument is the group of the goods. A
  // screen that sells such goods redraws.
  Signal<int> purchaseApplied;

  // New roles and scenes of the card game arrive without a purchase.
  void setEcaMsg(const Value& notice);

 private:
  void saveToPlayerInfo(const Value& goods);
  void announcePurchaseSoon(int goodsGroup);
};

ShowAwardData& itemDelivery();
