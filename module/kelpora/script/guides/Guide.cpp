#include "module/kelpora/script/guides/Guide.h"

#include <algorithm>
#include <optional>

#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/node/Clip.h"
#include "engine/node/Sprite.h"
#include "engine/scene/Director.h"
#include "module/game/data/PlayerSettings.h"
#include "module/game/def/Grow.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/Prices.h"
#include "module/kelpora/script/data/TableRows.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guides/IsCovered.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

namespace {

struct Step {
  int stepNumber = 0;
  std::string spotPath, soundName;
  std::vector<std::string> lines;  // a title, and what the player has to do
  Vec2 textOffset;                 // the position of the lines, from the middle of the screen
  std::string seenSetting;         // the player setting that becomes true when he taps the spot
  double durationSeconds = 0;
  // For a step without a spot: ignores taps for so many seconds. After that, a tap ends the step
  // and also has its usual effect.
  double blockSeconds = 0;
  int nextStepNumber = 0;
  Value neededItems = Value::list();  // items that the player needs to follow the step
};

}  // namespace

template <>
const Columns<Step>& columns<Step>() {
  static const Columns<Step> stepColumns{
      {"step", &Step::stepNumber},   {"spot", &Step::spotPath},
      {"lines", &Step::lines},       {"words", &Step::textOffset},
      {"seen", &Step::seenSetting},  {"seconds", &Step::durationSeconds},
      {"deaf", &Step::blockSeconds}, {"next", &Step::nextStepNumber},
      {"sound", &Step::soundName},   {"needs", &Step::neededItems}};
  return stepColumns;
}

namespace {

constexpr const char* kGuideName = "Guide";

int64_t playerId() { return data().player.getPlayerId(); }

PlayerSetting<int> lastStepSetting(const Zone& zone) { return {zone.guideSettingName.c_str()}; }

Node* findSpot(const std::string& spotPath) {
  const auto pathAndNumber = split(spotPath, "#");
  auto nodes = Parts(*director().getRunningScene()).findAll(pathAndNumber[0]);
  std::erase_if(nodes, [](const Node* node) { return !node->isVisibleWithParents(); });
  const size_t spotNumber = pathAndNumber.size() > 1 ? size_t(toNumber(pathAndNumber[1])) : 1;
  return spotNumber >= 1 && spotNumber <= nodes.size() ? nodes[spotNumber - 1] : nullptr;
}

class Guide : public PartsNode {
 public:
  explicit Guide(const Step& step) : step_(step) {
    addChild(loadLayout("kelpora/res/guides/Guide.csb"));
    setContentSize(part("Panel_dark").getContentSize());
    darken();
    setShown("Panel_words", !step.lines.empty());
    if (!step.lines.empty()) {
      setText("Text_title", step.lines.front());
      setText("Text_line", step.lines.back(), 400);
      part("Panel_words").setPosition(part("Panel_words").getPosition() + step.textOffset);
    }
    setShown("Node_hand", !step.spotPath.empty());
    part("Image_hand")
        .runAction(repeatForever(sequence(moveBy(0.5, {20, -20}), moveBy(0.5, {-20, 20}))));
    part("Image_ring")
        .runAction(repeatForever(sequence(together(scaleTo(0.9, 1.5f), fadeOut(0.9)),
                                          together(scaleTo(0, 0.6f), fadeIn(0)))));
    setTouchListener({.began = [this](const Touch& touch) { return handleTouch(touch); },
                      .ended =
                          [this](const Touch&) {
                            if (step_.spotPath.empty() && !step_.blockSeconds) finish();
                          }});
    if (step.durationSeconds) performWithDelay([this] { finish(); }, step.durationSeconds);
    scheduleUpdate([this](double frameSeconds) { followSpot(frameSeconds); });
    followSpot(0);
  }

 private:
  // Cuts a hole for the spot into the dark panel.
  void darken() {
    const Ref<Node> dark(&part("Panel_dark"));
    const auto hole = make<Sprite>("guide/light.png");
    hole->setStretchedArea({40, 40, 10, 10});
    dark->removeFromParent(false);
    hole_ = hole.get();
    auto& stencil = addChild(make<StencilNode>(hole), -1);
    stencil.setInverted(true);
    stencil.setAlphaThreshold(0.5f);
    stencil.addChild(dark);
  }

