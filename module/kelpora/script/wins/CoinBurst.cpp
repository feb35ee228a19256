/*
 * Moves, draws and pays out the coins of one catch from a single clock, elapsed_. advance() adds
 * the frame's time to it, releases the win in parts as coins land and removes the node after the
 * last one. draw() computes the place and size of each coin anew from the same clock, so no coin
 * has a state of its own. Both compare a coin's age with flightSeconds(), so a coin vanishes when
 * its part is paid.
 */
#include "module/kelpora/script/wins/CoinBurst.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/draw/Canvas.h"
#include "engine/node/Actions.h"

namespace {

// Two hops take 0.6 s, so a coin rests for 0.3 s before it flies.
constexpr double kHopSeconds = 0.3, kFlightDelay = 0.9;  // s after the coin has popped up
constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kHopHeight = 70, kFlightSpeed = 1200;
constexpr float kOwnCoinSize = 46, kOtherCoinSize = 36, kLandedSize = 30;
constexpr double kFrameSeconds = 1 / 15.;

Ref<Animation> coinAnimation(bool isOwn) {
  pictures().loadSheet("game/effect/goldCoin.plist");
  return make<Animation>(isOwn ? "goldCoin_%02d.png" : "silverCoin_%02d.png", 0, 7, kFrameSeconds);
}

}  // namespace

// The clock starts at minus the delay, so waiting needs no timer: with 0.2 s, the first coin shows
// after 0.2 + 1/30 s.
CoinBurst::CoinBurst(Vec2 coinIconPosition, int coinCount, bool isOwn, HeldBackWin heldBackCoins,
                     double delay, std::function<void()> onFirstLanded)
    : coinIconPosition_(coinIconPosition),
      coins_(coinStack(coinCount)),
      coinSize_(isOwn ? kOwnCoinSize : kOtherCoinSize),
      animation_(coinAnimation(isOwn)),
      heldBackCoins_(std::move(heldBackCoins)),
      onFirstLanded_(std::move(onFirstLanded)),
      elapsed_(-delay) {
  scheduleInternalUpdate([this](double seconds) { advance(seconds); });
}

double CoinBurst::flightSeconds(const StackedCoin& coin) const {
  return (coinIconPosition_ - getPosition() - coin.offsetFromCatch).length() / kFlightSpeed;
}

float CoinBurst::flownFraction(const StackedCoin& coin, double age) const {
  return eased(Ease::In, float(std::max(0., age - kFlightDelay) / flightSeconds(coin)));
}

// A coin hops out of the fish to its place, hops once more, rests, and flies to the purse faster
// and faster. It flies in a curve, because the number of the purse is next to the place where it
// lands.
Vec2 CoinBurst::positionOf(const StackedCoin& coin, double age) const {
  const auto finishedHops = float(age / kHopSeconds);
  if (finishedHops < 2) {
    // The first hop peaks at 70 points after 0.15 s, the second at 35 after 0.45 s.
    const float height =
        (finishedHops < 1 ? 1 : 0.5f) * kHopHeight * std::abs(std::sin(kPi * finishedHops));
    return coin.offsetFromCatch * eased(Ease::Out, finishedHops) + Vec2{0, height};
  }
  const Vec2 flight = coinIconPosition_ - getPosition() - coin.offsetFromCatch;
  const float fraction = flownFraction(coin, age);
  // At a fraction of 0.5, x has covered 75% of its way and y 50%. So the coin moves sideways first
  // and arrives vertically.
  return coin.offsetFromCatch + Vec2{flight.x * fraction * (2 - fraction), flight.y * fraction};
}

Rect CoinBurst::area() const {
  if (elapsed_ > kFlightDelay) return {};
  const Vec2 firstPosition = getPosition() + coins_.front().offsetFromCatch,
             lastPosition = getPosition() + coins_.back().offsetFromCatch;
  return {firstPosition.x - coinSize_ / 2, firstPosition.y - coinSize_ / 2,
          lastPosition.x - firstPosition.x + coinSize_,
          lastPosition.y - firstPosition.y + coinSize_};
}

void CoinBurst::advance(double seconds) {
  elapsed_ += seconds;
  const auto hasLanded = [this](const StackedCoin& coin) {
    return elapsed_ - coin.delay >= kFlightDelay + flightSeconds(coin);
  };
  const auto landedCount = size_t(std::ranges::count_if(coins_, hasLanded));
  if (landedCount && !releasedCoinCount_) onFirstLanded_();
  // Dividing by the number of coins not yet released leaves no rest from rounding: 100 in 6 coins
  // goes out as 16, 16, 17, 17, 17, 17.
  for (; releasedCoinCount_ < landedCount; ++releasedCoinCount_)
    heldBackCoins_.release(heldBackCoins_.amount() / int64_t(coins_.size() - releasedCoinCount_));
  if (releasedCoinCount_ == coins_.size()) removeFromParent();
}

void CoinBurst::draw(Canvas& canvas) {
  for (const StackedCoin& coin : coins_) {
    const double age = elapsed_ - coin.delay;
    // The check for a negative age has to come before the frame index, which is unsigned.
    if (age < 0 || age >= kFlightDelay + flightSeconds(coin)) continue;
    const Vec2 position = positionOf(coin, age);
    const float sizeBeforeFlight = coinSize_ * std::min(1.f, 0.4f + float(age) * 6),
                size =
                    sizeBeforeFlight + (kLandedSize - sizeBeforeFlight) * flownFraction(coin, age);
    canvas.drawPicture(*animation_->frames[size_t(age / kFrameSeconds) % animation_->frames.size()],
                       {position.x - size / 2, position.y - size / 2, size, size});
  }
}
