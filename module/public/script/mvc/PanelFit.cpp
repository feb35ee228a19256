/*
 * Chooses the scale first, by trying one line after the other, and then derives from it the lines
 * and columns that middleOf() uses. Without items, the scale stays 1 and both counts are 1, so
 * nothing is divided by zero.
 */
#include "module/public/script/mvc/PanelFit.h"

#include <algorithm>

PanelFit::PanelFit(Size panelSize, Size itemSize, size_t itemCount, float gap, float maxScale)
    : panelSize_(panelSize), itemCount_(itemCount) {
  // A cell is an item and one gap. The gap after the last item may be outside of the panel.
  const Size availableSize{std::max(panelSize.width, itemSize.width) + gap,
                           std::max(panelSize.height, itemSize.height) + gap};
  const Size unscaledCellSize{itemSize.width + gap, itemSize.height + gap};
  const auto scaleFor = [&](size_t lineCount) {
    // Rounded up: five items in two lines need three columns.
    const size_t columnCount = (itemCount + lineCount - 1) / lineCount;
    return std::min({lineCount == 1 ? maxScale : 1,
                     availableSize.width / (unscaledCellSize.width * float(columnCount)),
                     availableSize.height / (unscaledCellSize.height * float(lineCount))});
  };
  if (itemCount > 0) scale = scaleFor(1);
  // Stops as soon as the items fit unscaled. Five items of 100 × 100 in a panel of 300 × 200
  // without gaps get 0.6 in one line and 1 in two, so three lines aren't tried.
  for (size_t lineCount = 2; lineCount <= itemCount && scale < 1; ++lineCount)
    scale = std::max(scale, scaleFor(lineCount));
  cellSize_ = unscaledCellSize * scale;
  // Without it, a quotient such as 2.9999 would lose a column that fits.
  constexpr float kRoundingTolerance = 0.001f;
  const auto maxColumns =
      std::max(size_t(1), size_t(availableSize.width / cellSize_.width + kRoundingTolerance));
  lineCount_ = std::max(size_t(1), (itemCount + maxColumns - 1) / maxColumns);
  columnCount_ = std::max(size_t(1), (itemCount + lineCount_ - 1) / lineCount_);
}

Vec2 PanelFit::middleOf(size_t index) const {
  const size_t lineIndex = index / columnCount_,
               itemCountInLine = std::min(columnCount_, itemCount_ - lineIndex * columnCount_);
  return {
      panelSize_.width / 2 +
          cellSize_.width * (float(index % columnCount_) - float(itemCountInLine - 1) / 2),
      panelSize_.height / 2 - cellSize_.height * (float(lineIndex) - float(lineCount_ - 1) / 2)};
}
