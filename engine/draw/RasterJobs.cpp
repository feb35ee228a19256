#include "engine/draw/RasterJobs.h"

#include <SDL2/SDL_surface.h>

#include <algorithm>
#include <atomic>
#include <thread>

#include "engine/draw/Svg.h"

bool RasterJobs::addFor(const Ref<Texture>& texture, float sharpness) {
  const float fineness = texture->finenessFor(sharpness);
  if (fineness == 0) return false;
  const auto found = std::ranges::find(jobs_, texture, &Job::texture);
  if (found != jobs_.end())
    found->fineness = std::max(found->fineness, fineness);
  else
    jobs_.push_back({texture, texture->svg(), texture->size(), fineness, nullptr});
  return true;
}

bool RasterJobs::has(const Texture& texture) const {
  return std::ranges::any_of(jobs_, [&](const auto& job) { return job.texture.get() == &texture; });
}

void RasterJobs::rasterize(const std::stop_token& stop) {
  for (Job& job : jobs_)
    if (!stop.stop_requested()) job.pixels = rasterizeSvg(job.svg, job.size, job.fineness);
}

void RasterJobs::rasterizeNow() {
  constexpr int kPixelsPerSlice = 1 << 17;
  struct Slice {
    std::string svg;
    SDL_Surface& pixels;
    int first, count;  // columns
  };
  std::vector<Slice> slices;
  for (Job& job : jobs_) {
    job.pixels = pixelsForSvg(job.size, job.fineness);
    SDL_Surface& pixels = *job.pixels;
    const int maxColumns = std::clamp(kPixelsPerSlice / pixels.h, 1, pixels.w);
    for (int firstColumn = 0, count; firstColumn < pixels.w; firstColumn += count) {
      count = std::min(maxColumns, pixels.w - firstColumn);
      slices.push_back(
          {svgColumns(job.svg, pixels, firstColumn, count), pixels, firstColumn, count});
    }
  }
  std::atomic<size_t> next = 0;
  const auto work = [&] {
    for (size_t i; (i = next++) < slices.size();)
      rasterizeSvgColumns(slices[i].svg, slices[i].pixels, slices[i].first, slices[i].count);
  };
  {
    std::vector<std::jthread> threads;
    for (size_t i = 1; i < std::min<size_t>(slices.size(), std::thread::hardware_concurrency());
         ++i)
      threads.emplace_back(work);
    work();
  }
  applyPixels();
}

void RasterJobs::applyPixels() {
  for (Job& job : jobs_)
    if (job.pixels && job.texture->finenessFor(job.fineness) > 0)  // still needed
      job.texture->setRasterized(std::move(job.pixels), job.fineness);
}
