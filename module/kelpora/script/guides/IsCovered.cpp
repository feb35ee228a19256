#include "module/kelpora/script/guides/IsCovered.h"

#include "engine/scene/Director.h"
#include "module/kelpora/script/catches/ArrivalBanners.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

bool isAnimationShown(const Room& room) {
  return !room.part<WinAnimations>()->getChildren().empty() ||
         room.part<ArrivalBanners>()->coversRoom();
}

}  // namespace

bool isCovered(const Node& node) {
  const Room* room = Room::current();
  if (room && (&node == room || node.isDescendantOf(*room)) && isAnimationShown(*room)) return true;
  bool isAboveNode = false;
  for (const auto& layer : director().getRunningScene()->getChildren()) {
    if (isAboveNode && layer->isVisible() && dynamic_cast<const ViewBase*>(layer.get()))
      return true;
    if (&node == layer.get() || node.isDescendantOf(*layer)) isAboveNode = true;
  }
  return false;
}

void runWhenUncovered(Room& room, std::function<void()> act) {
  constexpr double kRetryDelay = 0.5;
  if (!isCovered(room) && !isGuideVisible()) return act();
  room.performWithDelay([&room, act = std::move(act)] { runWhenUncovered(room, act); },
                        kRetryDelay);
}
