/*
 * Animates the coins of a win from one clock. The clock starts at minus the delay, and `advance`
 * moves it on, counts the coins that have landed, and releases a part of the held win for each.
 * `draw` works out place and size of each coin from its age alone, so no coin has a state of its
 * own. When the last one has landed, the node removes itself.
 */
#include "module/kelpora/script/coins/CoinBurst.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/action/Actions.h"
#include "engine/draw/Canvas.h"

namespace {

// Two hops take 0.6 s, so a coin rests for 0.3 s before it flies.
constexpr double kHopSeconds = 0.3, kFlightStart = 0.9;  // s after the coin has popped up
constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kHopHeight = 70, kSpeed = 1200;
constexpr float kOwnCoinSize = 46, kOtherCoinSize = 36, kLandedSize = 30;
constexpr double kFrameSeconds = 1 / 15.;

Ref<Animation> coinAnimation(bool isOwn) {
  pictures().loadSheet("game/effect/goldCoin.plist");
  return make<Animation>(isOwn ? "goldCoin_%02d.png" : "silverCoin_%02d.png", 0, 7, kFrameSeconds);
}

}  // namespace

CoinBurst::CoinBurst(Vec2 to, int coins, bool isOwn, Hold win, double delay,
                     std::function<void()> firstLanded)
    : to_(to),
      coins_(coinStack(coins)),
      size_(isOwn ? kOwnCoinSize : kOtherCoinSize),
      animation_(coinAnimation(isOwn)),
      win_(std::move(win)),
      firstLanded_(std::move(firstLanded)),
      time_(-delay) {
  scheduleOwnUpdate([this](double seconds) { advance(seconds); });
}

// The speed is an average: 600 units take 0.5 s, however the flight is eased.
double CoinBurst::flightSeconds(const StackedCoin& coin) const {
  return (to_ - getPosition() - coin.position).length() / kSpeed;
}

float CoinBurst::flownFraction(const StackedCoin& coin, double age) const {
  return eased(Ease::In, float(std::max(0., age - kFlightStart) / flightSeconds(coin)));
}

// A coin hops out of the fish to its place, hops once more, rests, and flies to the purse faster
// and faster. It flies in a curve, because the number of the purse is next to the place where it
// lands.
Vec2 CoinBurst::placeOf(const StackedCoin& coin, double age) const {
  const auto hops = float(age / kHopSeconds);
  if (hops < 2) {
    // The second hop is half as high: at 0.45 s `hops` is 1.5, the sine is at its peak and the
    // coin is 35 up.
    const float height = (hops < 1 ? 1 : 0.5f) * kHopHeight * std::abs(std::sin(kPi * hops));
    return coin.position * eased(Ease::Out, hops) + Vec2{0, height};
  }
  const Vec2 flight = to_ - getPosition() - coin.position;
  const float flown = flownFraction(coin, age);
  // The sideways part runs ahead: at 0.5 of the flight, x has done 0.5 * 1.5 = 0.75 of its way and
  // y 0.5.
  return coin.position + Vec2{flight.x * flown * (2 - flown), flight.y * flown};
}

Rect CoinBurst::area() const {
  if (time_ > kFlightStart) return {};
  const Vec2 first = getPosition() + coins_.front().position,
             last = getPosition() + coins_.back().position;
  return {first.x - size_ / 2, first.y - size_ / 2, last.x - first.x + size_,
          last.y - first.y + size_};
}

void CoinBurst::advance(double seconds) {
  time_ += seconds;
  const auto hasLanded = [this](const StackedCoin& coin) {
    return time_ - coin.delay >= kFlightStart + flightSeconds(coin);
  };
  const auto count = size_t(std::ranges::count_if(coins_, hasLanded));
  // Several coins can land in one frame. `landedCoins_` is still 0 just the first time, so the
  // callback runs once, before the purse grows.
  if (count && !landedCoins_) firstLanded_();
  // Dividing what is left by the coins that are left loses nothing to rounding: 100 over 3 coins
  // is released as 33, 33 and 34.
  for (; landedCoins_ < count; ++landedCoins_)
    win_.release(win_.amount() / int64_t(coins_.size() - landedCoins_));
  if (landedCoins_ == coins_.size()) removeFromParent();
}

void CoinBurst::draw(Canvas& canvas) {
  for (const StackedCoin& coin : coins_) {
    const double age = time_ - coin.delay;
    if (age < 0 || age >= kFlightStart + flightSeconds(coin)) continue;
    const Vec2 position = placeOf(coin, age);
    // A coin pops up at 0.4 of its size, is full after 0.1 s, and changes to the landing size in
    // flight.
    const float burstSize = size_ * std::min(1.f, 0.4f + float(age) * 6),
                size = burstSize + (kLandedSize - burstSize) * flownFraction(coin, age);
    canvas.drawPicture(*animation_->frames[size_t(age / kFrameSeconds) % animation_->frames.size()],
                       {position.x - size / 2, position.y - size / 2, size, size});
  }
}
