/*
 * Shows the rewards of a new level while nothing else is in the way. An update set up in the
 * constructor compares whether the animation runs with whether it may, and calls start() or
 * stop(). The winnings stay in this node through any restarts until close() sends them off.
 */
#include "module/kelpora/script/wins/LevelUp.h"

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/wins/GoodsRow.h"

namespace {

constexpr double kTitleDelay = 0.6, kItemsDelay = 2.2, kItemIntervalSeconds = 0.13, kTapDelay = 2,
                 kCloseDelay = 5;
constexpr float kItemsY = -130;  // relative to the middle

}  // namespace

LevelUp::LevelUp(Winnings winnings, int newLevel)
    : level(newLevel), winnings_(std::move(winnings)) {
  scheduleUpdate([this](double) {
    // Children are the only mark of a running animation: start() must add one at once, and stop()
    // must remove all.
    const bool isCovered = isUnderWindow(*this), isStarted = !getChildren().empty(),
               canRun = getParent()->getChildren().size() == 1 && !isCovered;
    if (isCovered) winnings_.showNewCountsFirst();  // the window may be the shop
    if (isStarted != canRun) canRun ? start() : stop();
  });
}

void LevelUp::start() {
  addChild(loadLayout("kelpora/res/shows/Dark.csb"));
  part("Panel_dark").runAction(fadeTo(0.5, 150));
  performWithDelay(
      [this] {
        // Reads the level only now, since showLevelUp() may have raised it during the delay.
        setEffectText(showEffect("levelUp", *this, {0, 50}), "level", std::to_string(level));
      },
      kTitleDelay);
  addChild(make<GoodsRow>(winnings_.items, itemOffsetsX(winnings_.items.size()), kItemsDelay,
                          kItemIntervalSeconds),
           1)
      .setPosition(0, kItemsY);
  performWithDelay([this] { click("Panel_dark", [this] { close(); }); }, kTapDelay);
  performWithDelay([this] { close(); }, kCloseDelay);
}

void LevelUp::stop() {
  // Otherwise the delayed close() of this run could cut the next one short.
  stopAllActions();
  removeAllChildren();
}

void LevelUp::close() {
  // This node is at FieldView::kMiddle, so this is the place of the row in the field.
  winnings_.flyToWinner(FieldView::kMiddle + Vec2{0, kItemsY});
  removeFromParent();
}