  void followSpot(double frameSeconds) {
    if (step_.spotPath.empty()) setVisible(!isCovered(*this));  // hidden while a window covers it
    if (isVisible()) visibleSeconds_ += frameSeconds;
    const Node* spot = step_.spotPath.empty() ? nullptr : findSpot(step_.spotPath);
    hole_->setVisible(spot);
    if (!spot) {
      // The spot has disappeared. If it doesn't come back within a second, as it does when the room
      // is created again, the step ends.
      constexpr double kMaxMissingSeconds = 1;
      spotMissingSeconds_ += frameSeconds;
      if (!step_.spotPath.empty() && spotMissingSeconds_ > kMaxMissingSeconds) removeFromParent();
      return;
    }
    spotMissingSeconds_ = 0;
    setVisible(!isCovered(*spot));  // hidden while a window covers the spot
    constexpr float kMinSize = 80, kMaxWidth = 900, kMargin = 12;
    const Rect spotBounds = spot->getCascadeBoundingBox();
    const Vec2 middle = convertToNodeSpace(
        {spotBounds.x + spotBounds.width / 2, spotBounds.y + spotBounds.height / 2});
    const bool isWholeSea = spotBounds.width > kMaxWidth;  // then only its middle is marked
    const Size size = isWholeSea ? Size{kMinSize * 2, kMinSize * 2}
                                 : Size{std::max(spotBounds.width, kMinSize),
                                        std::max(spotBounds.height, kMinSize)};
    spotArea_ = {middle.x - size.width / 2, middle.y - size.height / 2, size.width, size.height};
    hole_->setPosition(middle);
    hole_->setContentSize({size.width + kMargin, size.height + kMargin});
    part("Node_hand").setPosition(middle);
  }

  TouchClaim handleTouch(const Touch& touch) {
    const Vec2 point = convertToNodeSpace(touch.point);
    const bool endsStep = step_.spotPath.empty()
                              ? step_.blockSeconds && visibleSeconds_ > step_.blockSeconds
                              : !spotMissingSeconds_ && spotArea_.contains(point);
    if (!endsStep) return TouchClaim::Yes;
    if (!step_.seenSetting.empty())
      PlayerSetting<bool>{step_.seenSetting.c_str()}.set(playerId(), true);
    finish();
    return TouchClaim::No;  // the control below gets the tap, too
  }

  void finish() {
    const int nextStepNumber = step_.nextStepNumber;
    removeFromParent();
    if (nextStepNumber) showGuide(nextStepNumber);
  }

  const Step step_;
  Node* hole_ = nullptr;
  Rect spotArea_;
  double visibleSeconds_ = 0, spotMissingSeconds_ = 0;
};

// Returns nothing if the player doesn't have the items for the step.
std::optional<Step> findStep(int stepNumber) {
  for (const Value& record : tables().guides) {
    if (record["step"] != stepNumber) continue;
    Step foundStep;
    readRow(record, foundStep);
    return canAfford(foundStep.neededItems) ? std::optional(foundStep) : std::nullopt;
  }
  return {};
}

}  // namespace

bool isGuideVisible() {
  const Scene* scene = director().getRunningScene();
  const Node* guide = scene ? scene->findChild(kGuideName) : nullptr;
  return guide && guide->isVisible();
}

bool showGuide(int stepNumber) {
  const Room* room = Room::current();
  const std::optional<Step> step = room ? findStep(stepNumber) : std::nullopt;
  if (!step) return false;
  const auto& [firstStep, lastStep] = room->zone.guideStepRange;
  // The last step of the guide for the first zone is outside its range of steps.
  const bool isRewardStep =
      stepNumber == KelporaDef::First_Reward && firstStep == KelporaDef::First_Enter;
  if (!isRewardStep && (stepNumber < firstStep || stepNumber > lastStep)) return false;
  if (!step->spotPath.empty() && !findSpot(step->spotPath)) return false;
  Node& scene = *director().getRunningScene();
  if (scene.findChild(kGuideName)) return false;  // another step is open
  constexpr int kGuideZOrder = 101;
  scene.addChild(make<Guide>(*step), kGuideZOrder, kGuideName);
  if (!step->soundName.empty())
    soundManager().playEffect("public/res/audio/" + step->soundName + ".mp3");
  if (!room->zone.guideSettingName.empty()) lastStepSetting(room->zone).set(playerId(), stepNumber);
  return true;
}

void showGuideIfNext(int stepNumber) {
  const Room* room = Room::current();
  if (room && !room->zone.guideSettingName.empty() &&
      lastStepSetting(room->zone).get(playerId()) == stepNumber - 1)
    showGuide(stepNumber);
}

bool isGuidePending(const Room& room) {
  if (!room.zone.startsWithGuide || room.roomData.hasGuideStarted) return false;
  const bool isNotStarted =
      room.zone.guideSettingName.empty()
          ? room.ownSeat() && room.ownSeat()->itemCount(Grow::SeaMonsterCaveChouCount) == 0
          : lastStepSetting(room.zone).get(playerId()) == 0;
  return isNotStarted && findStep(room.zone.guideStepRange[0]);
}

namespace {

// Starts the guide of the zone once per visit, as soon as its first step can be shown.
class ZoneGuide : public Node {
 public:
  explicit ZoneGuide(Room& room) : room_(room) {
    constexpr double kRetrySeconds = 0.5;
    schedule([this] { startIfPossible(); }, kRetrySeconds);
  }

 private:
  void startIfPossible() {
    if (room_.ownSeat() && !isCovered(room_) && isGuidePending(room_))
      room_.roomData.hasGuideStarted = showGuide(room_.zone.guideStepRange[0]);
  }

  Room& room_;
};
REGISTER_ROOM_PART(ZoneGuide, RoomLayer::Front,
                   [](const Zone& zone) { return zone.startsWithGuide; });

}  // namespace
