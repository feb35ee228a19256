/*
 * Shows the size of the coupon pool as nine digits that roll like a counter. Whenever the room
 * data changes, the pool is read again, written with leading zeros and compared with the digits
 * shown before. Only cells whose digit differs roll, all in the direction in which the whole
 * number moved. The digits start at zero, so the first amount rolls up from there.
 */
#include "module/kelpora/script/views/LotteryTicketNode.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/draw/Label.h"
#include "engine/layout/Layout.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/OfferData.h"

namespace {

constexpr size_t kDigits = 9;
constexpr float kDigitWidth = 22, kDigitHeight = 30;

}  // namespace

// Each cell has a strip with the digits 0 to 9 and a second 0, and shows one of them.
LotteryTicketNode::LotteryTicketNode()
    : panel_(addChild(loadLayout("lotteryTicket/LotteryTicketNode.csb")).child("Panel_bg")),
      digits_(kDigits, '0') {
  const Node& cell = panel_.child("Panel_cell");
  for (size_t i = 0; i < kDigits; ++i) {
    // The index serves as the name by which roll() finds the cell again.
    Node& copy = panel_.addChild(cell.clone(), 0, std::to_string(i));
    copy.setVisible(true);
    copy.setPositionX(cell.getPositionX() + float(i) * kDigitWidth);
    for (int digit = 0; digit <= 10; ++digit) {
      auto& label = copy.child("Node_strip").addChild(copy.child("Text_digit").clone());
      dynamic_cast<Label&>(label).setText(std::to_string(digit % 10));
      label.setVisible(true);
      // Digit n sits n heights below the first, so moving the strip up by n heights brings it into
      // the cell: 4 needs 4 * 30 = 120.
      label.setPosition(kDigitWidth / 2, kDigitHeight / 2 - float(digit) * kDigitHeight);
    }
  }
  const auto showPool = [this] {
    rotate_frame(data().offers.couponRoomInfo["couponPool"].toInt());
  };
  data().fishRooms.changed.connect(this, showPool);
  showPool();
}

void LotteryTicketNode::rotate_frame(int64_t pool) {
  constexpr int64_t kMaxPool = 999'999'999;
  // The limits keep the text at exactly kDigits characters, which the loop below relies on.
  const std::string next = textf("%09lld", (long long)std::clamp<int64_t>(pool, 0, kMaxPool));
  const std::string previous = std::exchange(digits_, next);
  // Both texts have the same length, so comparing them as text gives the same result as comparing
  // the numbers.
  for (size_t i = 0; i < kDigits; ++i)
    if (previous[i] != next[i]) roll(i, next[i] - '0', next > previous);
}

// If a digit passes 0, the strip jumps to its other 0 and rolls on.
void LotteryTicketNode::roll(size_t cell, int digit, bool isRising) {
  Node& strip = panel_.child(std::to_string(cell) + "/Node_strip");
  const auto positionOf = [](int number) { return Vec2{0, float(number) * kDigitHeight}; };
  const auto rollTo = [&](int number) {
    return ease(Ease::SineInOut, moveTo(0.5, positionOf(number)));
  };
  // Taken from where the strip really is, which may be between two digits if an earlier roll is
  // still going on.
  const float current = strip.getPositionY() / kDigitHeight;
  strip.stopAllActions();
  // The target lies in the wanted direction, so one move is enough: 3 to 8 rising, or 8 to 3
  // falling.
  if (isRising == (float(digit) > current)) return void(strip.runAction(rollTo(digit)));
  // From 8 to 3 rising, the strip rolls to the second 0 at 10, is placed at 0 unseen, as both look
  // alike, and rolls on to 3. From 3 to 8 falling, it goes to 0, is placed at 10 and rolls back to
  // 8.
  strip.runAction(
      sequence(rollTo(isRising ? 10 : 0), place(positionOf(isRising ? 0 : 10)), rollTo(digit)));
}
