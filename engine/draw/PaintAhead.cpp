#include <algorithm>
#include <chrono>
#include <mutex>

#include "engine/core/Scheduler.h"
#include "engine/core/Work.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Svg.h"
#include "engine/scene/Director.h"

namespace {

// What the painting thread gets and gives.
struct Batch {
  struct Job {
    std::string svg;
    Size size;
    float fineness;
    Pixels painted;
  };
  std::vector<Job> jobs;
  std::mutex mutex;
  size_t done = 0;  // so many from the first

  void paint(const std::stop_token& stop) {
    for (auto& job : jobs) {
      if (stop.stop_requested()) return;
      job.painted = paintSvg(job.svg, job.size, job.fineness);
      const std::scoped_lock lock(mutex);
      ++done;
    }
  }
  size_t count() {
    const std::scoped_lock lock(mutex);
    return done;
  }
};

}  // namespace

// Files are read here, as many as fit into a frame; the others follow when those are painted.
void Pictures::paint(const std::vector<std::string>& names, std::function<void()> then) {
  using Clock = std::chrono::steady_clock;
  const auto late = Clock::now() + std::chrono::milliseconds(5);
  const float sharpness = director().designToFrame().scale();
  const auto batch = std::make_shared<Batch>();
  std::vector<Ref<Texture>> textures;
  auto name = names.begin();
  for (; name != names.end() && Clock::now() < late; ++name) {
    const auto texture = get(*name)->texture;
    const float fineness = texture->isVector() ? texture->finenessFor(sharpness) : 0;
    if (fineness == 0 || std::ranges::find(textures, texture) != textures.end()) continue;
    batch->jobs.push_back({texture->svg(), texture->size(), fineness});
    textures.push_back(texture);
  }
  auto thread = std::make_shared<std::jthread>(
      startWork([batch](const std::stop_token& stop) { batch->paint(stop); }));

  const auto timer = std::make_shared<TimerId>();
  *timer = scheduler().everyFrame(nullptr, [=, painter = std::move(thread), next = size_t(0),
                                            rest = std::vector(name, names.end())](double) mutable {
    for (const size_t done = batch->count(); next < done; ++next) {
      const auto& job = batch->jobs[next];
      if (textures[next]->finenessFor(job.fineness) > 0)  // not seen larger meanwhile
        textures[next]->setPainted(job.painted, job.fineness);
    }
    if (next < textures.size()) return;
    scheduler().cancel(*timer);
    if (!rest.empty()) return pictures().paint(rest, then);
    if (then) then();
  });
}
