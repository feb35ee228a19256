// Vector images that must be rasterized. Worker threads only read the SVG texts and create pixels.
// The textures themselves are only used by the main thread.
#pragma once

#include <memory>
#include <stop_token>
#include <string>
#include <vector>

#include "engine/draw/Texture.h"

class RasterJobs {
 public:
  // Adds the image with the resolution that it needs to look sharp. Returns false if its current
  // pixels are good enough.
  bool addIfNeeded(const Ref<Texture>& texture, float displayedResolution);
  bool empty() const { return jobs_.empty(); }
  size_t count() const { return jobs_.size(); }
  bool has(const Texture& texture) const;

  void rasterize(const std::stop_token& stop);
  void applyPixels();  // gives the pixels to the textures
  // rasterize() and applyPixels() in one step. Uses all cores while the frame waits.
  void rasterizeNow();

 private:
  struct Job {
    Ref<Texture> texture;
    std::string svg;
    Size size;
    float resolution;
    Pixels pixels;
  };
  std::vector<Job> jobs_;
};

// Rasterizes images on a worker thread while frames continue. A later frame gives the pixels to the
// textures, and then deletes the jobs, unless the caller keeps them.
std::shared_ptr<const RasterJobs> rasterizeInBackground(RasterJobs jobs);
