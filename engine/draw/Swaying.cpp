/*
 * Draws the picture on a grid of triangles whose points move sideways with time, so the image
 * bends instead of moving as a whole.
 */
#include "engine/draw/Swaying.h"

#include <cmath>
#include <numbers>

#include "engine/core/Clock.h"

namespace {

constexpr int kColumns = 12, kRows = 2;
constexpr double kSeconds = 7;     // to both sides and back
constexpr float kWave = 1 / 70.f;  // neighbours don't sway in step

// Two triangles per cell, as indices into rows of 13 points: the first cell is 0, 1, 14 and 0, 14,
// 13. draw() must add its points in the same order.
std::vector<int> grid() {
  std::vector<int> corners;
  for (int row = 0; row < kRows; ++row)
    for (int column = 0; column < kColumns; ++column) {
      const int at = row * (kColumns + 1) + column, above = at + kColumns + 1;
      corners.insert(corners.end(), {at, at + 1, above + 1, at, above + 1, above});
    }
  return corners;
}

}  // namespace

void Swaying::draw(Canvas& canvas) {
  if (!getPicture()) return;
  static const std::vector<int> kGrid = grid();
  const auto [width, height] = getContentSize();
  // The phase runs from 0 to a full circle. Reducing it as a double keeps the float precise
  // however long the clock has been running.
  const auto now = float(std::fmod(steadySeconds() / kSeconds, 1) * 2 * std::numbers::pi);
  std::vector<Vertex> points;
  points.reserve((kColumns + 1) * (kRows + 1));
  for (int row = 0; row <= kRows; ++row)
    for (int column = 0; column <= kColumns; ++column) {
      // v is 0 at the foot and enters squared, so at half the height the sway is a quarter of that
      // at the top. The texture's v runs downwards, hence 1 - v.
      const float u = float(column) / kColumns, v = float(row) / kRows, x = u * width;
      points.push_back(
          {{x + sway_ * v * v * std::sin(now + x * kWave + v), v * height}, {}, {u, 1 - v}});
    }
  canvas.state.blend = blend();
  canvas.triangles(getPicture()->texture.get(), points, kGrid);
  canvas.state.blend = Blend::Normal;
}

Ref<Node> Swaying::copySelf() const { return make<Swaying>(*this); }
