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

constexpr int kGreat = 5, kMostCopies = 10;
constexpr double kLeap = 1, kNext = 0.4;  // s
constexpr Vec2 kMiddle{640, 400};

// A copy of the fish leaps up, falls to one side and is removed.
void leap(Node& parent, Vec2 from, const FishKind& king, int number) {
  const float side = number % 3 == 2 ? -0.1f : number % 3 ? 1.f : -1.f;
  const float aside = side * float(10 * randomBetween(15, 30));
  auto& copy = parent.addChild(make<FishBody>(king, 0));
  copy.setPosition(from);
  copy.setScale(0);
  copy.runAction(sequence(
      wait(kNext * number), scaleTo(0, side > 0 ? -0.2f : 0.2f, 0.2f),
      spawn(bezierTo(kLeap, from + Vec2{side * 100, 500}, from + Vec2{side * 200, 200},
                     from + Vec2{aside, -100}),
            scaleTo(kLeap, side > 0 ? -0.5f : 0.5f, 0.5f), rotateBy(kLeap, side > 0 ? 85 : -85)),
      removeSelf()));
}

void greet(Room& room, const KingWin& win, std::function<void()> then) {
  Node& plate = showEffect("kingGreeting", *room.part<Coins>(), kMiddle, std::move(then));
  if (const SeatRecord* seat = room.seat(win.seat))
    setEffectText(plate, "name", "恭喜 " + seat->nickName, 420);
  effectPart(plate, "king").addChild(make<FishBody>(win.king, 0));
  effectPart(plate, "amount").runAction(countTo(1, 0, win.coins));
}

}  // namespace

void showKing(Room& room, Vec2 at, const KingWin& win, std::function<void()> then) {
  Coins& coins = *room.part<Coins>();
  const int copies = std::clamp(win.times, 1, kMostCopies);
  for (int i = 0; i < copies; ++i) leap(coins, at, win.king, i);
  showEffect("glowBurst", coins, at);

  const auto pay = [&room, win, then = std::move(then)] {
    if (win.times >= kGreat) return greet(room, win, then);
    showPlate(room, {.seat = win.seat, .kind = win.king, .coins = win.coins, .times = 50});
    if (then) then();
  };
  const auto showTimes = [&coins, at, win, pay] {
    const char* effect = win.times >= kGreat ? "kingManyTimes" : "kingTimes";
    setEffectText(showEffect(effect, coins, at, pay), "times", "x" + std::to_string(win.times));
  };
  coins.performWithDelay(showTimes, kNext * (copies - 1) + kLeap);
}
