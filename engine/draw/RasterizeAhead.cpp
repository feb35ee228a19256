#include "engine/draw/RasterizeAhead.h"

#include <algorithm>
#include <atomic>

#include "engine/Engine.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Work.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/RasterJobs.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Director.h"

namespace {

struct RasterTask {
  RasterJobs jobs;
  std::atomic<bool> isDone = false;
  std::jthread thread;
};

// Skips placeholders: drawing one for the first time logs that its picture is missing.
void addJobs(const Node& node, float sharpness, RasterJobs& jobs) {
  const auto* sprite = dynamic_cast<const Sprite*>(&node);
  if (sprite && sprite->getPicture() && !sprite->getPicture()->isPlaceholder)
    jobs.addFor(sprite->getPicture()->texture, sharpness * node.toWorld().scale());
  for (const Ref<Node>& child : node.getChildren()) addJobs(*child, sharpness, jobs);
}

std::shared_ptr<RasterTask> start(RasterJobs jobs) {
  const auto task = std::make_shared<RasterTask>(std::move(jobs));
  task->thread = startWork([&task = *task](const std::stop_token& stop) {
    task.jobs.rasterize(stop);
    task.isDone = true;
  });
  const auto timer = std::make_shared<TimerId>();
  *timer = scheduler().everyFrame(nullptr, [=](double) {
    if (!task->isDone) return;
    task->jobs.applyPixels();
    scheduler().cancel(*timer);
  });
  return task;
}

}  // namespace

void rasterizeAhead(const Node& tree) {
  RasterJobs jobs;
  addJobs(tree, director().designToFrame().scale(), jobs);
  if (!jobs.empty()) start(std::move(jobs));
}

// Not needed off screen: no player waits for a frame there.
void drawWithoutDisplay(Node& tree) {
  const Engine& engine = Engine::current();
  if (engine.options.offScreen) return;
  Canvas& canvas = *engine.canvas;
  canvas.drawFrame(director().designToFrame(), {}, [&] { tree.visit(canvas); });
}

// Only a few at a time: after a window is enlarged, all visible images need a higher resolution.
bool rasterizeFinerLater(const Ref<Texture>& texture, float sharpness) {
  constexpr size_t kMaxTasks = 4;
  static std::vector<std::weak_ptr<RasterTask>> runningTasks;
  if (Engine::current().options.offScreen) return false;  // each frame that is drawn there is saved
  std::erase_if(runningTasks, [](const auto& task) { return task.expired(); });
  const bool isEnlargedForLong = texture->isEnlargedForLong();
  const bool isPending = std::ranges::any_of(
      runningTasks, [&](const auto& task) { return task.lock()->jobs.has(*texture); });
  if (isPending || runningTasks.size() == kMaxTasks) return true;
  if (!isEnlargedForLong) sharpness = std::min(sharpness, director().designToFrame().scale());
  RasterJobs jobs;
  if (!jobs.addFor(texture, sharpness)) return true;
  runningTasks.push_back(start(std::move(jobs)));
  return true;
}
