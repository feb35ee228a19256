/*
 * Composites masked content in memory: both layers are read back and removed, and the result is
 * written to whatever lies below them.
 */
#include "engine/draw/RenderTarget.h"

#include <SDL2/SDL_surface.h>

#include <cmath>

// Merges the layers pixel by pixel, which is exact and works everywhere.
void RenderTarget::mergeLayers(PixelBox box, float alphaThreshold, bool isInverted) {
  // Both layers are removed even if there is nothing to merge, so that pushes and pops stay
  // balanced.
  if (box.empty()) return popLayer(), popLayer();
  const auto content = read(box);
  popLayer();
  const auto mask = read(box);
  popLayer();
  const auto background = read(box);
  // A narrow ramp above the threshold keeps the edge smooth.
  uint32_t contentWeights[256];
  for (int alpha = 0; alpha < 256; ++alpha) {
    // The ramp is a tenth wide: with a threshold of 0.5, alpha 127 gives weight 0, alpha 128 gives
    // 5, and 153 or more gives 255.
    const float coverage = std::clamp((float(alpha) / 255 - alphaThreshold) * 10, 0.f, 1.f);
    contentWeights[alpha] = uint32_t(std::lround(255 * (isInverted ? 1 - coverage : coverage)));
  }
  const auto* contentPixel = static_cast<const uint32_t*>(content->pixels);
  const auto* maskPixel = static_cast<const uint32_t*>(mask->pixels);
  auto* backgroundPixel = static_cast<uint32_t*>(background->pixels);
  // One run over all three buffers, which therefore need equal sizes and rows without padding.
  for (const auto* end = backgroundPixel + background->w * background->h; backgroundPixel != end;
       ++backgroundPixel, ++contentPixel, ++maskPixel) {
    const uint32_t pixel = *contentPixel, contentWeight = contentWeights[*maskPixel >> 24];
    if (contentWeight == 0 || pixel == 0) continue;
    // Colours are already multiplied by their alpha. At alpha 128 and weight 255, the background
    // keeps 127 of 255.
    const uint32_t backgroundWeight = 255 - (pixel >> 24) * contentWeight / 255;
    uint32_t merged = 0;
    for (int shift = 0; shift < 32; shift += 8)
      merged |= std::min(255u, ((pixel >> shift & 255) * contentWeight +
                                (*backgroundPixel >> shift & 255) * backgroundWeight) /
                                   255)
                << shift;
    *backgroundPixel = merged;
  }
  write(box, background);
}
