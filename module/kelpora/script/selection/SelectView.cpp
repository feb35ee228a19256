#include "module/kelpora/script/selection/SelectView.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/layout/Skeleton.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/Requests.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/public/script/utils/VQTimeUtil.h"

Parts SelectView::addTopBar() {
  const Parts bar(createTopBar(*this, "patternselect/PatternSelectNode.csb"));
  bar.click("Button_back", SoundCue::Close, [this] { back(); });
  return bar;
}

void showFish(Node& parent, int kindId, Size size) {
  const FishKind* fish = tables().fish.getRecordById(kindId);
  if (fish) return showFish(parent, fish->name, size);
  if (kindId) logError("fish.json has no fish with the id %d", kindId);
}

void showFish(Node& parent, std::string_view fishName, Size size) {
  const FishKind* fish = tables().fish.getRecordByName(fishName);
  if (!fish) return logError("fish.json has no fish named %s", std::string(fishName).c_str());
  const Ref<Node> figure = make<Skeleton>(tables().resources.fishFigurePath(fish->figureName()));
  const Rect bounds = figure->getCascadeBoundingBox();  // including all its parts
  const float scale = std::min(size.width / bounds.width, size.height / bounds.height);
  figure->setScale(scale);
  figure->setPosition(bounds.center() * -scale);
  parent.addChild(figure);
}

void SelectView::pollZones() {
  const auto requestZones = [this] {
    loadFromServer(*this, "fish_zone_info", {{"gameId", Kelpora::kId}});
  };
  requestZones();
  schedule(requestZones, 120);
}

void SelectView::requestEveryMinutes(int minutes, int delaySeconds, std::function<void()> request) {
  const auto periodIndex = [periodSeconds = minutes * 60, delaySeconds] {
    return (VQTimeUtil::getCurrentSecondInt() - delaySeconds) / periodSeconds;
  };
  request();
  schedule(
      [periodIndex, previousIndex = periodIndex(), request = std::move(request)]() mutable {
        if (std::exchange(previousIndex, periodIndex()) != previousIndex) request();
      },
      1);
}
