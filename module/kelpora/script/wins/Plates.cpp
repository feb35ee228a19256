/*
 * Chooses a plate for a catch, finds a place for it and animates its number. showWinPlate() picks
 * the kind of plate by a key or by the multiple of the shot, and addPlate() puts it into the Coins
 * layer. The children of that layer named kPlateNodeName are the record of the plates on screen,
 * which the position functions search. showBossWin() and showBigWin() use the middle of the room
 * instead and leave it to WinAnimations when they appear.
 */
#include "module/kelpora/script/wins/Plates.h"

#include <algorithm>

#include "engine/layout/Skeleton.h"
#include "engine/node/Actions.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/Numbers.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/public/script/component/Motions.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/Random.h"

namespace {

using Importance = WinAnimations::Importance;

constexpr float kDistanceFromGun = 240, kPlateRadius = 140;
constexpr float kPortraitSize = 130, kMaxAmountWidth = 196;  // points
// The lowest multiple of the shot for each size of plates.
constexpr int kMiddlePlateMinMultiplier = 20, kBigPlateMinMultiplier = 50,
              kGreatPlateMinMultiplier = 200;

constexpr double kMaxExtraStages = 20;

// 500,000 coins give a factor of 0.8, and 1,000,000 give 0.65. The factor is applied to the
// present scale, so a second call would shrink the label again.
void shrinkToFit(Node& amountLabel, int64_t coins) {
  const float factor = coins < 100'000 ? 1 : coins < 1'000'000 ? 0.8f : 0.65f;
  amountLabel.setScale(amountLabel.getScale() * factor);
}

// A random text, but never the same twice in a row.
std::string randomPraise() {
  static size_t praiseIndex = 0;
  const Value& texts = tables().plates["praise"];
  // A step from 1 to size - 1 cannot lead back to the same index: with 5 texts, index 3 and step 4
  // give 7 % 5 = 2. There must be at least two texts.
  praiseIndex = (praiseIndex + randomBetween<size_t>(1, texts.size() - 1)) % texts.size();
  return texts[praiseIndex].toText();
}

// Removes names of props that the new plate would cover.
void removeCoveredPropLabels(Node& coinsLayer, Vec2 position) {
  // A copy, since removeFromParent() changes the list of children during the loop.
  const auto children = coinsLayer.getChildren();
  for (const auto& child : children)
    if (child->getName().starts_with(kPropLabelNodeName) &&
        child->getPosition().distance(position) < kPlateRadius)
      child->removeFromParent();
}

Node& addPlate(Room& room, int seatNumber, std::string_view effectName, int64_t coins,
               std::string_view title = {}) {
  Coins& coinsLayer = *room.part<Coins>();
  const Vec2 position = platePosition(room, seatNumber);
  removeCoveredPropLabels(coinsLayer, position);
  Node& plate = showEffect(effectName, coinsLayer, position);
  // freePlatePosition() and isPlateShown() find plates by this name. Without it, the next plate
  // could be put on top of this one.
  plate.setName(kPlateNodeName);
  if (seatNumber == room.roomData.ownSeatNumber) plate.setLocalZOrder(plate.getLocalZOrder() + 1);
  coinsLayer.moveLabelsAwayFrom(plate);
  setEffectText(plate, "amount", std::to_string(coins));
  if (!title.empty()) setEffectText(plate, "title", title);
  shrinkToFit(effectPart(plate, "amount"), coins);
  return plate;
}

void addPortrait(Node& plate, const FishKind& fishKind) {
  auto& figure =
      effectPart(plate, "fish")
          .addChild(make<Skeleton>(tables().resources.fishFigurePath(fishKind.figureName())));
  figure.play();
  // A fish of 260 x 100 with an image scale of 1 gets 130 / 260 = 0.5, so its longer side decides.
  figure.setScale(fishKind.imageScale() * kPortraitSize /
                  std::max(fishKind.size.width, fishKind.size.height));
}

// The number of a great plate counts up in stages. Each stage is shorter than the one before and
// ends with a burst. If the win is the player's own, it rains stars at the end.
Ref<Action> countUpInStages(Room& room, Node& plate, const PlateWin& win, double multiplier) {
  const bool isOwn = win.seatNumber == room.roomData.ownSeatNumber;
  const auto showStarRain = [&room, coins = win.coins] {
    if (Node* stars = room.part<WinAnimations>()->showInMiddle(Importance::Minor, "starRain"))
      setEffectText(*stars, "amount", std::to_string(coins));
  };
  // 64 bits, so that the product cannot overflow an int. At cannon level 100, a stage is 5,000
  // coins and the count begins at 3,000.
  const int64_t cannonLevel = win.cannonLevel, stageCoins = 50 * cannonLevel;
  // addPlate() has already written the final sum, so maxScale is based on the width of that text.
  const Node& amountLabel = effectPart(plate, "amount");
  const float normalScale = amountLabel.getScale(),
              maxScale = kMaxAmountWidth / amountLabel.getContentSize().width;
  std::vector<Ref<Action>> actions;
  int64_t shownCoins = 30 * cannonLevel;
  // Only builds the list, so shownCoins runs ahead of the screen. No step exceeds the win: with
  // 2,000 coins at cannon level 100, the first one counts from 2,000 to 2,000 instead of from
  // 3,000.
  const auto addCountingTo = [&](double seconds, int64_t coins) {
    coins = std::min(coins, win.coins);
    actions.push_back(countTo(seconds, std::min(shownCoins, coins), coins));
    shownCoins = coins;
  };
  addCountingTo(2, 2 * stageCoins);
  // With 50 per stage, a multiplier of 260 gives 160 / 50 = 3 extra stages. At cannon level 100,
  // the count then pauses at 10,000, 15,000, 20,000 and 25,000 coins.
  const int extraStageCount =
      int(std::min(kMaxExtraStages, (multiplier - 100) / win.multiplierPerStage));
  for (int stage = 1; stage <= 1 + extraStageCount; ++stage) {
    const float growth = std::min(float(stage), 4.f);
    actions.push_back(call([&plate] { showEffect("plateBurst", plate, {}); }));
    actions.push_back(wait(0.3));
    // Stage 1 swells to 1.3 times the normal scale and settles at 1.07. From stage 4 on it is 2.2
    // and 1.28, unless maxScale is lower.
    actions.push_back(scaleTo(0.1, std::min(maxScale, normalScale * (1 + 0.3f * growth))));
    actions.push_back(scaleTo(0.3, std::min(maxScale, normalScale * (1 + 0.07f * growth))));
    // The last burst has no count after it. The others are followed by counts of 0.8, 0.6 and then
    // 0.4 s.
    if (stage <= extraStageCount)
      addCountingTo(std::max(0.4, 1 - 0.2 * stage), shownCoins + stageCoins);
  }
  // Writes the exact sum, which the stages may miss: in the example above they end at 25,000 of
  // 26,000 coins.
  actions.push_back(countTo(0, win.coins, win.coins));
  actions.push_back(wait(1));
  if (isOwn) actions.push_back(call(showStarRain));
  actions.push_back(call([&plate] { shrinkAway(plate, [&plate] { plate.removeFromParent(); }); }));
  return sequence(actions);
}

// After a moment the player can close the plate by firing at it. The plate takes no touches itself,
// since it would get some of his quick shots.
void closeOnTouch(Room& room, Node& plate) {
  constexpr double kMinShownSeconds = 1;
  Trigger& trigger = *room.part<Trigger>();
  const auto close = [&plate, &trigger](Vec2 point) {
    if (!plate.isTouchInside(trigger.convertToWorldSpace(point))) return;
    // Further shots must not shrink the plate again while it is still disappearing.
    trigger.touched.disconnect(&plate);
    // Also stops countUpInStages(), whose last step would shrink and remove the plate once more.
    effectPart(plate, "amount").stopAllActions();
    shrinkAway(plate, [&plate] { plate.removeFromParent(); });
  };
  plate.performWithDelay([&plate, &trigger, close] { trigger.touched.connect(&plate, close); },
                         kMinShownSeconds);
}

void showGreatPlate(Room& room, const PlateWin& win, double multiplier) {
  Node& plate = addPlate(room, win.seatNumber, "greatPlate", win.coins, win.fishKind.chinesename);
  addPortrait(plate, win.fishKind);
  popIn(plate);
  Node& amountLabel = effectPart(plate, "amount");
  amountLabel.runAction(countUpInStages(room, plate, win, multiplier));
  constexpr double kFinalSumSeconds = 60;  // keeps the final sum over what countUpInStages() writes
  // Runs beside the count on the same label. The bursts and the removal in that count still take
  // place.
  if (win.rewardPanelDelay)
    amountLabel.runAction(
        sequence(wait(win.rewardPanelDelay), countTo(kFinalSumSeconds, win.coins, win.coins)));
  closeOnTouch(room, plate);
}

Vec2 defaultPlatePosition(const Room& room, int seatNumber) {
  constexpr float kButtonsHeight = 80, kBountyShiftX = 80;
  const bool areButtonsOpen =
      seatNumber == room.roomData.ownSeatNumber && room.part<GunMenu>()->isVisible();
  // The board of a bounty is on the left. The plate would cover its text.
  const bool isAtBounty = room.fieldView.isLeft(seatNumber) && room.roomData.bounty->isRunning();
  return room.fieldView.inFrontOf(seatNumber,
                                  kDistanceFromGun + (areButtonsOpen ? kButtonsHeight : 0)) +
         Vec2{isAtBounty ? kBountyShiftX : 0, 0};
}

}  // namespace

