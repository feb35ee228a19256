#include "module/hall2/script/component/PrizeBoard.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Label.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/public/script/mvc/Copies.h"

namespace {

constexpr std::string_view kCell = "Panel_prize";

}  // namespace

void fillWheel(const Parts& view, std::string_view wheel, const Value& prizes,
               const Parts::Fill& fill, float first) {
  const auto [width, height] = view.part(wheel).getContentSize();
  fillPlaced(view, wheel, kCell, prizes, [&](const Row& row, const Value& prize) {
    row.node.setTag(int(row.index) + 1);
    row.node.setPosition(width / 2, height / 2);
    row.node.setRotation(first + 45 * float(row.index));
    fill(row, prize);
  });
}

void fillRing(const Parts& view, std::string_view ring, const Value& prizes,
              const Parts::Fill& fill) {
  const auto [width, height] = view.part(ring).getContentSize();
  const int last = std::max<int>(1, (int(prizes.size()) - 1) / 2 - 1);  // the last column
  fillPlaced(view, ring, kCell, prizes, [&](const Row& row, const Value& prize) {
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

void showWins(const Node& cell, int64_t times) {
  auto& label = cell.child<Label>("Text_won");
  label.setVisible(times > 0);
  label.setText("x" + std::to_string(times));
}

void restAtPrize(Node& wheel, int64_t prize) {
  const Node* cell = wheel.getChildByTag(int(prize));
  wheel.setRotation(cell ? -cell->getRotation() : 0);
  lightPrize(wheel, prize);
}

double turnToPrize(Node& wheel, int64_t prize) {
  constexpr double kBlink = 2;
  const Ref<Node> cell(wheel.getChildByTag(int(prize)));
  if (!cell) return 0;
  lightPrize(wheel, 0);
  const auto shine = [=, &wheel] {
    lightPrize(wheel, prize);
    cell->child("Image_light").runAction(blink(kBlink, 8));
  };
  return turnWheel(wheel, -cell->getRotation(), shine) + kBlink;
}
