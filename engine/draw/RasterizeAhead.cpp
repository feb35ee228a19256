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
  RasterJobs paintings;
  std::atomic<bool> isPainted = false;
  std::jthread painter;
};

// Skips placeholders: drawing one for the first time logs that its picture is missing.
void collect(const Node& node, float sharpness, RasterJobs& paintings) {
  const auto* sprite = dynamic_cast<const Sprite*>(&node);
  if (sprite && sprite->getPicture() && !sprite->getPicture()->isPlaceholder)
    paintings.addFor(sprite->getPicture()->texture, sharpness * node.toWorld().scale());
  for (const Ref<Node>& child : node.getChildren()) collect(*child, sharpness, paintings);
}

std::shared_ptr<RasterTask> start(RasterJobs paintings) {
  const auto task = std::make_shared<RasterTask>(std::move(paintings));
  task->painter = startWork([&task = *task](const std::stop_token& stop) {
    task.paintings.paint(stop);
    task.isPainted = true;
  });
  const auto timer = std::make_shared<TimerId>();
  *timer = scheduler().everyFrame(nullptr, [=](double) {
    if (!task->isPainted) return;
    task->paintings.applyPixels();
    scheduler().cancel(*timer);
  });
  return task;
}

}  // namespace

void rasterizeAhead(const Node& tree) {
  RasterJobs paintings;
  collect(tree, director().designToFrame().scale(), paintings);
  if (!paintings.empty()) start(std::move(paintings));
}

// Not needed off screen: no player waits for a frame there.
void drawWithoutDisplay(Node& tree) {
  const Engine& engine = Engine::current();
  if (engine.options.offScreen) return;
  Canvas& canvas = *engine.canvas;
  canvas.drawFrame(director().designToFrame(), {}, [&] { tree.visit(canvas); });
}

// Only a few at a time: after a window is enlarged, all visible images need a higher resolution.
bool rasterizeFiner(const Ref<Texture>& texture, float sharpness) {
  constexpr size_t kMost = 4;
  static std::vector<std::weak_ptr<RasterTask>> underWay;
  if (Engine::current().options.offScreen) return false;  // each frame that is drawn there is saved
  std::erase_if(underWay, [](const auto& one) { return one.expired(); });
  const bool stays = texture->isEnlargedForLong();
  const bool isComing = std::ranges::any_of(
      underWay, [&](const auto& one) { return one.lock()->paintings.has(*texture); });
  if (isComing || underWay.size() == kMost) return true;
  if (!stays) sharpness = std::min(sharpness, director().designToFrame().scale());
  RasterJobs paintings;
  if (!paintings.addFor(texture, sharpness)) return true;
  underWay.push_back(start(std::move(paintings)));
  return true;
}
