#include "engine/draw/RenderTarget.h"

#include <SDL2/SDL_surface.h>

#include <cmath>

// Merges the layers pixel by pixel, which is exact and works everywhere.
void RenderTarget::mergeLayers(PixelBox box, float threshold, bool inverted) {
  if (box.empty()) return popLayer(), popLayer();
  const auto content = read(box);
  popLayer();
  const auto mask = read(box);
  popLayer();
  const auto below = read(box);
  // A narrow ramp above the threshold keeps the edge smooth.
  uint32_t weights[256];
  for (int alpha = 0; alpha < 256; ++alpha) {
    const float inside = std::clamp((float(alpha) / 255 - threshold) * 10, 0.f, 1.f);
    weights[alpha] = uint32_t(std::lround(255 * (inverted ? 1 - inside : inside)));
  }
  const auto* over = static_cast<const uint32_t*>(content->pixels);
  const auto* where = static_cast<const uint32_t*>(mask->pixels);
  auto* out = static_cast<uint32_t*>(below->pixels);
  for (const auto* end = out + below->w * below->h; out != end; ++out, ++over, ++where) {
    const uint32_t pixel = *over, weight = weights[*where >> 24];
    if (weight == 0 || pixel == 0) continue;
    const uint32_t rest = 255 - (pixel >> 24) * weight / 255;
    uint32_t joined = 0;
    for (int shift = 0; shift < 32; shift += 8)
      joined |=
          std::min(255u, ((pixel >> shift & 255) * weight + (*out >> shift & 255) * rest) / 255)
          << shift;
    *out = joined;
  }
  write(box, below);
}
