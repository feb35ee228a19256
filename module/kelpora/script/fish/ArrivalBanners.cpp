#include "module/kelpora/script/fish/ArrivalBanners.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/catches/WorldBoss.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

REGISTER_ROOM_PART(ArrivalBanners, RoomLayer::Front);

namespace {

constexpr const char* kStrip = "strip";

}  // namespace

ArrivalBanners::ArrivalBanners(Room& room) : room_(room) {
  setPosition(640, room.getContentSize().height / 2);
  scheduleUpdate([this](double) { strip(); });
  room.cleared.connect(this, [this] {
    special_.clear();
    named_.clear();
    removeAllChildren();
  });
}

void ArrivalBanners::announce(const FishKind& kind, bool summoned, bool paysCoins) {
  if (kind.arrival.kind == FishArrival::Kind::strip) {
    if (!named_.contains(kind.chinesename)) special_.insert(kind.chinesename);
    return;
  }
  if (summoned) return;
  if (kind.alarm) sounds().playEffect("BigBossTip");
  if (kind.arrival.kind != FishArrival::Kind::none) banner(kind, paysCoins);
}

// One strip names all special fish that arrive together. It waits until nothing covers it. While
// the phoenix's life is displayed, the strip is below it.
void ArrivalBanners::strip() {
  constexpr float kUsual = 120, kBelowLife = 305, kRoom = 640;
  if (special_.empty() || isMiddleTaken(room_) || !getChildren().empty()) return;
  std::string names;
  for (const std::string& name : special_) names += (names.empty() ? "" : "、") + name;
  named_ = std::exchange(special_, {});
  const bool isLifeShown = room_.part<WorldBoss>()->findChild("life");
  const float height = isLifeShown ? room_.fieldView.height() / 2 - kBelowLife : kUsual;
  Node& strip = showEffect("fishComes", *this, {0, height}, [this] { named_.clear(); });
  strip.setName(kStrip);
  setEffectText(strip, "name", names + "来袭", kRoom);
}

void ArrivalBanners::banner(const FishKind& kind, bool paysCoins) {
  const bool isDragon = kind.arrival.kind == FishArrival::Kind::dragon;
  Node& banner = showEffect(isDragon ? "dragonComes" : "bossComes", *this, {});
  setEffectText(banner, "name", kind.chinesename);
  if (Node* place = findPart(banner, "boss")) {
    auto& boss = place->addChild(make<FishBody>(kind, 0));
    boss.setPosition(0, 0);
  }
  if (!kind.arrival.reward || !(paysCoins || isDragon)) return;
  if (!isDragon) setEffectText(banner, "times", std::to_string(kind.point) + "倍");
  if (Node* place = findPart(banner, "reward")) {
    constexpr float kScale = 1.3f, kHighest = 100;  // the multiple is above it
    Node& icon = place->addChild(make<Sprite>(itemIcon(kind.arrival.reward)));
    icon.setScale(std::min(kScale, kHighest / icon.getContentSize().height));
  }
}

bool ArrivalBanners::isCovering() const {
  return std::ranges::any_of(getChildren(),
                             [](const auto& child) { return child->getName() != kStrip; });
}

void ArrivalBanners::tide() {
  showEffect("tide", *this, {}, [this] {
    Node& wave = showEffect("wave", *this, {955, 0});
    wave.runAction(sequence(moveBy(2, {-1910, 0}), removeSelf()));
  });
}
