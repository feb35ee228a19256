#include "engine/draw/RasterJobs.h"

#include <SDL2/SDL_surface.h>

#include <algorithm>
#include <atomic>
#include <thread>

#include "engine/draw/Svg.h"

bool RasterJobs::addFor(const Ref<Texture>& texture, float sharpness) {
  const float fineness = texture->finenessFor(sharpness);
  if (fineness == 0) return false;
  const auto known = std::ranges::find(all_, texture, &Painting::texture);
  if (known != all_.end())
    known->fineness = std::max(known->fineness, fineness);
  else
    all_.push_back({texture, texture->svg(), texture->size(), fineness, nullptr});
  return true;
}

bool RasterJobs::has(const Texture& texture) const {
  return std::ranges::any_of(all_, [&](const auto& one) { return one.texture.get() == &texture; });
}

void RasterJobs::paint(const std::stop_token& stop) {
  for (Painting& one : all_)
    if (!stop.stop_requested()) one.pixels = paintSvg(one.svg, one.size, one.fineness);
}

void RasterJobs::rasterizeNow() {
  constexpr int kEnough = 1 << 17;  // pixels in one part of the work
  struct Part {
    std::string svg;
    SDL_Surface& onto;
    int first, count;  // columns
  };
  std::vector<Part> parts;
  for (Painting& one : all_) {
    one.pixels = pixelsForSvg(one.size, one.fineness);
    SDL_Surface& onto = *one.pixels;
    const int most = std::clamp(kEnough / onto.h, 1, onto.w);
    for (int first = 0, count; first < onto.w; first += count) {
      count = std::min(most, onto.w - first);
      parts.push_back({svgColumns(one.svg, onto, first, count), onto, first, count});
    }
  }
  std::atomic<size_t> next = 0;
  const auto work = [&] {
    for (size_t i; (i = next++) < parts.size();)
      paintSvgColumns(parts[i].svg, parts[i].onto, parts[i].first, parts[i].count);
  };
  {
    std::vector<std::jthread> others;
    for (size_t i = 1; i < std::min<size_t>(parts.size(), std::thread::hardware_concurrency()); ++i)
      others.emplace_back(work);
    work();
  }
  applyPixels();
}

void RasterJobs::applyPixels() {
  for (Painting& one : all_)
    if (one.pixels && one.texture->finenessFor(one.fineness) > 0)  // still needed
      one.texture->setPainted(std::move(one.pixels), one.fineness);
}
