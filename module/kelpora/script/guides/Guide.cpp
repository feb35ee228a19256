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
  Vec2 words;                      // the position of the lines, from the middle of the screen
  std::string seen;                // the player setting that becomes true when he taps the spot
  double seconds = 0;
  // For a step without a spot: ignores taps for so many seconds. After that, a tap ends the step
  // and also has its usual effect.
  double deaf = 0;
  int next = 0;
  Value needs = Value::list();  // items that the player needs to follow the step
};

}  // namespace

template <>
const Columns<Step>& columns<Step>() {
  static const Columns<Step> all{{"step", &Step::step},   {"spot", &Step::spot},
                                 {"lines", &Step::lines}, {"words", &Step::words},
                                 {"seen", &Step::seen},   {"seconds", &Step::seconds},
                                 {"deaf", &Step::deaf},   {"next", &Step::next},
                                 {"sound", &Step::sound}, {"needs", &Step::needs}};
  return all;
}

namespace {

constexpr const char* kName = "Guide";

int64_t player() { return data().player.getPlayerId(); }

PlayerSetting<int> progressOf(const Zone& zone) { return {zone.guideSetting.c_str()}; }

Node* findSpot(const std::string& spot) {
  const auto parts = split(spot, "#");
  auto found = Parts(*director().getRunningScene()).all(parts[0]);
  std::erase_if(found, [](const Node* node) { return !node->isShown(); });
  const size_t nth = parts.size() > 1 ? size_t(toNumber(parts[1])) : 1;
  return nth >= 1 && nth <= found.size() ? found[nth - 1] : nullptr;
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
      part("Panel_words").setPosition(part("Panel_words").getPosition() + step.words);
    }
    setShown("Node_hand", !step.spot.empty());
    part("Image_hand")
        .runAction(repeatForever(sequence(moveBy(0.5, {20, -20}), moveBy(0.5, {-20, 20}))));
    part("Image_ring")
        .runAction(repeatForever(
            sequence(spawn(scaleTo(0.9, 1.5f), fadeOut(0.9)), spawn(scaleTo(0, 0.6f), fadeIn(0)))));
    setTouchListener({.began = [this](const Touch& touch) { return began(touch); },
                      .ended =
                          [this](const Touch&) {
                            if (step_.spot.empty() && !step_.deaf) end();
                          }});
    if (step.seconds) performWithDelay([this] { end(); }, step.seconds);
    scheduleUpdate([this](double seconds) { follow(seconds); });
    follow(0);
  }

 private:
  // Cuts a hole for the spot into the dark panel.
  void darken() {
    const Ref<Node> dark(&part("Panel_dark"));
    const auto light = make<Sprite>("guide/light.png");
    light->setCaps({40, 40, 10, 10});
    dark->removeFromParent(false);
    light_ = light.get();
    auto& cut = addChild(make<StencilNode>(light), -1);
    cut.setInverted(true);
    cut.setAlphaThreshold(0.5f);
    cut.addChild(dark);
  }

  void follow(double seconds) {
    if (step_.spot.empty()) setVisible(!isCovered(*this));  // hidden while a window covers it
    if (isVisible()) passed_ += seconds;
    const Node* spot = step_.spot.empty() ? nullptr : findSpot(step_.spot);
    light_->setVisible(spot);
    if (!spot) {
      // The spot has disappeared. If it doesn't come back within a second, as it does when the room
      // is created again, the step ends.
      constexpr double kPatience = 1;
      missing_ += seconds;
      if (!step_.spot.empty() && missing_ > kPatience) removeFromParent();
      return;
    }
    missing_ = 0;
    setVisible(!isCovered(*spot));  // hidden while a window covers the spot
    constexpr float kLeast = 80, kMost = 900, kAround = 12;
    const Rect box = spot->getCascadeBoundingBox();
    const Vec2 middle = convertToNodeSpace({box.x + box.width / 2, box.y + box.height / 2});
    const bool isAll = box.width > kMost;  // the spot is the whole sea: only its middle is marked
    const Size size = isAll ? Size{kLeast * 2, kLeast * 2}
                            : Size{std::max(box.width, kLeast), std::max(box.height, kLeast)};
    spot_ = {middle.x - size.width / 2, middle.y - size.height / 2, size.width, size.height};
    light_->setPosition(middle);
    light_->setContentSize({size.width + kAround, size.height + kAround});
    part("Node_hand").setPosition(middle);
  }

  TouchClaim began(const Touch& touch) {
    const Vec2 point = convertToNodeSpace(touch.point);
    const bool isThere = step_.spot.empty() ? step_.deaf && passed_ > step_.deaf
                                            : !missing_ && spot_.contains(point);
    if (!isThere) return TouchClaim::Yes;
    if (!step_.seen.empty()) PlayerSetting<bool>{step_.seen.c_str()}.set(player(), true);
    end();
    return TouchClaim::No;  // the control below gets the tap, too
  }

  void end() {
    const int next = step_.next;
    removeFromParent();
    if (next) showGuide(next);
  }

  const Step step_;
  Node* light_ = nullptr;
  Rect spot_;
  double passed_ = 0, missing_ = 0;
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
  const Node* guide = scene ? scene->findChild(kName) : nullptr;
  return guide && guide->isVisible();
}

bool showGuide(int step) {
  const Room* room = Room::current();
  const std::optional<Step> row = room ? findStep(step) : std::nullopt;
  if (!row) return false;
  const auto& [first, last] = room->zone.guideSteps;
  // The last step of the harbour's guide is outside its range of steps.
  const bool isReward = step == KelporaDef::First_Reward && first == KelporaDef::First_Enter;
  if (!isReward && (step < first || step > last)) return false;
  if (!row->spot.empty() && !findSpot(row->spot)) return false;
  Node& scene = *director().getRunningScene();
  if (scene.findChild(kName)) return false;  // another step is open
  constexpr int kOverPopups = 101;
  scene.addChild(make<Guide>(*row), kOverPopups, kName);
  if (!row->sound.empty()) soundManager().playEffect("public/res/audio/" + row->sound + ".mp3");
  if (!room->zone.guideSetting.empty()) progressOf(room->zone).set(player(), step);
  return true;
}

void continueGuide(int step) {
  const Room* room = Room::current();
  if (room && !room->zone.guideSetting.empty() && progressOf(room->zone).get(player()) == step - 1)
    showGuide(step);
}

bool isGuidePending(const Room& room) {
  if (!room.zone.limitedGiftWaits || room.roomData.isGuided) return false;
  const bool isNew =
      room.zone.guideSetting.empty()
          ? room.ownSeat() && room.ownSeat()->item(Grow::SeaMonsterCaveChouCount) == 0
          : progressOf(room.zone).get(player()) == 0;
  return isNew && findStep(room.zone.guideSteps[0]);
}

namespace {

// Starts the guide of the zone once per visit, as soon as its first step can be shown.
class ZoneGuide : public Node {
 public:
  explicit ZoneGuide(Room& room) : room_(room) {
    constexpr double kSoon = 0.5;
    schedule([this] { begin(); }, kSoon);
  }

 private:
  void begin() {
    if (room_.ownSeat() && !isCovered(room_) && isGuidePending(room_))
      room_.roomData.isGuided = showGuide(room_.zone.guideSteps[0]);
  }

  Room& room_;
};
REGISTER_ROOM_PART(ZoneGuide, RoomLayer::Front,
                   [](const Zone& zone) { return zone.limitedGiftWaits; });

}  // namespace
