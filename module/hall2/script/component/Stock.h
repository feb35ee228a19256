// How often goods were bought and can still be, under whichever of the server's names.
#pragma once

#include "module/hall2/script/component/Buttons.h"

struct Stock {
  explicit Stock(Value goods);

  int64_t bought, limit;  // 0: there is none
  bool isSoldOut;
};

// Writes that into Text_limit, where there is one, and makes Button_buy sell the goods.
void showStock(const Parts& card, const Value& goods, const BuyTexts& texts = {});
