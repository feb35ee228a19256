/*
 * Plays the win in three stages, each started by the end of the one before: leaping copies of the
 * fish, the multiplier, then the win itself. Everything except the plate of a small win is placed
 * on the room's Coins layer. The caller's callback is handed through the stages and runs after the
 * congratulation has ended, or directly after the plate of a small win was requested.
 */
#include "module/kelpora/script/unopened/GoldenKing.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/Numbers.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/public/script/utils/Random.h"

namespace {

// The big win limit is used for both the multiplier's effect and the way the win is shown, so the
// two stay in step.
constexpr int kBigWinMultiplier = 5, kMaxCopies = 10;
constexpr double kLeapSeconds = 1, kCopyIntervalSeconds = 0.4;
constexpr Vec2 kCongratulationPosition{640, 400};

// A copy of the fish leaps up, falls to one side and is removed.
void addLeapingCopy(Node& parent, Vec2 from, const FishKind& king, int copyIndex) {
  // Copies 0, 1 and 2 go left, right and almost straight up; then the pattern repeats.
  const float sideFactor = copyIndex % 3 == 2 ? -0.1f : copyIndex % 3 ? 1.f : -1.f;
  // Copy 0 lands 150 to 300 to the left, copy 2 only 15 to 30.
  const float fallOffsetX = sideFactor * float(10 * randomBetween(15, 30));
  auto& copy = parent.addChild(make<FishBody>(king, 0));
  copy.setPosition(from);
  // Scale 0 hides a copy until its turn. The zero-length scaleTo after the wait then makes it
  // appear, mirrored if it goes right.
  copy.setScale(0);
  copy.runAction(sequence(
      wait(kCopyIntervalSeconds * copyIndex), scaleTo(0, sideFactor > 0 ? -0.2f : 0.2f, 0.2f),
      together(bezierTo(kLeapSeconds, from + Vec2{sideFactor * 100, 500},
                        from + Vec2{sideFactor * 200, 200}, from + Vec2{fallOffsetX, -100}),
               scaleTo(kLeapSeconds, sideFactor > 0 ? -0.5f : 0.5f, 0.5f),
               rotateBy(kLeapSeconds, sideFactor > 0 ? 85 : -85)),
      removeSelf()));
}

void showCongratulation(Room& room, const KingWin& win, std::function<void()> done) {
  Node& plate =
      showEffect("kingGreeting", *room.part<Coins>(), kCongratulationPosition, std::move(done));
  // The player may have left during the animation; the plate then gets no name.
  if (const SeatRecord* seat = room.seat(win.seatNumber))
    setEffectText(plate, "name", "恭喜 " + seat->nickName, 420);
  effectPart(plate, "king").addChild(make<FishBody>(win.king, 0));
  effectPart(plate, "amount").runAction(countTo(1, 0, win.coins));
}

}  // namespace

void showKingWin(Room& room, Vec2 fishPosition, const KingWin& win, std::function<void()> done) {
  Coins& coinsLayer = *room.part<Coins>();
  // A multiplier of 50 still gives ten copies, and 0 gives one.
  const int copyCount = std::clamp(win.multiplier, 1, kMaxCopies);
  for (int i = 0; i < copyCount; ++i) addLeapingCopy(coinsLayer, fishPosition, win.king, i);
  showEffect("glowBurst", coinsLayer, fishPosition);

  // win is copied, but its king remains a reference, so the FishKind must outlive the animation.
  const auto showWin = [&room, win, done = std::move(done)] {
    if (win.multiplier >= kBigWinMultiplier) return showCongratulation(room, win, done);
    // The multiplier 50 makes the plate a big one.
    showWinPlate(
        room,
        {.seatNumber = win.seatNumber, .fishKind = win.king, .coins = win.coins, .multiplier = 50});
    if (done) done();
  };
  const auto showMultiplier = [&coinsLayer, fishPosition, win, showWin] {
    const char* effectName = win.multiplier >= kBigWinMultiplier ? "kingManyTimes" : "kingTimes";
    setEffectText(showEffect(effectName, coinsLayer, fishPosition, showWin), "times",
                  "x" + std::to_string(win.multiplier));
  };
  // Waits until the last copy has finished its leap: three copies take 0.4 * 2 + 1 = 1.8 seconds.
  coinsLayer.performWithDelay(showMultiplier,
                              kCopyIntervalSeconds * (copyCount - 1) + kLeapSeconds);
}
