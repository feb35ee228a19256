#include "module/hall2/script/component/PrizeBoard.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "module/hall2/script/component/Wheel.h"

namespace {

constexpr std::string_view kCell = "Panel_prize";
constexpr double kBlink = 2;

// The board counts the time: its cells may be filled again meanwhile.
void blinkPrize(Node& board, int64_t prize, std::function<void()> then) {
  lightPrize(board, prize);
  if (Node* cell = board.getChildByTag(int(prize)))
    cell->child("Image_light").runAction(blink(kBlink, 8));
  board.runAction(sequence(wait(kBlink), call(std::move(then))));
}

}  // namespace

void fillWheel(const Parts& view, std::string_view wheel, const Value& prizes,
               const Parts::Fill& fill, float first) {
  const auto [width, height] = view.part(wheel).getContentSize();
  view.fillPanel(wheel, kCell, prizes, [&](const Row& row, const Value& prize) {
    row.node.setTag(int(row.index) + 1);
    row.node.setPosition(width / 2, height / 2);
    row.node.setRotation(first + 45 * float(row.index));
    fill(row, prize);
  });
}

void fillRing(const Parts& view, std::string_view ring, const Value& prizes,
              const Parts::Fill& fill) {
  const auto [width, height] = view.part(ring).getContentSize();
  const int last = std::max<int>(1, (int(prizes.size()) - 1) / 2 - 1);  // column
  view.fillPanel(ring, kCell, prizes, [&](const Row& row, const Value& prize) {
    const int place = int(row.index);
    const int column = place <= last ? place : std::clamp(2 * last + 2 - place, 0, last);
    const int line = place <= last ? 0 : place == last + 1 || place > 2 * last + 2 ? 1 : 2;
    const auto [cellWidth, cellHeight] = row.node.getContentSize();
    row.node.setTag(place + 1);
    row.node.setPosition(cellWidth / 2 + (width - cellWidth) * float(column) / float(last),
                         height - cellHeight / 2 - (height - cellHeight) * float(line) / 2);
    fill(row, prize);
  });
}

void lightPrize(Node& board, int64_t prize) {
  for (const auto& cell : board.getChildren())
    if (cell->getName() == kCell) {
      Node& light = cell->child("Image_light");
      light.stopAllActions();
      light.setVisible(cell->getTag() == prize);
    }
}

void restAtPrize(Node& wheel, int64_t prize) {
  const Node* cell = wheel.getChildByTag(int(prize));
  wheel.setRotation(cell ? -cell->getRotation() : 0);
  lightPrize(wheel, prize);
}

void turnToPrize(Node& wheel, int64_t prize, std::function<void()> then) {
  const Node* cell = wheel.getChildByTag(int(prize));
  if (!cell) return then();
  lightPrize(wheel, 0);
  turnWheel(wheel, -cell->getRotation(),
            [&wheel, prize, then = std::move(then)] { blinkPrize(wheel, prize, then); });
}

void runToPrize(Node& ring, const std::vector<double>& waits, std::function<void()> then) {
  const auto cells = int64_t(std::ranges::count_if(
      ring.getChildren(), [](const auto& node) { return node->getTag() > 0; }));
  if (cells == 0 || waits.empty()) return then();
  std::vector<Ref<Action>> steps;
  for (size_t i = 0; i < waits.size(); ++i) {
    steps.push_back(wait(waits[i]));
    steps.push_back(call([&ring, prize = int64_t(i) % cells + 1] { lightPrize(ring, prize); }));
  }
  steps.push_back(call([&ring, prize = int64_t(waits.size() - 1) % cells + 1,
                        then = std::move(then)] { blinkPrize(ring, prize, then); }));
  ring.runAction(sequence(std::move(steps)));
}
