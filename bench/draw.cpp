// Compares drawing a scene of 2,000 sprites with the bare SDL calls that draw the same quads. The
// sprites are small: filling their pixels costs the same in both, and would hide the difference.
#include <SDL2/SDL.h>

#include <cstdio>

#include "bench/Measure.h"
#include "engine/Engine.h"
#include "engine/node/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"

namespace {

// Builds a grid of engine sprites and, from their bounding boxes, a list of rectangles for SDL.
// Both then go through the engine's own renderer in alternating timed rounds, so that a change in
// the machine's speed falls on both sides. The ratio of the two medians decides the exit code: 1
// above the limit, else 0.
constexpr int kSpriteCount = 2000, kRoundCount = 101, kSpriteSize = 16;

}  // namespace

int main() {
  // The window isn't displayed.
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Engine engine({.writableFolder = "build/bench-draw/"});
  const std::vector<uint32_t> coinPixels(kSpriteSize * kSpriteSize, 0xc040a0ff);
  const auto picture = pictures().fromPixels(coinPixels.data(), kSpriteSize, kSpriteSize);

  Node scene;
  std::vector<SDL_FRect> quads;
  for (int i = 0; i < kSpriteCount; ++i) {
    auto& sprite = scene.addChild(make<Sprite>(picture));
    // There are 50 columns, 25 apart, and 40 rows, 17 apart: sprite 1999 lands at (20 + 49 * 25,
    // 20 + 39 * 17) = (1245, 683). With a size of 16, no two overlap.
    sprite.setPosition(float(20 + i % 50 * 25), float(20 + i / 50 * 17));
    const auto box = director().designToFrame().apply(sprite.getBoundingBox());
    quads.push_back({box.x, box.y, box.width, box.height});
  }

  auto& canvas = *engine.canvas;
  auto* renderer = SDL_GetRenderer(engine.window->sdlWindow());
  auto* texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                                    kSpriteSize, kSpriteSize);
  SDL_UpdateTexture(texture, nullptr, coinPixels.data(), kSpriteSize * 4);
  SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
  SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);

  std::vector<double> engineMillis, sdlMillis;
  for (int round = 0; round < kRoundCount; ++round) {
    // SDL queues draw commands. Without the flush in both measurements, work queued by one could
    // run in the other's time.
    engineMillis.push_back(measureMillis([&] {
      canvas.drawFrame(director().designToFrame(), {}, [&] { scene.visit(canvas); });
      SDL_RenderFlush(renderer);
    }));
    sdlMillis.push_back(measureMillis([&] {
      for (auto& quad : quads) SDL_RenderCopyF(renderer, texture, nullptr, &quad);
      SDL_RenderFlush(renderer);
    }));
  }
  SDL_DestroyTexture(texture);
  const double ratio = median(engineMillis) / median(sdlMillis);
  std::printf("drawing 2,000 sprites: %.1f x the time of bare SDL (limit 2)\n", ratio);
  return ratio > 2;
}
