/*
 * Turns arriving fish into announcements that are displayed through WinAnimations. The field's
 * bannerDue signal leads to announce(), which shows a boss banner at once but only collects the
 * names of special fish. The update step tries to put the collected names on a strip, and tries
 * again as long as the middle of the room isn't free. The tide comes from a room message instead.
 */
#include "module/kelpora/script/catches/ArrivalBanners.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/catches/WorldBoss.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/wins/WinAnimations.h"

REGISTER_ROOM_PART(ArrivalBanners, RoomLayer::Front);

using Importance = WinAnimations::Importance;

ArrivalBanners::ArrivalBanners(Room& room) : room_(room) {
  scheduleUpdate([this](double) { showStripIfPossible(); });
  room.part<FishField>()->bannerDue.connect(this, [this](const NewFish& fish) {
    // A fish counts as paying coins if it has no prize item or if that item is the fish coin.
    const bool paysCoins = !fish.prizeItemId || fish.prizeItemId == KelporaDef::Item_FishCoin;
    announce(*fish.kind, fish.isSummoned, paysCoins);
  });
  // Names still waiting are dropped with the room's old contents, so no later strip announces
  // them.
  room.cleared.connect(this, [this] { nextFishNames_.clear(); });
}

void ArrivalBanners::announce(const FishKind& kind, bool isSummoned, bool paysCoins) {
  // This case comes before the test of isSummoned, so summoned special fish are named on the strip
  // too.
  if (kind.arrival.style == FishArrival::Style::strip) {
    // A name is not queued again while the strip that shows it is still there. Once that strip is
    // gone, strip_ is null and the name can be announced anew. The set merges equal names.
    if (!strip_ || !shownFishNames_.contains(kind.chinesename))
      nextFishNames_.insert(kind.chinesename);
    return;
  }
  if (!isSummoned && kind.arrival.style != FishArrival::Style::none) showBanner(kind, paysCoins);
}

// One strip names all special fish that arrive together. It waits until nothing covers it. While
// the phoenix's life is displayed, the strip is below it.
void ArrivalBanners::showStripIfPossible() {
  constexpr float kStripY = 120, kDistanceFromTop = 305, kMaxTextWidth = 640;
  if (nextFishNames_.empty()) return;
  const bool isLifeBarShown = room_.part<WorldBoss>()->findChild("life");
  // With a visible height of 720, for example, the strip moves from 120 to 360 - 305 = 55.
  const float stripY =
      isLifeBarShown ? room_.fieldView.visibleHeight() / 2 - kDistanceFromTop : kStripY;
  Node* strip =
      room_.part<WinAnimations>()->showInMiddle(Importance::Minor, "fishComes", {0, stripY});
  // Without a strip the names stay in nextFishNames_, and the next update tries again, including
  // any that were added meanwhile.
  if (!strip) return;
  strip_ = strip;
  std::string names;
  for (const std::string& name : nextFishNames_) names += (names.empty() ? "" : "、") + name;
  // Emptying the waiting set here keeps the next update from opening another strip with the same
  // names.
  shownFishNames_ = std::exchange(nextFishNames_, {});
  setEffectText(*strip, "name", names + "来袭", kMaxTextWidth);
}

void ArrivalBanners::showBanner(const FishKind& kind, bool paysCoins) {
  const bool isDragon = kind.arrival.style == FishArrival::Style::dragon;
  // The result is used without a check, so showInMiddle() has to return a node for
  // Importance::Arrival, unlike for the strip.
  Node& banner = *room_.part<WinAnimations>()->showInMiddle(Importance::Arrival,
                                                            isDragon ? "dragonComes" : "bossComes");
  setEffectText(banner, "name", kind.chinesename);
  if (Node* holder = findPart(banner, "boss")) {
    auto& boss = holder->addChild(make<FishBody>(kind, 0));
    boss.setPosition(0, 0);
  }
  // A dragon shows its reward whether or not it pays coins. Its banner gets no multiplier.
  if (!kind.arrival.rewardItemId || !(paysCoins || isDragon)) return;
  if (!isDragon) setEffectText(banner, "times", std::to_string(kind.baseValue) + "倍");
  if (Node* holder = findPart(banner, "reward")) {
    constexpr float kIconScale = 1.3f, kMaxIconHeight = 100;  // the multiplier is above it
    Node& icon = holder->addChild(make<Sprite>(itemIconPath(kind.arrival.rewardItemId)));
    // An icon 50 high is scaled by 1.3, since 100 / 50 = 2 is more. One 200 high is scaled by 0.5
    // to fit.
    icon.setScale(std::min(kIconScale, kMaxIconHeight / icon.getContentSize().height));
  }
}

void ArrivalBanners::showTide() {
  WinAnimations& winAnimations = *room_.part<WinAnimations>();
  winAnimations.showInMiddle(Importance::Arrival, "tide");
  // The text is visible slightly longer, so that the room stays covered until the wave begins.
  constexpr double kTextSeconds = 2.45;
  winAnimations.performWithDelay(
      [&winAnimations] {
        // The wave starts 955 to the right of the middle and travels 1910, so it ends 955 to the
        // left.
        Node& wave = showEffect("wave", winAnimations, FieldView::kMiddle + Vec2{955, 0});
        wave.runAction(sequence(moveBy(2, {-1910, 0}), removeSelf()));
      },
      kTextSeconds);
}

static const bool areHandlersAdded =
    Room::addHandlers({{"kvor_scene_change", [](Room& room, const Value&) {
                          room.part<ArrivalBanners>()->showTide();
                          room.part<WinAnimations>()->closeLevelUp();  // it would hide the fish
                        }}});
