#include "module/kelpora/script/guides/Guide.h"

#include <algorithm>
#include <optional>

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/draw/Clip.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "module/game/def/Grow.h"
#include "module/game/settings/PlayerSettings.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/room/IsCovered.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/TableRows.h"
#include "module/kelpora/script/zones/ZoneReplies.h"
#include "module/public/script/mvc/Parts.h"

namespace {

struct Step {
  int step = 0;
  std::string spot, sound;
  std::vector<std::string> lines;  // a title, and what the player has to do
  Vec2 textOffset;                 // the position of the lines, from the middle of the screen
  std::string seenSetting;         // the player setting that becomes true when he taps the spot
  double seconds = 0;
  // For a step without a spot: ignores taps for so many seconds. After that, a tap ends the step
  // and also has its usual effect.
  double blockSeconds = 0;
  int next = 0;
  Value needs = Value::list();  // items that the player needs to follow the step
};

}  // namespace

template <>
const Columns<Step>& columns<Step>() {
  static const Columns<Step> all{{"step", &Step::step},         {"spot", &Step::spot},
                                 {"lines", &Step::lines},       {"words", &Step::textOffset},
                                 {"seen", &Step::seenSetting},  {"seconds", &Step::seconds},
                                 {"deaf", &Step::blockSeconds}, {"next", &Step::next},
                                 {"sound", &Step::sound},       {"needs", &Step::needs}};
  return all;
}

namespace {

constexpr const char* kGuideName = "Guide";

int64_t playerId() { return data().player.getPlayerId(); }

PlayerSetting<int> savedStep(const Zone& zone) { return {zone.guideSetting.c_str()}; }

Node* findSpot(const std::string& spot) {
  const auto pathAndNumber = split(spot, "#");
  auto nodes = Parts(*director().getRunningScene()).all(pathAndNumber[0]);
  std::erase_if(nodes, [](const Node* node) { return !node->isShown(); });
  const size_t number = pathAndNumber.size() > 1 ? size_t(toNumber(pathAndNumber[1])) : 1;
  return number >= 1 && number <= nodes.size() ? nodes[number - 1] : nullptr;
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
    setShown("Node_hand", !step.spot.empty());
    part("Image_hand")
        .runAction(repeatForever(sequence(moveBy(0.5, {20, -20}), moveBy(0.5, {-20, 20}))));
    part("Image_ring")
        .runAction(repeatForever(
            sequence(spawn(scaleTo(0.9, 1.5f), fadeOut(0.9)), spawn(scaleTo(0, 0.6f), fadeIn(0)))));
    setTouchListener({.began = [this](const Touch& touch) { return handleTouch(touch); },
                      .ended =
                          [this](const Touch&) {
                            if (step_.spot.empty() && !step_.blockSeconds) finish();
                          }});
    if (step.seconds) performWithDelay([this] { finish(); }, step.seconds);
    scheduleUpdate([this](double seconds) { followSpot(seconds); });
    followSpot(0);
  }

 private:
  // Cuts a hole for the spot into the dark panel.
  void darken() {
    const Ref<Node> dark(&part("Panel_dark"));
    const auto light = make<Sprite>("guide/light.png");
    light->setCaps({40, 40, 10, 10});
    dark->removeFromParent(false);
    light_ = light.get();
    auto& stencil = addChild(make<StencilNode>(light), -1);
    stencil.setInverted(true);
    stencil.setAlphaThreshold(0.5f);
    stencil.addChild(dark);
  }

