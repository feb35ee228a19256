/*
 * Rasterizes vector textures at a higher resolution, either in the background or at once on
 * several threads. Jobs are collected with addIfNeeded(), then rasterized into pixels of their
 * own, and applyPixels() finally moves these to the textures. The background thread doesn't touch
 * the textures: a timer applies its pixels during a later frame.
 */
#include "engine/draw/RasterJobs.h"

#include <SDL2/SDL_surface.h>

#include <algorithm>
#include <atomic>
#include <thread>

#include "engine/core/Scheduler.h"
#include "engine/core/Work.h"
#include "engine/draw/Svg.h"

bool RasterJobs::addIfNeeded(const Ref<Texture>& texture, float displayedResolution) {
  const float resolution = texture->higherResolutionIfNeeded(displayedResolution);
  if (resolution == 0) return false;
  const auto found = std::ranges::find(jobs_, texture, &Job::texture);
  // A texture has one job at most; asking again can only raise its resolution.
  if (found != jobs_.end())
    found->resolution = std::max(found->resolution, resolution);
  else
    jobs_.push_back({texture, texture->svg(), texture->size(), resolution, nullptr});
  return true;
}

bool RasterJobs::has(const Texture& texture) const {
  return std::ranges::any_of(jobs_, [&](const auto& job) { return job.texture.get() == &texture; });
}

// A stop takes effect between jobs. Those skipped keep null pixels, which applyPixels() passes
// over.
void RasterJobs::rasterize(const std::stop_token& stop) {
  for (Job& job : jobs_)
    if (!stop.stop_requested()) job.pixels = rasterizeSvg(job.svg, job.size, job.resolution);
}

void RasterJobs::rasterizeNow() {
  constexpr int kPixelsPerSlice = 1 << 17;
  struct Slice {
    std::string svg;
    SDL_Surface& pixels;
    int firstColumn, columnCount;
  };
  std::vector<Slice> slices;
  for (Job& job : jobs_) {
    job.pixels = emptyPixelsForSvg(job.size, job.resolution);
    SDL_Surface& pixels = *job.pixels;
    // A surface of 1000 x 800 gets 131072 / 800 = 163 columns per slice, so seven slices, the last
    // with 22. At least one column is needed for the loop to advance.
    const int maxColumns = std::clamp(kPixelsPerSlice / pixels.h, 1, pixels.w);
    for (int firstColumn = 0, columnCount; firstColumn < pixels.w; firstColumn += columnCount) {
      columnCount = std::min(maxColumns, pixels.w - firstColumn);
      slices.push_back({svgCroppedToColumns(job.svg, pixels, firstColumn, columnCount), pixels,
                        firstColumn, columnCount});
    }
  }
  std::atomic<size_t> nextSliceIndex = 0;
  const auto rasterizeSlices = [&] {
    // The atomic counter gives each slice to one thread. Slices of a surface have separate
    // columns, so they need no lock.
    for (size_t i; (i = nextSliceIndex++) < slices.size();)
      rasterizeSvgColumns(slices[i].svg, slices[i].pixels, slices[i].firstColumn,
                          slices[i].columnCount);
  };
  {
    std::vector<std::jthread> threads;
    // Starts at 1 because this thread works too, also when the number of cores is unknown and
    // reported as 0. The end of the block joins the others before the pixels are applied.
    for (size_t i = 1; i < std::min<size_t>(slices.size(), std::thread::hardware_concurrency());
         ++i)
      threads.emplace_back(rasterizeSlices);
    rasterizeSlices();
  }
  applyPixels();
}

void RasterJobs::applyPixels() {
  for (Job& job : jobs_)
    if (job.pixels && job.texture->higherResolutionIfNeeded(job.resolution) > 0)  // still needed
      job.texture->setRasterizedPixels(std::move(job.pixels), job.resolution);
}

std::shared_ptr<const RasterJobs> rasterizeInBackground(RasterJobs jobs) {
  struct Task {
    RasterJobs jobs;
    std::atomic<bool> isDone = false;
    // Declared last, so it is destroyed first: it stops and joins while the jobs still exist.
    std::jthread thread;
  };
  const auto task = std::make_shared<Task>(std::move(jobs));
  // A reference, because a shared pointer held by the thread could make it destroy, and so join,
  // itself.
  task->thread = startWork([&task = *task](const std::stop_token& stop) {
    task.jobs.rasterize(stop);
    task.isDone = true;
  });
  // Shared, because the callback is made before the id is known.
  const auto timerId = std::make_shared<TimerId>();
  *timerId = scheduler().everyFrame(nullptr, [=](double) {
    if (!task->isDone) return;
    task->jobs.applyPixels();
    scheduler().cancel(*timerId);
  });
  // Points to the jobs but shares ownership of the whole task, thread included.
  return {task, &task->jobs};
}
