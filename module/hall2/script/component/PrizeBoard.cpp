/*
 * Lays out copies of a prize cell on a wheel or along a rectangle and then marks the drawn prize.
 * The fill functions give each cell its prize number as a tag, and the functions that light a
 * prize or turn the wheel find the cell by this tag. So a board must be filled before a prize is
 * shown on it. On a wheel, the rotation of a cell also tells how far the wheel has to turn.
 */
#include "module/hall2/script/component/PrizeBoard.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/public/script/mvc/Copies.h"

namespace {

constexpr std::string_view kCellName = "Panel_prize";

}  // namespace

void fillWheel(const Parts& view, std::string_view wheelName, const Value& prizes,
               const Parts::FillFunction& fillCell, float firstAngle) {
  const auto [width, height] = view.part(wheelName).getContentSize();
  fillAtPositions(view, wheelName, kCellName, prizes, [&](const Row& row, const Value& prize) {
    row.node.setTag(int(row.index) + 1);
    row.node.setPosition(width / 2, height / 2);
    // Eight cells are 45 degrees apart: with a first angle of 22.5, the third prize is at 112.5.
    row.node.setRotation(firstAngle + 45 * float(row.index));
    fillCell(row, prize);
  });
}

void fillRectangularRing(const Parts& view, std::string_view ringName, const Value& prizes,
                         const Parts::FillFunction& fillCell) {
  const auto [width, height] = view.part(ringName).getContentSize();
  // Ten prizes give 3, so four columns: four cells above, four below and one in the middle of each
  // side. An odd number leaves the middle of the left side free. The minimum of 1 prevents a
  // division by zero below.
  const int lastColumn = std::max<int>(1, (int(prizes.size()) - 1) / 2 - 1);
  fillAtPositions(view, ringName, kCellName, prizes, [&](const Row& row, const Value& prize) {
    const int i = int(row.index);
    // With ten prizes, cells 0 to 3 go right, 4 and 5 stay in column 3, 6 to 8 go back to column
    // 0, and 9 is clamped to 0.
    const int column = i <= lastColumn ? i : std::clamp(2 * lastColumn + 2 - i, 0, lastColumn);
    const int gridRow = i <= lastColumn ? 0 : i == lastColumn + 1 || i > 2 * lastColumn + 2 ? 1 : 2;
    const auto [cellWidth, cellHeight] = row.node.getContentSize();
    row.node.setTag(i + 1);
    row.node.setPosition(cellWidth / 2 + (width - cellWidth) * float(column) / float(lastColumn),
                         height - cellHeight / 2 - (height - cellHeight) * float(gridRow) / 2);
    fillCell(row, prize);
  });
}

void lightPrize(Node& board, int64_t prizeNumber) {
  for (const auto& cell : board.getChildren())
    if (cell->getName() == kCellName) {
      Node& light = cell->child("Image_light");
      // A blink that still runs would change the visibility again after the next line.
      light.stopAllActions();
      light.setVisible(cell->getTag() == prizeNumber);
    }
}

void showWinCount(const Node& cell, int64_t winCount) {
  auto& label = cell.child<Label>("Text_won");
  label.setVisible(winCount > 0);
  label.setText("x" + std::to_string(winCount));
}

void jumpToPrize(Node& wheel, int64_t prizeNumber) {
  const Node* cell = wheel.getChildByTag(int(prizeNumber));
  // Turning the wheel back by the cell's own angle brings the cell to the top: 112.5 becomes
  // -112.5.
  wheel.setRotation(cell ? -cell->getRotation() : 0);
  lightPrize(wheel, prizeNumber);
}

double turnToPrize(Node& wheel, int64_t prizeNumber) {
  constexpr double kBlinkSeconds = 2;
  // The reference keeps the cell alive until the callback has used it, even if the wheel is
  // refilled during the turn.
  const Ref<Node> cell(wheel.getChildByTag(int(prizeNumber)));
  if (!cell) return 0;
  lightPrize(wheel, 0);
  const auto startBlinking = [=, &wheel] {
    lightPrize(wheel, prizeNumber);
    cell->child("Image_light").runAction(blink(kBlinkSeconds, 8));
  };
  return turnWheel(wheel, -cell->getRotation(), startBlinking) + kBlinkSeconds;
}
