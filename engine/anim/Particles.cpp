/*
 * Reads the look of a particle effect from a text file and plays it. The constructor fills look_
 * line by line; after that update() moves the particles, removes those whose life is over and adds
 * new ones, and draw() sends them all to the canvas as squares in one call. Values that differ
 * between particles are kept as ranges, from which add() picks once for each new particle.
 */
#include "engine/anim/Particles.h"

#include <cmath>
#include <map>
#include <numbers>
#include <random>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

namespace {

using Look = Particles::Look;
using Range = Particles::Range;

// "40", or "40..60" for a random number in this range
Range range(std::string_view text) {
  const auto dots = text.find("..");
  const auto low = float(toNumber(text));
  // A single number becomes a range with equal ends, so pick() returns just that number.
  return {low, dots == text.npos ? low : float(toNumber(text.substr(dots + 2)))};
}

float pick(Range range) {
  // All effects share this generator. It has the default seed, so the same order of picks gives
  // the same numbers each time the program runs.
  static std::minstd_rand random;
  return std::lerp(range.low, range.high, std::generate_canonical<float, 24>(random));
}

// The default picture: a soft white dot, which can be tinted in any colour.
Ref<Picture> dot() {
  // This pointer doesn't keep the picture alive. The effects share one dot as long as something
  // holds it; after that a new one is made.
  static Weak<Picture> known;
  if (known) return Ref<Picture>(known.get());
  constexpr int kSide = 32;
  std::vector<Color> pixels;
  for (int i = 0; i < kSide * kSide; ++i) {
    // Half a pixel is added to measure from the middle of the pixel, which makes the dot
    // symmetric.
    const Vec2 place{float(i % kSide) + 0.5f, float(i / kSide) + 0.5f};
    const float out = place.distance({kSide / 2, kSide / 2}) / (kSide / 2);
    // The dot is full up to half its radius and then fades: at 0.75 of the radius it is at 0.5, at
    // the edge 0. The corners of the square lie beyond the edge, so the value is clamped.
    pixels.push_back(Color{}.faded(std::clamp(2 - 2 * out, 0.f, 1.f)));
  }
  const auto made = pictures().fromPixels(pixels.data(), kSide, kSide);
  known = made;
  return made;
}

using Setter = void (*)(Look&, const std::string&);
// A new property needs an entry here and a field in Look. The functions capture nothing, so they
// convert to plain pointers.
const std::map<std::string_view, Setter> kLines{
    {"picture", [](auto& look, auto& value) { look.picture = pictures().get(value); }},
    {"glow", [](auto& look, auto&) { look.glow = true; }},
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
    {"color", [](auto& look, auto& value) { look.color = Color::parse(value); }},
    {"end-color", [](auto& look, auto& value) { look.endColor = Color::parse(value); }},
};

}  // namespace

Particles::Particles(std::string_view name) : name_(replaceExtension(name, "")) {
  const auto file = name_ + ".particles";
  int number = 0;
  // A file that can't be read counts as empty, and the effect then plays with the defaults of
  // Look.
  for (auto& text : split(files().read(file).value_or(""), "\n")) {
    ++number;
    const auto line = trim(text);
    if (line.empty() || line.starts_with('#')) continue;
    // A line without a space, such as "glow", is a name only: space is then the length of the
    // line, and the value is empty.
    const auto space = std::min(line.find(' '), line.size());
    const auto known = kLines.find(line.substr(0, space));
    if (known != kLines.end())
      known->second(look_, std::string(trim(line.substr(space))));
    else
      logError("%s:%d: unknown property, see docs/animations.md", file.c_str(), number);
  }
  if (!look_.picture) look_.picture = dot();
}

void Particles::onEnter() {
  scheduleOwnUpdate([this](double seconds) { update(seconds); });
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
  // The part of this frame in which new particles still come. If the effect lasts 1 second and has
  // an age of 0.95, a frame of 0.1 seconds counts for only 0.05, so a long last frame doesn't add
  // too many.
  const double coming = endless ? seconds : std::clamp(look_.seconds - age_, 0.0, seconds);
  age_ += seconds;
  // The fraction is kept for the next frame. At a rate of 30 and 60 frames per second, each frame
  // adds 0.5, so every second frame creates a particle.
  due_ += float(coming) * look_.rate;
  // New particles are added after the others have moved, so they are first drawn at the place
  // where they begin.
  for (; due_ >= 1; --due_) add();
  // Waits for the last particle, so that none disappears before its life is over. An endless
  // effect is not removed here.
  if (removedWhenDone_ && !endless && age_ >= look_.seconds && particles_.empty())
    removeFromParent();
}

void Particles::add() {
  // The angle of the look gives the direction of flight. It doesn't set the particle's own angle,
  // which turn changes later.
  particles_.push_back({.place = {pick(look_.x), pick(look_.y)},
                        .speed = Vec2::fromAngle(pick(look_.angle)) * pick(look_.speed),
                        .life = pick(look_.life),
                        .size = pick(look_.size),
                        .endSize = pick(look_.endSize),
                        .turn = pick(look_.turn)});
}

void Particles::draw(Canvas& canvas) {
  const auto [width, height] = look_.picture->texture->size();
  const auto& region = look_.picture->region;
  // The picture can be a part of a larger texture, so its region is divided by the size of the
  // whole texture.
  const Rect uv{region.x / width, region.y / height, region.width / width, region.height / height};
  const Vec2 uvs[]{{uv.x, uv.y}, {uv.right(), uv.y}, {uv.right(), uv.top()}, {uv.x, uv.top()}};

  // Clearing keeps the memory of the vectors, so it can be used again in each frame.
  vertices_.clear();
  indices_.clear();
  for (auto& [place, speed, age, life, size, endSize, angle, turn] : particles_) {
    const float part = age / life;
    const Color color = mixed(look_.color, look_.endColor, part);
    // From the centre to the upper left corner; the others follow by quarter turns.
    const float reach = std::lerp(size, endSize, part) * std::numbers::sqrt2_v<float> / 2;
    // The reach is half the diagonal: a size of 10 gives about 7.07, so at angle 0 the first
    // corner is at (-5, 5).
    Vec2 corner = Vec2::fromAngle(angle + 135) * reach;
    const int first = int(vertices_.size());
    for (auto& at : uvs) {
      vertices_.push_back({place + corner, color, at});
      // A quarter turn without sine and cosine: (-5, 5) becomes (5, 5), then (5, -5) and (-5, -5).
      // The corners must come in the same order as uvs.
      corner = {corner.y, -corner.x};
    }
    indices_.insert(indices_.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  }
  canvas.state.blend = look_.glow ? Blend::Add : Blend::Normal;
  canvas.triangles(look_.picture->texture.get(), vertices_, indices_);
  canvas.state.blend = Blend::Normal;
}
