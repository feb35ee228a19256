/*
 * Gives the selection views their common parts: a top bar whose back button calls back(), figures
 * of fish fitted into a given size, and requests that repeat while the view exists. Figures are
 * found by id or by name, and both ways end in the same drawing code. The repeated requests only
 * ask for data; the views show it when their stores report a change.
 */
#include "module/kelpora/script/views/SelectView.h"

#include <algorithm>

#include "engine/anim/Skeleton.h"
#include "engine/core/Log.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/Requests.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/public/script/utils/VQTimeUtil.h"

Parts SelectView::showTop() {
  const Parts bar(createTopBar(*this, "patternselect/PatternSelectNode.csb"));
  bar.click("Button_back", SoundCue::Close, [this] { back(); });
  return bar;
}

void showFish(Node& parent, int kind, Size size) {
  const FishKind* fish = tables().fish.getRecordById(kind);
  if (fish) return showFish(parent, fish->name, size);
  // An unknown kind is logged, but 0 passes silently as "no fish".
  if (kind) logError("fish.json has no fish with the id %d", kind);
}

void showFish(Node& parent, std::string_view name, Size size) {
  const FishKind* fish = tables().fish.getRecordByName(name);
  if (!fish) return logError("fish.json has no fish named %s", std::string(name).c_str());
  const Ref<Node> figure = make<Skeleton>(tables().resources.fishFigure(fish->figureName()));
  // Measured before the scale is set, as the scale is derived from it.
  const Rect bounds = figure->getCascadeBoundingBox();  // including all its parts
  // The smaller ratio keeps the proportions: 200 by 100 in a square of 100 gives 0.5.
  const float scale = std::min(size.width / bounds.width, size.height / bounds.height);
  figure->setScale(scale);
  // Moves the middle of the figure to the parent's origin. A centre at (50, 30) with a scale of
  // 0.5 needs the position (-25, -15).
  figure->setPosition(bounds.center() * -scale);
  parent.addChild(figure);
}

void SelectView::pollZones() {
  const auto request = [this] { load(*this, "fish_zone_info", {{"gameId", Kelpora::kId}}); };
  request();
  schedule(request, 120);
}

void SelectView::requestAtMarks(int minutes, int seconds, std::function<void()> request) {
  // Numbers the spans between the marks. With 10 minutes and 2 seconds, the index goes up at 602,
  // 1202 and so on.
  const auto markIndex = [spanSeconds = minutes * 60, seconds] {
    return (VQTimeUtil::getCurrentSecondInt() - seconds) / spanSeconds;
  };
  request();
  schedule(
      [markIndex, previousIndex = markIndex(), request = std::move(request)]() mutable {
        // Compares indexes and not exact seconds, so a mark isn't missed if a check comes late.
        if (std::exchange(previousIndex, markIndex()) != previousIndex) request();
      },
      1);
}
