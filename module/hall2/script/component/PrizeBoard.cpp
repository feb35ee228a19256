#include "module/hall2/script/component/PrizeBoard.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Label.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/public/script/mvc/Copies.h"

namespace {

constexpr std::string_view kCellName = "Panel_prize";

}  // namespace

void fillWheel(const Parts& view, std::string_view wheel, const Value& prizes,
               const Parts::Fill& fill, float firstAngle) {
  const auto [width, height] = view.part(wheel).getContentSize();
  fillPlaced(view, wheel, kCellName, prizes, [&](const Row& row, const Value& prize) {
    row.node.setTag(int(row.index) + 1);
    row.node.setPosition(width / 2, height / 2);
    row.node.setRotation(firstAngle + 45 * float(row.index));
    fill(row, prize);
  });
}

void fillRing(const Parts& view, std::string_view ring, const Value& prizes,
              const Parts::Fill& fill) {
  const auto [width, height] = view.part(ring).getContentSize();
  const int lastColumn = std::max<int>(1, (int(prizes.size()) - 1) / 2 - 1);
  fillPlaced(view, ring, kCellName, prizes, [&](const Row& row, const Value& prize) {
    const int i = int(row.index);
    const int column = i <= lastColumn ? i : std::clamp(2 * lastColumn + 2 - i, 0, lastColumn);
    const int gridRow = i <= lastColumn ? 0 : i == lastColumn + 1 || i > 2 * lastColumn + 2 ? 1 : 2;
    const auto [cellWidth, cellHeight] = row.node.getContentSize();
    row.node.setTag(i + 1);
    row.node.setPosition(cellWidth / 2 + (width - cellWidth) * float(column) / float(lastColumn),
                         height - cellHeight / 2 - (height - cellHeight) * float(gridRow) / 2);
    fill(row, prize);
  });
}

void lightPrize(Node& board, int64_t prize) {
  for (const auto& cell : board.getChildren())
    if (cell->getName() == kCellName) {
      Node& light = cell->child("Image_light");
      light.stopAllActions();
      light.setVisible(cell->getTag() == prize);
    }
}

void showWins(const Node& cell, int64_t wins) {
  auto& label = cell.child<Label>("Text_won");
  label.setVisible(wins > 0);
  label.setText("x" + std::to_string(wins));
}

void restAtPrize(Node& wheel, int64_t prize) {
  const Node* cell = wheel.getChildByTag(int(prize));
  wheel.setRotation(cell ? -cell->getRotation() : 0);
  lightPrize(wheel, prize);
}

double turnToPrize(Node& wheel, int64_t prize) {
  constexpr double kBlinkSeconds = 2;
  const Ref<Node> cell(wheel.getChildByTag(int(prize)));
  if (!cell) return 0;
  lightPrize(wheel, 0);
  const auto startBlinking = [=, &wheel] {
    lightPrize(wheel, prize);
    cell->child("Image_light").runAction(blink(kBlinkSeconds, 8));
  };
  return turnWheel(wheel, -cell->getRotation(), startBlinking) + kBlinkSeconds;
}
