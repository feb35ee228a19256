#include "engine/anim/Particles.h"

#include <cmath>
#include <map>
#include <numbers>
#include <random>

#include "engine/action/Actions.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

namespace {

using Look = Particles::Look;
using Range = Particles::Range;

// "40", or "40..60" for anything between
Range range(std::string_view text) {
  const auto dots = text.find("..");
  const auto low = float(toNumber(text));
  return {low, dots == text.npos ? low : float(toNumber(text.substr(dots + 2)))};
}

float pick(Range range) {
  static std::minstd_rand random;
  return std::lerp(range.low, range.high, std::generate_canonical<float, 24>(random));
}

Vec2 heading(float degrees) {
  const float angle = degrees * std::numbers::pi_v<float> / 180;
  return {std::cos(angle), std::sin(angle)};
}

using Setter = void (*)(Look&, const std::string&);
const std::map<std::string_view, Setter> kLines{
    {"picture", [](auto& look, auto& value) { look.picture = pictures().get(value); }},
    {"glow", [](auto& look, auto& value) { look.glow = value != "no"; }},
    {"seconds", [](auto& look, auto& value) { look.seconds = toNumber(value, -1); }},
    {"rate", [](auto& look, auto& value) { look.rate = float(toNumber(value)); }},
    {"life", [](auto& look, auto& value) { look.life = range(value); }},
    {"x", [](auto& look, auto& value) { look.x = range(value); }},
    {"y", [](auto& look, auto& value) { look.y = range(value); }},
    {"angle", [](auto& look, auto& value) { look.angle = range(value); }},
    {"speed", [](auto& look, auto& value) { look.speed = range(value); }},
    {"fall", [](auto& look, auto& value) { look.fall = float(toNumber(value)); }},
    {"turn", [](auto& look, auto& value) { look.turn = range(value); }},
    {"size", [](auto& look, auto& value) { look.size = range(value); }},
    {"end-size", [](auto& look, auto& value) { look.endSize = range(value); }},
    {"color", [](auto& look, auto& value) { look.color = Color::parse(value.c_str()); }},
    {"end-color", [](auto& look, auto& value) { look.endColor = Color::parse(value.c_str()); }},
};

}  // namespace

Particles::Particles(std::string_view name) : name_(name.substr(0, name.rfind(".plist"))) {
  const auto file = name_ + ".particles";
  int number = 0;
  for (auto& text : split(files().read(file).value_or(""), "\n")) {
    ++number;
    const auto line = trim(text);
    if (line.empty() || line.starts_with('#')) continue;
    const auto space = std::min(line.find(' '), line.size());
    const auto known = kLines.find(line.substr(0, space));
    if (known != kLines.end())
      known->second(look_, std::string(trim(line.substr(space))));
    else
      logError("%s:%d: particles have no such thing", file.c_str(), number);
  }
  if (!look_.picture) look_.picture = pictures().get("particle_light", {32, 32});
}

void Particles::onEnter() {
  scheduleUpdate([this](double seconds) { update(seconds); });
}

void Particles::update(double seconds) {
  const auto passed = float(seconds);
  std::erase_if(particles_, [&](auto& particle) {
    particle.speed.y -= look_.fall * passed;
    particle.place += particle.speed * passed;
    particle.angle += particle.turn * passed;
    particle.age += passed;
    return particle.age >= particle.life;
  });

  const bool endless = look_.seconds < 0;
  const double coming = endless ? seconds : std::clamp(look_.seconds - age_, 0.0, seconds);
  age_ += seconds;
  due_ += float(coming) * look_.rate;
  for (; due_ >= 1; --due_) add();
  if (removedWhenDone_ && !endless && age_ >= look_.seconds && particles_.empty())
    removeFromParent();
}

void Particles::add() {
  particles_.push_back({.place = {pick(look_.x), pick(look_.y)},
                        .speed = heading(pick(look_.angle)) * pick(look_.speed),
                        .life = pick(look_.life),
                        .size = pick(look_.size),
                        .endSize = pick(look_.endSize),
                        .turn = pick(look_.turn)});
}

void Particles::draw(Canvas& canvas) {
  const auto [width, height] = look_.picture->texture->size();
  const auto& region = look_.picture->region;
  const Rect uv{region.x / width, region.y / height, region.width / width, region.height / height};
  const Vec2 uvs[]{{uv.x, uv.y}, {uv.right(), uv.y}, {uv.right(), uv.top()}, {uv.x, uv.top()}};

  vertices_.clear();
  indices_.clear();
  for (auto& [place, speed, age, life, size, endSize, angle, turn] : particles_) {
    const float part = age / life;
    const Color color = mixed(look_.color, look_.endColor, part);
    // From the centre to the upper left corner; the others follow by quarter turns.
    Vec2 corner =
        heading(angle + 135) * (std::lerp(size, endSize, part) * std::numbers::sqrt2_v<float> / 2);
    const int first = int(vertices_.size());
    for (auto& at : uvs) {
      vertices_.push_back({place + corner, color, at});
      corner = {corner.y, -corner.x};
    }
    indices_.insert(indices_.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  }
  canvas.state.blend = look_.glow ? Blend::Add : Blend::Normal;
  canvas.triangles(look_.picture->texture.get(), vertices_, indices_);
  canvas.state.blend = Blend::Normal;
}
