#include "engine/scene/RasterizeAhead.h"

#include "engine/draw/Canvas.h"
#include "engine/draw/RasterJobs.h"
#include "engine/node/Sprite.h"
#include "engine/scene/Director.h"

namespace {

// Skips placeholders: drawing one for the first time logs that its picture is missing.
void addJobs(const Node& node, float pixelsPerPoint, RasterJobs& jobs) {
  const auto* sprite = dynamic_cast<const Sprite*>(&node);
  if (sprite && sprite->getPicture() && !sprite->getPicture()->isPlaceholder)
    jobs.addIfNeeded(sprite->getPicture()->texture,
                     pixelsPerPoint * node.transformToWorld().scale());
  for (const Ref<Node>& child : node.getChildren()) addJobs(*child, pixelsPerPoint, jobs);
}

}  // namespace

void rasterizeAhead(const Node& tree) {
  RasterJobs jobs;
  addJobs(tree, director().designToFrame().scale(), jobs);
  if (!jobs.empty()) rasterizeInBackground(std::move(jobs));
}

// Not needed off screen: no player waits for a frame there.
void prepareForDisplay(Node& tree) {
  if (director().isOffScreen()) return;
  Canvas& canvas = screenCanvas();
  canvas.drawFrame(director().designToFrame(), {}, [&] { tree.visit(canvas); });
}
