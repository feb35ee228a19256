// What the lobby's buttons have in common: their colours, and what a button says and does that
// sells or gives something.
#pragma once

#include <cstdint>
#include <functional>

class Button;
class Control;

enum class ButtonColor { Yellow, Green, Blue, Red, Gray };
void setButtonColor(Button& button, ButtonColor color);

// Takes no taps for a while, but looks as if.
void coolDown(Control& button, double seconds = 3);

// A reward as the server counts it: still ahead, there to be taken, taken.
enum class AwardState { Ahead, Ready, Taken };
struct ClaimTexts {
  const char *ahead = "未完成", *ready = "领取", *taken = "已领取";
};
void claimButton(Button& button, AwardState state, std::function<void()> claim,
                 const ClaimTexts& texts = {});

// A price in something that the player owns: its picture and how much.
void setPrice(Button& button, int growId, int64_t price);
// Shows the price and buys the goods for money. They arrive with the server's notice: see
// data().shop.paid.
void buyButton(Button& button, int shopId, int64_t fen, bool bought = false);
