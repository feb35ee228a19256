// The colours of buttons, and buttons that sell or give something.
#pragma once

#include <cstdint>
#include <functional>

#include "module/hall2/script/data/Awards.h"
#include "module/public/script/mvc/Parts.h"

class Button;
class Control;

enum class ButtonColor { Yellow, Green, Blue, Red, Gray };
void setButtonColor(Button& button, ButtonColor color);

// Disables a button for some seconds. It doesn't turn grey.
void disableFor(Control& button, double seconds = 3);

struct ClaimTexts {
  const char *notReached = "未完成", *claimable = "领取", *claimed = "已领取";
};
void setClaimButton(Button& button, AwardState state, std::function<void()> claim,
                    const ClaimTexts& texts = {});

// Shows a price in items, such as diamonds: their picture and the number.
void setPrice(Button& button, int growId, int64_t price);
// Shows the price and buys the goods for money. They arrive with a later message: see
// data().shop.goodsPaid. 100 fen are one yuan.
struct BuyTexts {
  const char *priceSuffix = "元", *bought = "已购买";  // "6元"; with "元购买" it is "6元购买"
};
void setBuyButton(Button& button, int shopId, int64_t priceFen, bool isBought = false,
                  const BuyTexts& texts = {});

// For goods of the shop's table. If their price is in gold or diamonds, a tap buys the goods
// immediately.
void setGoodsButton(Button& button, const Value& shopGoods);

// Fills a GoodsCard, or any row with some of its nodes, from a record of goods in a shop or an
// activity: the name, the items, how often they can still be bought, and the button.
//   fillPanel("Panel_gifts", "Panel_gift", info["shopInfo"], showGoods);
struct ShowGoodsFunction {
  void operator()(const Row& row, const Value& goodsRecord, const BuyTexts& texts = {}) const;
};
inline constexpr ShowGoodsFunction showGoods{};
