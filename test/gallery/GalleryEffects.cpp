/*
 * Plays the effects listed in the tables in a grid, each under its name, and turns to the next
 * group after some seconds. Two loops run on their own: keepPlaying restarts one effect whenever
 * it reports its end, and showPage clears the page, fills it and schedules itself. The game app is
 * created first and handed to the page, which keeps it.
 */
#include "module/kelpora/script/utils/Effects.h"

#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "engine/ui/Panel.h"
#include "module/game/data/ProjectConfig.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Tables.h"
#include "test/gallery/Gallery.h"

namespace {

constexpr int kColumns = 7, kRows = 4;
constexpr Size kCellSize{176, 138};
constexpr double kPageSeconds = 5;  // seconds until the next effects

// Shows an effect, again and again.
void keepPlaying(Node& cell, const std::string& name) {
  showEffect(name, cell, {}, [&cell, name] {
    cell.performWithDelay([&cell, name] { keepPlaying(cell, name); }, 0.2);
  });
}

void showPage(Node& page, size_t firstEffect) {
  page.removeAllChildren();
  const auto& effects = tables().effects.records();
  // A page holds 7 * 4 = 28 effects. With 30 effects the first page shows 0 to 27 and the second
  // 28 and 29; then next would be 56, so it starts again at 0.
  for (size_t i = 0; i < kColumns * kRows && firstEffect + i < effects.size(); ++i) {
    const Vec2 position{95 + kCellSize.width * float(i % kColumns),
                        500 - kCellSize.height * float(i / kColumns)};
    auto& box = page.addChild(make<Panel>());
    box.setClipping(true);
    box.setContentSize({kCellSize.width - 8, kCellSize.height - 26});
    box.setAnchorPoint({0.5f, 0.5f});
    box.setPosition(position);
    // Effects are added to this small node in the middle of the box, so its scale shrinks them.
    Node& cell = box.addChild(make<Node>());
    cell.setPosition((kCellSize.width - 8) / 2, (kCellSize.height - 26) / 2);
    cell.setScale(0.22f);
    keepPlaying(cell, effects[firstEffect + i].name);
    page.addChild(make<Label>(effects[firstEffect + i].name, 16))
        .setPosition(position - Vec2{0, 64});
  }
  const size_t next = firstEffect + kColumns * kRows;
  page.performWithDelay([&page, next = next < effects.size() ? next : 0] { showPage(page, next); },
                        kPageSeconds);
}

}  // namespace

// All effects of the fishing room, a few at a time.
void fillEffects(Node& page) {
  const auto* package = ProjectConfig::find(Kelpora::kId);
  auto game = package->createApp(package->def);
  game->createMessageManagers();
  page.keepUntilRemoved(std::move(game));
  showPage(page, 0);
}
