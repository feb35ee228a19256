/*
 * Writes the coupon pool as nine digits and rolls the cells whose digit has changed. A change
 * signal of the fish rooms leads to rotate_frame, which compares the new text with digits_ and
 * calls roll for the differing cells. The position of a strip records what its cell shows: at a y
 * of 30 times n, label n is in place.
 */
#include "module/kelpora/script/selection/LotteryTicketNode.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/OfferData.h"

namespace {

constexpr size_t kDigitCount = 9;
constexpr float kDigitWidth = 22, kDigitHeight = 30;

}  // namespace

// Each cell has a strip with the digits 0 to 9 and a second 0, and shows one of them.
LotteryTicketNode::LotteryTicketNode()
    : panel_(addChild(loadLayout("lotteryTicket/LotteryTicketNode.csb")).child("Panel_bg")),
      digits_(kDigitCount, '0') {
  const Node& cellTemplate = panel_.child("Panel_cell");
  for (size_t i = 0; i < kDigitCount; ++i) {
    Node& newCell = panel_.addChild(cellTemplate.clone(), 0, std::to_string(i));
    newCell.setVisible(true);
    newCell.setPositionX(cellTemplate.getPositionX() + float(i) * kDigitWidth);
    for (int digit = 0; digit <= 10; ++digit) {
      auto& label = newCell.child("Node_strip").addChild(newCell.child("Text_digit").clone());
      dynamic_cast<Label&>(label).setText(std::to_string(digit % 10));
      label.setVisible(true);
      label.setPosition(kDigitWidth / 2, kDigitHeight / 2 - float(digit) * kDigitHeight);
    }
  }
  const auto showPool = [this] {
    rotate_frame(data().offers.couponRoomInfo["couponPool"].toInt());
  };
  data().fishRooms.changed.connect(this, showPool);
  showPool();
}

void LotteryTicketNode::rotate_frame(int64_t poolAmount) {
  constexpr int64_t kMaxPool = 999'999'999;
  // The clamp keeps the text at exactly nine characters, as the loop below needs: 1234 becomes
  // 000001234, and a negative amount becomes nine zeros.
  const std::string nextDigits =
      textf("%09lld", (long long)std::clamp<int64_t>(poolAmount, 0, kMaxPool));
  const std::string previousDigits = std::exchange(digits_, nextDigits);
  // Texts of equal length compare like their numbers, so the cells share one direction.
  for (size_t i = 0; i < kDigitCount; ++i)
    if (previousDigits[i] != nextDigits[i])
      roll(i, nextDigits[i] - '0', nextDigits > previousDigits);
}

// If a digit passes 0, the strip jumps to its other 0 and rolls on.
void LotteryTicketNode::roll(size_t cellIndex, int digit, bool isRising) {
  Node& strip = panel_.child(std::to_string(cellIndex) + "/Node_strip");
  const auto stripPositionFor = [](int labelIndex) {
    return Vec2{0, float(labelIndex) * kDigitHeight};
  };
  const auto rollTo = [&](int labelIndex) {
    return ease(Ease::SineInOut, moveTo(0.5, stripPositionFor(labelIndex)));
  };
  // The position can lie between two digits if an earlier roll is still running; the new one
  // starts from there.
  const float currentDigit = strip.getPositionY() / kDigitHeight;
  strip.stopAllActions();
  // Rising from 3 to 8 is direct. Rising from 8 to 3 goes on to label 10, jumps to label 0, which
  // looks the same, and rolls to 3. Falling from 3 to 8 mirrors this with a jump from 0 to 10.
  if (isRising == (float(digit) > currentDigit)) return void(strip.runAction(rollTo(digit)));
  strip.runAction(sequence(rollTo(isRising ? 10 : 0), place(stripPositionFor(isRising ? 0 : 10)),
                           rollTo(digit)));
}
