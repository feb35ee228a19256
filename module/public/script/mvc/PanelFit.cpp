#include "module/public/script/mvc/PanelFit.h"

#include <algorithm>

PanelFit::PanelFit(Size panel, Size thing, size_t count, float gap, float largest)
    : panel_(panel), count_(count) {
  const Size room{std::max(panel.width, thing.width) + gap,
                  std::max(panel.height, thing.height) + gap};
  const Size pitch{thing.width + gap, thing.height + gap};
  const auto scaleIn = [&](size_t lines) {
    const size_t columns = (count + lines - 1) / lines;
    return std::min({lines == 1 ? largest : 1, room.width / (pitch.width * float(columns)),
                     room.height / (pitch.height * float(lines))});
  };
  if (count > 0) scale = scaleIn(1);
  for (size_t lines = 2; lines <= count && scale < 1; ++lines)
    scale = std::max(scale, scaleIn(lines));
  pitch_ = pitch * scale;
  constexpr float kRounding = 0.001f;
  const auto most = std::max(size_t(1), size_t(room.width / pitch_.width + kRounding));
  lines_ = std::max(size_t(1), (count + most - 1) / most);
  columns_ = std::max(size_t(1), (count + lines_ - 1) / lines_);
}

Vec2 PanelFit::middleOf(size_t index) const {
  const size_t line = index / columns_, inLine = std::min(columns_, count_ - line * columns_);
  return {panel_.width / 2 + pitch_.width * (float(index % columns_) - float(inLine - 1) / 2),
          panel_.height / 2 - pitch_.height * (float(line) - float(lines_ - 1) / 2)};
}
