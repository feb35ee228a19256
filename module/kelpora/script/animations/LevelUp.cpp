/*
 * Darkens the room, then shows the level and the goods on separate timers, until a tap or the last
 * timer calls close().
 */
#include "module/kelpora/script/animations/LevelUp.h"

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/coins/GoodsRow.h"
#include "module/kelpora/script/effects/Effects.h"

namespace {

constexpr double kBegins = 0.6, kGoods = 2.2, kNext = 0.13, kTaps = 2, kLasts = 5;  // s
constexpr float kBelow = -130;  // relative to the middle

}  // namespace

LevelUp::LevelUp(Winnings won, int level) : won_(std::move(won)) {
  addChild(loadLayout("kelpora/res/shows/Dark.csb"));
  part("Panel_dark").runAction(fadeTo(0.5, 150));
  performWithDelay(
      [this, level] {
        setEffectText(showEffect("levelUp", *this, {0, 50}), "level", std::to_string(level));
      },
      kBegins);
  addChild(make<GoodsRow>(won_.items, goodsPlaces(won_.items.size()), kGoods, kNext), 1)
      .setPosition(0, kBelow);
  // Taps count only after 2 s, so a player who is still shooting doesn't close it unseen.
  performWithDelay([this] { click("Panel_dark", [this] { close(); }); }, kTaps);
  performWithDelay([this] { close(); }, kLasts);
}

void LevelUp::close() {
  // Starts at y 360 - 130 = 230, where the row stood. It must precede the removal, which can
  // delete won_.
  won_.fall({640, 360 + kBelow});
  removeFromParent();
}
