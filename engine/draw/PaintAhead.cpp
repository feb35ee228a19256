#include "engine/draw/PaintAhead.h"

#include <algorithm>
#include <atomic>

#include "engine/Engine.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Work.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Svg.h"
#include "engine/scene/Director.h"

namespace {

// What the thread gets and gives; the textures themselves stay with the frames.
struct Painting {
  std::string svg;
  Size size;
  float fineness;
  Pixels pixels;
};

struct Ahead {
  std::vector<Ref<Texture>> textures;
  std::vector<Painting> paintings;
  std::atomic<bool> isPainted = false;
  std::jthread painter;

  void add(const Ref<Texture>& texture, float fineness);
  void collect(const Node& node, float sharpness);
  void paint(const std::stop_token& stop);
  void hand();
};

void Ahead::add(const Ref<Texture>& texture, float fineness) {
  if (std::ranges::find(textures, texture) != textures.end()) return;
  textures.push_back(texture);
  paintings.push_back({texture->svg(), texture->size(), fineness});
}

// Who is missing is told when it is seen, and so is not painted before.
void Ahead::collect(const Node& node, float sharpness) {
  const auto* sprite = dynamic_cast<const Sprite*>(&node);
  if (sprite && sprite->getPicture() && !sprite->getPicture()->standIn) {
    const auto& texture = sprite->getPicture()->texture;
    const float fineness =
        texture->isVector() ? texture->finenessFor(sharpness * node.toWorld().scale()) : 0;
    if (fineness > 0) add(texture, fineness);
  }
  for (const Ref<Node>& child : node.getChildren()) collect(*child, sharpness);
}

void Ahead::paint(const std::stop_token& stop) {
  for (Painting& one : paintings)
    if (!stop.stop_requested()) one.pixels = paintSvg(one.svg, one.size, one.fineness);
  isPainted = true;
}

void Ahead::hand() {
  for (size_t i = 0; i < textures.size(); ++i)
    if (textures[i]->finenessFor(paintings[i].fineness) > 0)  // not seen larger meanwhile
      textures[i]->setPainted(std::move(paintings[i].pixels), paintings[i].fineness);
}

void start(const std::shared_ptr<Ahead>& ahead) {
  ahead->painter = startWork([&ahead = *ahead](const std::stop_token& stop) { ahead.paint(stop); });
  const auto timer = std::make_shared<TimerId>();
  *timer = scheduler().everyFrame(nullptr, [=](double) {
    if (!ahead->isPainted) return;
    ahead->hand();
    scheduler().cancel(*timer);
  });
}

}  // namespace

void paintAhead(const Node& tree) {
  const auto ahead = std::make_shared<Ahead>();
  ahead->collect(tree, director().designToFrame().scale());
  if (!ahead->textures.empty()) start(ahead);
}

// A few at a time: in a window that was made larger all that is seen wants to be finer.
bool paintFiner(Texture& texture, float fineness) {
  constexpr size_t kMost = 4;
  static std::vector<std::weak_ptr<Ahead>> underWay;
  if (Engine::current().options.offScreen) return false;  // each frame there is a picture
  std::erase_if(underWay, [](const auto& one) { return one.expired(); });
  const bool isComing = std::ranges::any_of(
      underWay, [&](const auto& one) { return one.lock()->textures.front() == &texture; });
  if (isComing || underWay.size() == kMost) return true;
  const auto ahead = std::make_shared<Ahead>();
  ahead->add(Ref<Texture>(&texture), fineness);
  start(ahead);
  underWay.push_back(ahead);
  return true;
}
