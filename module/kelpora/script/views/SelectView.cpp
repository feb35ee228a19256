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

void showFish(Node& place, int kind, Size room) {
  const FishKind* fish = tables().fish.getRecordById(kind);
  if (fish) return showFish(place, fish->name, room);
  if (kind) logError("fish.json has no fish with the id %d", kind);
}

void showFish(Node& place, std::string_view name, Size room) {
  const FishKind* fish = tables().fish.getRecordByName(name);
  if (!fish) return logError("fish.json has no fish named %s", std::string(name).c_str());
  const Ref<Node> shown = make<Skeleton>(tables().resources.fishFigure(fish->figureName()));
  const Rect seen = shown->getCascadeBoundingBox();  // including all its parts
  const float scale = std::min(room.width / seen.width, room.height / seen.height);
  shown->setScale(scale);
  shown->setPosition(seen.center() * -scale);
  place.addChild(shown);
}

void SelectView::pollZones() {
  const auto ask = [this] { load(*this, "fish_zone_info", {{"gameId", Kelpora::kId}}); };
  ask();
  schedule(ask, 120);
}

void SelectView::requestAtMarks(int minutes, int seconds, std::function<void()> ask) {
  const auto mark = [span = minutes * 60, seconds] {
    return (VQTimeUtil::getCurrentSecondInt() - seconds) / span;
  };
  ask();
  schedule(
      [mark, last = mark(), ask = std::move(ask)]() mutable {
        if (std::exchange(last, mark()) != last) ask();
      },
      1);
}
