#include "module/kelpora/script/effects/Effects.h"

#include "engine/action/Actions.h"
#include "engine/draw/Label.h"
#include "engine/ui/Panel.h"
#include "module/game/data/ProjectConfig.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Tables.h"
#include "test/gallery/Gallery.h"

namespace {

constexpr int kColumns = 7, kRows = 4;
constexpr Size kCell{176, 138};
constexpr double kNext = 5;  // seconds until the next effects

// Shows an effect, again and again.
void keepPlaying(Node& cell, const std::string& name) {
  showEffect(name, cell, {}, [&cell, name] {
    cell.performWithDelay([&cell, name] { keepPlaying(cell, name); }, 0.2);
  });
}

void show(Node& page, size_t first) {
  page.removeAllChildren();
  const auto& all = tables().effects.records();
  for (size_t i = 0; i < kColumns * kRows && first + i < all.size(); ++i) {
    const Vec2 place{95 + kCell.width * float(i % kColumns),
                     500 - kCell.height * float(i / kColumns)};
    auto& box = page.addChild(make<Panel>());
    box.setClipping(true);
    box.setContentSize({kCell.width - 8, kCell.height - 26});
    box.setAnchorPoint({0.5f, 0.5f});
    box.setPosition(place);
    Node& cell = box.addChild(make<Node>());
    cell.setPosition((kCell.width - 8) / 2, (kCell.height - 26) / 2);
    cell.setScale(0.22f);
    keepPlaying(cell, all[first + i].name);
    page.addChild(make<Label>(all[first + i].name, 16)).setPosition(place - Vec2{0, 64});
  }
  const size_t next = first + kColumns * kRows;
  page.performWithDelay([&page, next = next < all.size() ? next : 0] { show(page, next); }, kNext);
}

}  // namespace

// All effects of the fishing room, a few at a time.
void fillEffects(Node& page) {
  const auto* package = ProjectConfig::find(Kelpora::kId);
  auto game = package->make(package->def);
  game->begin();
  page.keepUntilRemoved(std::move(game));
  show(page, 0);
}
