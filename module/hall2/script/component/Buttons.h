// What the lobby's buttons have in common: their colours, and what a button says and does that
// sells or gives something.
#pragma once

#include <cstdint>
#include <functional>

#include "module/public/script/mvc/Parts.h"

class Button;
class Control;

enum class ButtonColor { Yellow, Green, Blue, Red, Gray };
void setButtonColor(Button& button, ButtonColor color);

// Takes no taps for a while, but looks as if.
void coolDown(Control& button, double seconds = 3);

// A reward as the server counts it: still ahead, there to be taken, taken. Another state changes
// nothing.
enum class AwardState { NotReached, Ready, Taken };
struct ClaimTexts {
  const char *notReached = "未完成", *ready = "领取", *taken = "已领取";
};
void claimButton(Button& button, AwardState state, std::function<void()> claim,
                 const ClaimTexts& texts = {});

// A price in something that the player owns: its picture and how much.
void setPrice(Button& button, int growId, int64_t price);
// Shows the price and buys the goods for money. They arrive with the server's notice: see
// data().shop.paid.
struct BuyTexts {
  const char *price = "元", *bought = "已购买";  // 6元; with "元购买" 6元购买
};
void buyButton(Button& button, int shopId, int64_t fen, bool bought = false,
               const BuyTexts& texts = {});

// A row of the shop's table: for money, or at once for the player's gold or diamonds.
void shopButton(Button& button, const Value& row);

// Fills a GoodsCard, or any row with some of its nodes, from a record of goods as shops and
// activities send them: what is in it, how often it can still be bought, the button.
//   fillPanel("Panel_gifts", "Panel_gift", info["shopInfo"], showGoods);
struct GoodsFill {
  void operator()(const Row& row, const Value& goods, const BuyTexts& texts = {}) const;
};
inline constexpr GoodsFill showGoods{};