// Tries the places in order and returns the first that has no plate closer than 205 points.
std::optional<Vec2> freePlatePosition(const Room& room, int seatNumber) {
  constexpr float kPlateDistance = 205;
  const bool isOwn = seatNumber == room.roomData.ownSeatNumber;
  const Vec2 firstPosition = defaultPlatePosition(room, seatNumber);
  // Above the player's first place, a panel at the edge may cover the plate.
  const Vec2 secondPosition =
      isOwn ? Vec2{FieldView::kMiddle.x, firstPosition.y}
            : room.fieldView.inFrontOf(seatNumber, kDistanceFromGun + kPlateDistance);
  const Vec2 sidePosition =
      firstPosition + Vec2{room.fieldView.isLeft(seatNumber) ? kPlateDistance : -kPlateDistance, 0};
  std::vector<Vec2> positions{firstPosition, secondPosition, sidePosition};
  const Node* middleEffect = room.part<WinAnimations>()->middleEffect();
  // It covers all but the first position, unless it is the strip for special fish, which is higher.
  if (middleEffect && middleEffect->getName() != "fishComes") positions.resize(1);
  for (const Vec2 wantedPosition : positions) {
    // Moved inside before the search, because this shift could bring the place close to another
    // plate.
    const Vec2 position = room.fieldView.keepInside(wantedPosition, kPlateRadius, kPlateRadius);
    const auto coversPosition = [&](const Ref<Node>& child) {
      return child->getName() == kPlateNodeName &&
             child->getPosition().distance(position) < kPlateDistance;
    };
    if (std::ranges::none_of(room.part<Coins>()->getChildren(), coversPosition)) return position;
  }
  return {};
}