  void followSpot(double seconds) {
    if (step_.spot.empty()) setVisible(!isCovered(*this));  // hidden while a window covers it
    if (isVisible()) visibleSeconds_ += seconds;
    const Node* spot = step_.spot.empty() ? nullptr : findSpot(step_.spot);
    light_->setVisible(spot);
    if (!spot) {
      // The spot has disappeared. If it doesn't come back within a second, as it does when the room
      // is created again, the step ends.
      constexpr double kMaxMissingSeconds = 1;
      missingSeconds_ += seconds;
      if (!step_.spot.empty() && missingSeconds_ > kMaxMissingSeconds) removeFromParent();
      return;
    }
    missingSeconds_ = 0;
    setVisible(!isCovered(*spot));  // hidden while a window covers the spot
    constexpr float kMinSize = 80, kMaxWidth = 900, kMargin = 12;
    const Rect box = spot->getCascadeBoundingBox();
    const Vec2 middle = convertToNodeSpace({box.x + box.width / 2, box.y + box.height / 2});
    const bool isWholeSea = box.width > kMaxWidth;  // then only its middle is marked
    const Size size = isWholeSea
                          ? Size{kMinSize * 2, kMinSize * 2}
                          : Size{std::max(box.width, kMinSize), std::max(box.height, kMinSize)};
    spot_ = {middle.x - size.width / 2, middle.y - size.height / 2, size.width, size.height};
    light_->setPosition(middle);
    light_->setContentSize({size.width + kMargin, size.height + kMargin});
    part("Node_hand").setPosition(middle);
  }

  TouchClaim handleTouch(const Touch& touch) {
    const Vec2 point = convertToNodeSpace(touch.point);
    const bool endsStep = step_.spot.empty()
                              ? step_.blockSeconds && visibleSeconds_ > step_.blockSeconds
                              : !missingSeconds_ && spot_.contains(point);
    if (!endsStep) return TouchClaim::Yes;
    if (!step_.seenSetting.empty())
      PlayerSetting<bool>{step_.seenSetting.c_str()}.set(playerId(), true);
    finish();
    return TouchClaim::No;  // the control below gets the tap, too
  }

  void finish() {
    const int nextStep = step_.next;
    removeFromParent();
    if (nextStep) showGuide(nextStep);
  }

  const Step step_;
  Node* light_ = nullptr;
  Rect spot_;
  double visibleSeconds_ = 0, missingSeconds_ = 0;
};

std::optional<Step> findStep(int step) {
  for (const Value& record : tables().guides) {
    if (record["step"] != step) continue;
    Step row;
    readRow(record, row);
    return canAfford(row.needs) ? std::optional(row) : std::nullopt;
  }
  return {};
}

}  // namespace

bool isGuiding() {
  const Scene* scene = director().getRunningScene();
  const Node* guide = scene ? scene->findChild(kGuideName) : nullptr;
  return guide && guide->isVisible();
}

bool showGuide(int step) {
  const Room* room = Room::current();
  const std::optional<Step> row = room ? findStep(step) : std::nullopt;
  if (!row) return false;
  const auto& [firstStep, lastStep] = room->zone.guideSteps;
  // The last step of the harbour's guide is outside its range of steps.
  const bool isReward = step == KelporaDef::First_Reward && firstStep == KelporaDef::First_Enter;
  if (!isReward && (step < firstStep || step > lastStep)) return false;
  if (!row->spot.empty() && !findSpot(row->spot)) return false;
  Node& scene = *director().getRunningScene();
  if (scene.findChild(kGuideName)) return false;  // another step is open
  constexpr int kGuideOrder = 101;
  scene.addChild(make<Guide>(*row), kGuideOrder, kGuideName);
  if (!row->sound.empty()) soundManager().playEffect("public/res/audio/" + row->sound + ".mp3");
  if (!room->zone.guideSetting.empty()) savedStep(room->zone).set(playerId(), step);
  return true;
}

void continueGuide(int step) {
  const Room* room = Room::current();
  if (room && !room->zone.guideSetting.empty() && savedStep(room->zone).get(playerId()) == step - 1)
    showGuide(step);
}

bool isGuidePending(const Room& room) {
  if (!room.zone.limitedGiftWaits || room.roomData.isGuided) return false;
  const bool isUnstarted =
      room.zone.guideSetting.empty()
          ? room.ownSeat() && room.ownSeat()->item(Grow::SeaMonsterCaveChouCount) == 0
          : savedStep(room.zone).get(playerId()) == 0;
  return isUnstarted && findStep(room.zone.guideSteps[0]);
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
      room_.roomData.isGuided = showGuide(room_.zone.guideSteps[0]);
  }

  Room& room_;
};
REGISTER_ROOM_PART(ZoneGuide, RoomLayer::Front,
                   [](const Zone& zone) { return zone.limitedGiftWaits; });

}  // namespace
