#include "module/kelpora/script/coins/CoinBurst.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/action/Actions.h"
#include "engine/draw/Canvas.h"

namespace {

constexpr double kHop = 0.3, kLeaves = 0.9;  // s after the coin has popped up
constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kHopHeight = 70, kSpeed = 1200;
constexpr float kOwnSize = 46, kOtherSize = 36, kInPurse = 30;
constexpr double kFrame = 1 / 15.;

Ref<Animation> turning(bool isOwn) {
  pictures().loadSheet("game/effect/goldCoin.plist");
  return make<Animation>(isOwn ? "goldCoin_%02d.png" : "silverCoin_%02d.png", 0, 7, kFrame);
}

}  // namespace

CoinBurst::CoinBurst(Vec2 to, int coins, bool isOwn, Hold win, double delay,
                     std::function<void()> lands)
    : to_(to),
      coins_(coinStack(coins)),
      size_(isOwn ? kOwnSize : kOtherSize),
      turning_(turning(isOwn)),
      win_(std::move(win)),
      lands_(std::move(lands)),
      time_(-delay) {
  scheduleOwnUpdate([this](double seconds) { pass(seconds); });
}

double CoinBurst::flight(const StackedCoin& coin) const {
  return (to_ - getPosition() - coin.place).length() / kSpeed;
}

float CoinBurst::wayHome(const StackedCoin& coin, double age) const {
  return eased(Ease::In, float(std::max(0., age - kLeaves) / flight(coin)));
}

// A coin hops out of the fish to its place, hops once more, rests, and flies to the purse faster
// and faster. It flies in a curve, because the number of the purse is next to the place where it
// lands.
Vec2 CoinBurst::placeOf(const StackedCoin& coin, double age) const {
  const auto hops = float(age / kHop);
  if (hops < 2) {
    const float height = (hops < 1 ? 1 : 0.5f) * kHopHeight * std::abs(std::sin(kPi * hops));
    return coin.place * eased(Ease::Out, hops) + Vec2{0, height};
  }
  const Vec2 all = to_ - getPosition() - coin.place;
  const float way = wayHome(coin, age);
  return coin.place + Vec2{all.x * way * (2 - way), all.y * way};
}

Rect CoinBurst::area() const {
  if (time_ > kLeaves) return {};
  const Vec2 from = getPosition() + coins_.front().place, to = getPosition() + coins_.back().place;
  return {from.x - size_ / 2, from.y - size_ / 2, to.x - from.x + size_, to.y - from.y + size_};
}

void CoinBurst::pass(double seconds) {
  time_ += seconds;
  const auto hasLanded = [this](const StackedCoin& coin) {
    return time_ - coin.after >= kLeaves + flight(coin);
  };
  const auto now = size_t(std::ranges::count_if(coins_, hasLanded));
  if (now && !landed_) lands_();
  for (; landed_ < now; ++landed_) win_.release(win_.amount() / int64_t(coins_.size() - landed_));
  if (landed_ == coins_.size()) removeFromParent();
}

void CoinBurst::draw(Canvas& canvas) {
  for (const StackedCoin& coin : coins_) {
    const double age = time_ - coin.after;
    if (age < 0 || age >= kLeaves + flight(coin)) continue;
    const Vec2 at = placeOf(coin, age);
    const float grown = size_ * std::min(1.f, 0.4f + float(age) * 6),
                size = grown + (kInPurse - grown) * wayHome(coin, age);
    canvas.picture(*turning_->frames[size_t(age / kFrame) % turning_->frames.size()],
                   {at.x - size / 2, at.y - size / 2, size, size});
  }
}