Vec2 platePosition(const Room& room, int seatNumber) {
  return freePlatePosition(room, seatNumber).value_or(defaultPlatePosition(room, seatNumber));
}

bool isPlateShown(const Room& room, int seatNumber) {
  // The radius of 140 allows for the shifts of defaultPlatePosition(): a plate added before the
  // buttons opened is 80 away from the new place and still counts.
  const Vec2 position = defaultPlatePosition(room, seatNumber);
  return std::ranges::any_of(room.part<Coins>()->getChildren(), [&](const auto& child) {
    return child->getName() == kPlateNodeName &&
           child->getPosition().distance(position) < kPlateRadius;
  });
}

void showWinPlate(Room& room, int seatNumber, std::string_view plateKey, int64_t coins) {
  Node& plate = addPlate(room, seatNumber, plateKey.starts_with("big") ? "bigPlate" : "middlePlate",
                         coins, tables().plates[plateKey].toText());
  const Value& fishName = tables().plates["faces"][plateKey];
  if (const FishKind* fishKind = tables().fish.getRecordByName(fishName.toText()))
    addPortrait(plate, *fishKind);
}

void showWinPlate(Room& room, const PlateWin& win) {
  const std::string& plateKey = win.fishKind.plate;
  if (plateKey == "none" || !win.coins) return;  // in the race for points, no fish gives coins
  // A key with a space, such as "big 39", leads to a text in the table of plates and skips the
  // choice by multiplier.
  if (plateKey.find(' ') != plateKey.npos)
    return showWinPlate(room, win.seatNumber, plateKey, win.coins);
  double multiplier = win.multiplier ? win.multiplier : win.fishKind.baseValue;
  // At 12,000 coins and cannon level 100, the multiplier is 120, whatever the kind or the caller
  // says.
  if (plateKey == "level") multiplier = double(win.coins) / win.cannonLevel;
  // Below 20 there is no plate, from 20 a middle one, from 50 a big one and from 200 a great one.
  if (multiplier < kMiddlePlateMinMultiplier) return;
  if (multiplier >= kGreatPlateMinMultiplier) return showGreatPlate(room, win, multiplier);
  if (multiplier < kBigPlateMinMultiplier)
    return void(addPlate(room, win.seatNumber, "middlePlate", win.coins, randomPraise()));
  addPortrait(addPlate(room, win.seatNumber, "bigPlate", win.coins, win.fishKind.chinesename),
              win.fishKind);
}

