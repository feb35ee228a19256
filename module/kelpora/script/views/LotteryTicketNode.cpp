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

constexpr size_t kCells = 9;
constexpr float kWidth = 22, kHeight = 30;

}  // namespace

// Each cell has a strip with the digits 0 to 9 and a second 0, and shows one of them.
LotteryTicketNode::LotteryTicketNode()
    : panel_(addChild(loadLayout("lotteryTicket/LotteryTicketNode.csb")).child("Panel_bg")),
      digits_(kCells, '0') {
  const Node& cell = panel_.child("Panel_cell");
  for (size_t i = 0; i < kCells; ++i) {
    Node& copy = panel_.addChild(cell.clone(), 0, std::to_string(i));
    copy.setVisible(true);
    copy.setPositionX(cell.getPositionX() + float(i) * kWidth);
    for (int digit = 0; digit <= 10; ++digit) {
      auto& label = copy.child("Node_strip").addChild(copy.child("Text_digit").clone());
      dynamic_cast<Label&>(label).setText(std::to_string(digit % 10));
      label.setVisible(true);
      label.setPosition(kWidth / 2, kHeight / 2 - float(digit) * kHeight);
    }
  }
  const auto show = [this] { rotate_frame(data().offers.conponCfg["couponPool"].toInt()); };
  data().fishRooms.changed.connect(this, show);
  show();
}

void LotteryTicketNode::rotate_frame(int64_t pool) {
  constexpr int64_t kMost = 999'999'999;
  const std::string next = textf("%09lld", (long long)std::clamp<int64_t>(pool, 0, kMost));
  const std::string before = std::exchange(digits_, next);
  for (size_t i = 0; i < kCells; ++i)
    if (before[i] != next[i]) roll(i, next[i] - '0', next > before);
}

// If a digit passes 0, the strip jumps to its other 0 and rolls on.
void LotteryTicketNode::roll(size_t cell, int digit, bool up) {
  Node& strip = panel_.child(std::to_string(cell) + "/Node_strip");
  const auto at = [](int number) { return Vec2{0, float(number) * kHeight}; };
  const auto to = [&](int number) { return ease(Ease::SineInOut, moveTo(0.5, at(number))); };
  const float now = strip.getPositionY() / kHeight;
  strip.stopAllActions();
  if (up == (float(digit) > now)) return void(strip.runAction(to(digit)));
  strip.runAction(sequence(to(up ? 10 : 0), place(at(up ? 0 : 10)), to(digit)));
}
