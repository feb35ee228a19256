#include "module/public/script/mvc/PanelFit.h"

#include <algorithm>

PanelFit::PanelFit(Size panel, Size item, size_t count, float gap, float maxScale)
    : panel_(panel), count_(count) {
  const Size available{std::max(panel.width, item.width) + gap,
                       std::max(panel.height, item.height) + gap};
  const Size step{item.width + gap, item.height + gap};
  const auto scaleFor = [&](size_t lines) {
    const size_t columns = (count + lines - 1) / lines;
    return std::min({lines == 1 ? maxScale : 1, available.width / (step.width * float(columns)),
                     available.height / (step.height * float(lines))});
  };
  if (count > 0) scale = scaleFor(1);
  for (size_t lines = 2; lines <= count && scale < 1; ++lines)
    scale = std::max(scale, scaleFor(lines));
  step_ = step * scale;
  constexpr float kRoundingSlack = 0.001f;
  const auto maxColumns =
      std::max(size_t(1), size_t(available.width / step_.width + kRoundingSlack));
  lines_ = std::max(size_t(1), (count + maxColumns - 1) / maxColumns);
  columns_ = std::max(size_t(1), (count + lines_ - 1) / lines_);
}

Vec2 PanelFit::middleOf(size_t index) const {
  const size_t line = index / columns_, itemsInLine = std::min(columns_, count_ - line * columns_);
  return {panel_.width / 2 + step_.width * (float(index % columns_) - float(itemsInLine - 1) / 2),
          panel_.height / 2 - step_.height * (float(line) - float(lines_ - 1) / 2)};
}
