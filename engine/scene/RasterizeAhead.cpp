#include "engine/scene/RasterizeAhead.h"

#include <algorithm>
#include <atomic>

#include "engine/Engine.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Work.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/RasterJobs.h"
#include "engine/node/Sprite.h"
#include "engine/scene/Director.h"

namespace {

struct RasterTask {
  RasterJobs jobs;
  std::atomic<bool> isDone = false;
  std::jthread thread;
};

// Skips placeholders: drawing one for the first time logs that its picture is missing.
void addJobs(const Node& node, float pixelsPerPoint, RasterJobs& jobs) {
  const auto* sprite = dynamic_cast<const Sprite*>(&node);
  if (sprite && sprite->getPicture() && !sprite->getPicture()->isPlaceholder)
    jobs.addIfNeeded(sprite->getPicture()->texture,
                     pixelsPerPoint * node.transformToWorld().scale());
  for (const Ref<Node>& child : node.getChildren()) addJobs(*child, pixelsPerPoint, jobs);
}

std::shared_ptr<RasterTask> startTask(RasterJobs jobs) {
  const auto task = std::make_shared<RasterTask>(std::move(jobs));
  task->thread = startWork([&task = *task](const std::stop_token& stop) {
    task.jobs.rasterize(stop);
    task.isDone = true;
  });
  const auto timerId = std::make_shared<TimerId>();
  *timerId = scheduler().everyFrame(nullptr, [=](double) {
    if (!task->isDone) return;
    task->jobs.applyPixels();
    scheduler().cancel(*timerId);
  });
  return task;
}

}  // namespace

void rasterizeAhead(const Node& tree) {
  RasterJobs jobs;
  addJobs(tree, director().designToFrame().scale(), jobs);
  if (!jobs.empty()) startTask(std::move(jobs));
}

// Not needed off screen: no player waits for a frame there.
void prepareForDisplay(Node& tree) {
  const Engine& engine = Engine::current();
  if (engine.options.isOffScreen) return;
  Canvas& canvas = *engine.canvas;
  canvas.drawFrame(director().designToFrame(), {}, [&] { tree.visit(canvas); });
}

// Only a few at a time: after a window is enlarged, all visible images need a higher resolution.
bool tryRasterizeLater(const Ref<Texture>& texture, float displayedResolution) {
  constexpr size_t kMaxTasks = 4;
  static std::vector<std::weak_ptr<RasterTask>> runningTasks;
  if (Engine::current().options.isOffScreen)
    return false;  // each frame that is drawn there is saved
  std::erase_if(runningTasks, [](const auto& task) { return task.expired(); });
  const bool isEnlargedLongEnough = texture->trackEnlargement();
  const bool isPending = std::ranges::any_of(
      runningTasks, [&](const auto& task) { return task.lock()->jobs.has(*texture); });
  if (isPending || runningTasks.size() == kMaxTasks) return true;
  if (!isEnlargedLongEnough)
    displayedResolution = std::min(displayedResolution, director().designToFrame().scale());
  RasterJobs jobs;
  if (!jobs.addIfNeeded(texture, displayedResolution)) return true;
  runningTasks.push_back(startTask(std::move(jobs)));
  return true;
}
