// Counts and shows what the player received, and files what was bought into the player record once
// that list has ended. What each group of goods changes there stands in hall2/res/pay/goods.json.
#pragma once

#include <functional>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ShowAwardData : public Object {
 public:
  // Goods are {growId, growValue}, two lists side by side; a purchase also has its shopId. Without
  // anything to show nothing happens.
  void showView(const Value& goods, std::function<void()> onClosed = {});

  // The purchase is filed. With the group of its goods; a screen that sells such goods redraws.
  Signal<int> filed;

  // A new role or scene of the card game comes without a purchase.
  void setEcaMsg(const Value& push);

 private:
  void saveToPlayerInfo(const Value& goods);
  void announce(int group);
};
