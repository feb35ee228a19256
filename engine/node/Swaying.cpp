/*
 * Draws the sprite's picture on a grid of triangles and shifts the grid's corners sideways with a
 * sine wave. The wave depends only on the clock and the position, so there is no state to update
 * between frames.
 */
#include "engine/node/Swaying.h"

#include <cmath>
#include <numbers>

#include "engine/core/Clock.h"

namespace {

constexpr int kColumns = 12, kRows = 2;
constexpr double kSwaySeconds = 7;          // to both sides and back
constexpr float kPhasePerPoint = 1 / 70.f;  // neighbours don't sway in step

std::vector<int> gridIndices() {
  std::vector<int> indices;
  for (int row = 0; row < kRows; ++row)
    for (int column = 0; column < kColumns; ++column) {
      // Each row has one corner more than columns, 13. Row 1, column 0 has the lower corner 13 and
      // the upper corner 26.
      const int lowerCorner = row * (kColumns + 1) + column,
                upperCorner = lowerCorner + kColumns + 1;
      indices.insert(indices.end(), {lowerCorner, lowerCorner + 1, upperCorner + 1, lowerCorner,
                                     upperCorner + 1, upperCorner});
    }
  return indices;
}

}  // namespace

void Swaying::draw(Canvas& canvas) {
  if (!getPicture()) return;
  static const std::vector<int> kIndices = gridIndices();
  const auto [width, height] = getContentSize();
  // The remainder is taken as a double, so the phase stays exact however long the clock has run.
  const auto phase = float(std::fmod(steadySeconds() / kSwaySeconds, 1) * 2 * std::numbers::pi);
  std::vector<Vertex> vertices;
  vertices.reserve((kColumns + 1) * (kRows + 1));
  for (int row = 0; row <= kRows; ++row)
    for (int column = 0; column <= kColumns; ++column) {
      const float fractionX = float(column) / kColumns, fractionY = float(row) / kRows,
                  x = fractionX * width;
      // The square bends the picture instead of slanting it: at a distance of 8, the three rows of
      // corners move by up to 0, 2 and 8 points.
      vertices.push_back({{x + swayDistance_ * fractionY * fractionY *
                                   std::sin(phase + x * kPhasePerPoint + fractionY),
                           fractionY * height},
                          {},
                          {fractionX, 1 - fractionY}});
    }
  canvas.state.blend = blend();
  canvas.drawTriangles(getPicture()->texture.get(), vertices, kIndices);
  canvas.state.blend = Blend::Normal;
}

Ref<Node> Swaying::copySelf() const { return make<Swaying>(*this); }