void showLotteryWinPlate(Room& room, const SeatRecord& seat, int64_t coins) {
  addPlate(room, seat.seatNumber, seat.isSelf ? "ownLotteryPlate" : "lotteryPlate", coins);
}

void showArmourWinPlate(Room& room, int seatNumber, int64_t coins) {
  addPlate(room, seatNumber, "armourPlate", coins);
}

void showBossWin(Room& room, int64_t coins, double delay) {
  const auto fillPanel = [&room, coins](Node& rewardPanel) {
    effectPart(rewardPanel, "coins").setVisible(coins);
    setEffectText(rewardPanel, "amount", "x" + amountText(coins, kTwoDecimalsAmountStyle));
    // freePlatePosition() gives the player's second place exactly this x, where the panel would
    // cover the plate. So the plate goes to the first place.
    for (const auto& child : room.part<Coins>()->getChildren())
      if (child->getName() == kPlateNodeName && child->getPositionX() == FieldView::kMiddle.x)
        child->runAction(moveTo(0.2, defaultPlatePosition(room, room.roomData.ownSeatNumber)));
  };
  room.part<WinAnimations>()->showWinInMiddle(Importance::BossWin, "bossWon", {0, 60}, delay,
                                              fillPanel);
}

void showBigWin(Room& room, int64_t coins, double delay) {
  const auto fillPlate = [coins](Node& plate) {
    Node& amountLabel = effectPart(plate, "amount");
    // Scaled for the final sum before counting begins, so the size does not change on the way.
    shrinkToFit(amountLabel, coins);
    amountLabel.runAction(countTo(2, 0, coins));
  };
  room.part<WinAnimations>()->showWinInMiddle(Importance::BigWin, "jackpot", {}, delay, fillPlate);
}
