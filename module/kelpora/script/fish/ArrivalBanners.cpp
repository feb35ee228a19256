/*
 * Announces arrivals in front of the room. announce() shows a banner at once but only collects the
 * names for a strip; showStrip() runs on each update and shows the collected names together as
 * soon as the middle is free. A name moves from nextNames_ to currentNames_ while its strip is
 * visible, and is forgotten when the strip ends.
 */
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
  scheduleUpdate([this](double) { showStrip(); });
  // currentNames_ is emptied here as well, not left to the callback of the strip that is being
  // removed.
  room.cleared.connect(this, [this] {
    nextNames_.clear();
    currentNames_.clear();
    removeAllChildren();
  });
}

void ArrivalBanners::announce(const FishKind& kind, bool isSummoned, bool paysCoins) {
  if (kind.arrival.kind == FishArrival::Kind::strip) {
    // Fish that arrive while their name is on the strip add nothing, and the set merges repeated
    // names. This also applies to summoned fish, because the check for them comes later.
    if (!currentNames_.contains(kind.chinesename)) nextNames_.insert(kind.chinesename);
    return;
  }
  if (isSummoned) return;
  if (kind.alarm) sounds().playEffect("BigBossTip");
  if (kind.arrival.kind != FishArrival::Kind::none) showBanner(kind, paysCoins);
}

// One strip names all special fish that arrive together. It waits until nothing covers it. While
// the phoenix's life is displayed, the strip is below it.
void ArrivalBanners::showStrip() {
  constexpr float kStripY = 120, kLifeDistance = 305, kMaxTextWidth = 640;
  // Any child, be it a banner, a tide or the last strip, holds the next strip back. The names stay
  // collected meanwhile.
  if (nextNames_.empty() || isMiddleTaken(room_) || !getChildren().empty()) return;
  std::string names;
  for (const std::string& name : nextNames_) names += (names.empty() ? "" : "、") + name;
  currentNames_ = std::exchange(nextNames_, {});
  const bool isLifeShown = room_.part<WorldBoss>()->findChild("life");
  // With a view 720 high this gives 360 - 305 = 55 instead of 120.
  const float stripY = isLifeShown ? room_.fieldView.height() / 2 - kLifeDistance : kStripY;
  Node& strip = showEffect("fishComes", *this, {0, stripY}, [this] { currentNames_.clear(); });
  // isCovering() tells strips from banners by this name.
  strip.setName(kStrip);
  setEffectText(strip, "name", names + "来袭", kMaxTextWidth);
}

void ArrivalBanners::showBanner(const FishKind& kind, bool paysCoins) {
  const bool isDragon = kind.arrival.kind == FishArrival::Kind::dragon;
  Node& banner = showEffect(isDragon ? "dragonComes" : "bossComes", *this, {});
  setEffectText(banner, "name", kind.chinesename);
  if (Node* holder = findPart(banner, "boss")) {
    auto& boss = holder->addChild(make<FishBody>(kind, 0));
    boss.setPosition(0, 0);
  }
  // A dragon shows its reward even if it pays no coins; other kinds need both.
  if (!kind.arrival.reward || !(paysCoins || isDragon)) return;
  if (!isDragon) setEffectText(banner, "times", std::to_string(kind.point) + "倍");
  if (Node* holder = findPart(banner, "reward")) {
    constexpr float kIconScale = 1.3f, kMaxIconHeight = 100;  // the multiple is above it
    Node& icon = holder->addChild(make<Sprite>(itemIcon(kind.arrival.reward)));
    // An icon 80 high gets 100 / 80 = 1.25, one 50 high the full 1.3.
    icon.setScale(std::min(kIconScale, kMaxIconHeight / icon.getContentSize().height));
  }
}

bool ArrivalBanners::isCovering() const {
  return std::ranges::any_of(getChildren(),
                             [](const auto& child) { return child->getName() != kStrip; });
}

void ArrivalBanners::showTide() {
  // The wave starts only when the tide effect has ended, and crosses from 955 right of the middle
  // to 955 left of it.
  showEffect("tide", *this, {}, [this] {
    Node& wave = showEffect("wave", *this, {955, 0});
    wave.runAction(sequence(moveBy(2, {-1910, 0}), removeSelf()));
  });
}
