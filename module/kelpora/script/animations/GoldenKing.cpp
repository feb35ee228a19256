/*
 * Plays a king's win as a chain of steps: leaping copies, then the multiplier, then the amount.
 * showKing() builds the later steps as lambdas, each handed on as the callback of the step before.
 * The size of the win picks the effect for the multiplier and decides between a greeting in the
 * middle and a plate.
 */
#include "module/kelpora/script/animations/GoldenKing.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/effects/Numbers.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/public/script/utils/Random.h"

namespace {

constexpr int kBigWinTimes = 5, kMaxCopies = 10;
constexpr double kLeapSeconds = 1, kCopyInterval = 0.4;
constexpr Vec2 kGreetingPosition{640, 400};

// A copy of the fish leaps up, falls to one side and is removed.
void addLeapingCopy(Node& parent, Vec2 from, const FishKind& king, int index) {
  // The sides repeat in threes: index 0 falls left, 1 right, and 2 almost straight down, slightly
  // to the left.
  const float side = index % 3 == 2 ? -0.1f : index % 3 ? 1.f : -1.f;
  const float fallX = side * float(10 * randomBetween(15, 30));
  auto& copy = parent.addChild(make<FishBody>(king, 0));
  copy.setPosition(from);
  copy.setScale(0);
  // The copy has scale 0 while it waits its turn, so it can't be seen; index 3 starts after 1.2 s.
  // A negative x scale mirrors the fish when it falls to the right.
  copy.runAction(sequence(wait(kCopyInterval * index), scaleTo(0, side > 0 ? -0.2f : 0.2f, 0.2f),
                          spawn(bezierTo(kLeapSeconds, from + Vec2{side * 100, 500},
                                         from + Vec2{side * 200, 200}, from + Vec2{fallX, -100}),
                                scaleTo(kLeapSeconds, side > 0 ? -0.5f : 0.5f, 0.5f),
                                rotateBy(kLeapSeconds, side > 0 ? 85 : -85)),
                          removeSelf()));
}

void showGreeting(Room& room, const KingWin& win, std::function<void()> done) {
  Node& plate = showEffect("kingGreeting", *room.part<Coins>(), kGreetingPosition, std::move(done));
  // The winner may have no seat record by now. The greeting then appears without setting a name.
  if (const SeatRecord* seat = room.seat(win.seat))
    setEffectText(plate, "name", "恭喜 " + seat->nickName, 420);
  effectPart(plate, "king").addChild(make<FishBody>(win.king, 0));
  effectPart(plate, "amount").runAction(countTo(1, 0, win.coins));
}

}  // namespace

void showKing(Room& room, Vec2 position, const KingWin& win, std::function<void()> done) {
  Coins& coins = *room.part<Coins>();
  // At least one copy leaps, and 50 times still gives only 10.
  const int copies = std::clamp(win.times, 1, kMaxCopies);
  for (int i = 0; i < copies; ++i) addLeapingCopy(coins, position, win.king, i);
  showEffect("glowBurst", coins, position);

  // Captures the win by value, since it runs long after showKing() has returned. The copy still
  // refers to the same FishKind, which must outlive the animation.
  const auto showWin = [&room, win, done = std::move(done)] {
    if (win.times >= kBigWinTimes) return showGreeting(room, win, done);
    showPlate(room, {.seat = win.seat, .kind = win.king, .coins = win.coins, .times = 50});
    if (done) done();
  };
  const auto showTimes = [&coins, position, win, showWin] {
    const char* effect = win.times >= kBigWinTimes ? "kingManyTimes" : "kingTimes";
    setEffectText(showEffect(effect, coins, position, showWin), "times",
                  "x" + std::to_string(win.times));
  };
  // Waits until the last copy has landed: 3 copies take 0.4 * 2 + 1 = 1.8 s, 10 copies 4.6 s.
  coins.performWithDelay(showTimes, kCopyInterval * (copies - 1) + kLeapSeconds);
}
