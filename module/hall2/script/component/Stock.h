// How often goods were bought and can be bought. The server has several names for these fields.
#pragma once

#include "module/hall2/script/component/Buttons.h"

struct Stock {
  explicit Stock(Value goods);

  int64_t boughtCount, purchaseLimit;  // purchaseLimit is 0 if there is none
  bool isSoldOut;
};

// Shows the limit in Text_limit, if the card has it. Button_buy buys the goods.
void showLimitAndBuyButton(const Parts& card, const Value& goodsRecord, const BuyTexts& texts = {});
