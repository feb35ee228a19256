/*
 * Shows a particle effect described by a text file of properties. The constructor reads the file
 * into effect_, and entering the scene schedules update(), which ages the particles and emits new
 * ones in each frame. draw() then turns the current particles into one list of triangles with a
 * shared texture. Particles live in the node's own coordinates, and an effect with limited
 * emission can remove its node once the last particle is gone.
 */
#include "engine/node/Particles.h"

#include <cmath>
#include <map>
#include <numbers>
#include <random>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

namespace {

using Effect = Particles::Effect;
using Range = Particles::Range;

// "40", or "40..60" for a random number in this range
Range parseRange(std::string_view text) {
  // "40..60" gives 40 and 60, while "40" gives 40 twice, so randomIn() returns a constant. For the
  // low end toNumber() gets the whole text and has to stop at the dots.
  const auto dots = text.find("..");
  const auto low = float(toNumber(text));
  return {low, dots == text.npos ? low : float(toNumber(text.substr(dots + 2)))};
}

float randomIn(Range range) {
  // Shared by all effects and never seeded, so each start of the program yields the same sequence.
  static std::minstd_rand generator;
  return std::lerp(range.low, range.high, std::generate_canonical<float, 24>(generator));
}

// The default picture: a soft white dot, which can be tinted in any colour.
Ref<Picture> softDot() {
  // A weak reference, so the dot is shared while something uses it and made again after that.
  static Weak<Picture> cachedPicture;
  if (cachedPicture) return Ref<Picture>(cachedPicture.get());
  constexpr int kSide = 32;
  std::vector<Color> pixels;
  for (int i = 0; i < kSide * kSide; ++i) {
    const Vec2 position{float(i % kSide) + 0.5f, float(i / kSide) + 0.5f};
    const float relativeRadius = position.distance({kSide / 2, kSide / 2}) / (kSide / 2);
    // Full opacity up to half the radius, then a linear fall to 0 at the edge: a relative radius
    // of 0.75 gives 0.5. The corners lie beyond 1, and the clamp keeps them at 0.
    pixels.push_back(Color{}.faded(std::clamp(2 - 2 * relativeRadius, 0.f, 1.f)));
  }
  const auto picture = pictures().fromPixels(pixels.data(), kSide, kSide);
  cachedPicture = picture;
  return picture;
}

using Setter = void (*)(Effect&, const std::string&);
// The keys are the property names in the file. A setter gets the trimmed rest of the line, which
// "glow" ignores. A negative "seconds" means endless emission, see update().
const std::map<std::string_view, Setter> kSetters{
    {"picture", [](auto& effect, auto& value) { effect.picture = pictures().get(value); }},
    {"glow", [](auto& effect, auto&) { effect.isGlowing = true; }},
    {"seconds", [](auto& effect, auto& value) { effect.emissionSeconds = toNumber(value, -1); }},
    {"rate", [](auto& effect, auto& value) { effect.particlesPerSecond = float(toNumber(value)); }},
    {"life", [](auto& effect, auto& value) { effect.lifetime = parseRange(value); }},
    {"x", [](auto& effect, auto& value) { effect.startX = parseRange(value); }},
    {"y", [](auto& effect, auto& value) { effect.startY = parseRange(value); }},
    {"angle", [](auto& effect, auto& value) { effect.direction = parseRange(value); }},
    {"speed", [](auto& effect, auto& value) { effect.speed = parseRange(value); }},
    {"fall", [](auto& effect, auto& value) { effect.gravity = float(toNumber(value)); }},
    {"turn", [](auto& effect, auto& value) { effect.rotationSpeed = parseRange(value); }},
    {"size", [](auto& effect, auto& value) { effect.size = parseRange(value); }},
    {"end-size", [](auto& effect, auto& value) { effect.endSize = parseRange(value); }},
    {"color", [](auto& effect, auto& value) { effect.color = Color::parse(value); }},
    {"end-color", [](auto& effect, auto& value) { effect.endColor = Color::parse(value); }},
};

}  // namespace

Particles::Particles(std::string_view name) : name_(replaceExtension(name, "")) {
  const auto file = name_ + ".particles";
  int lineNumber = 0;
  // A file that can't be read counts as empty, so the effect keeps its default values.
  for (auto& rawLine : split(files().read(file).value_or(""), "\n")) {
    ++lineNumber;
    const auto line = trim(rawLine);
    if (line.empty() || line.starts_with('#')) continue;
    // "rate 20" splits into "rate" and "20". A line without a space, such as "glow", ends at its
    // size; the value is then empty, whereas substr() with npos would throw.
    const auto propertyNameEnd = std::min(line.find(' '), line.size());
    const auto setter = kSetters.find(line.substr(0, propertyNameEnd));
    if (setter != kSetters.end())
      setter->second(effect_, std::string(trim(line.substr(propertyNameEnd))));
    else
      logError("%s:%d: unknown property, see docs/animations.md", file.c_str(), lineNumber);
  }
  if (!effect_.picture) effect_.picture = softDot();
}

void Particles::onEnter() {
  // Uses the internal update, so scheduleUpdate() stays free for users of the node. Entering again
  // replaces the function and doesn't run it twice.
  scheduleInternalUpdate([this](double seconds) { update(seconds); });
}

void Particles::update(double seconds) {
  const auto elapsed = float(seconds);
  // Moves the particles and drops the expired ones in one pass. This comes before the emission, so
  // new particles are first drawn at age 0.
  std::erase_if(particles_, [&](auto& particle) {
    particle.velocity.y -= effect_.gravity * elapsed;
    particle.position += particle.velocity * elapsed;
    particle.rotation += particle.rotationSpeed * elapsed;
    particle.age += elapsed;
    return particle.age >= particle.lifetime;
  });

  const bool isEndless = effect_.emissionSeconds < 0;
  // Only the part of the frame before the end of emission counts. With 1 second of emission, an
  // age of 0.75 and a frame of 0.5, it is 0.25; later it is 0.
  const double secondsWithEmission =
      isEndless ? seconds : std::clamp(effect_.emissionSeconds - effectAge_, 0.0, seconds);
  effectAge_ += seconds;
  particlesDue_ += float(secondsWithEmission) * effect_.particlesPerSecond;
  // The fraction carries over to the next frame. At 10 per second and frames of 0.25 seconds, 2.5
  // are due: two are added, and the remaining 0.5 makes it three next time.
  for (; particlesDue_ >= 1; --particlesDue_) addParticle();
  // Waits for the last particle to expire, not just for the end of emission. An endless effect
  // never gets here.
  if (isRemovedWhenDone_ && !isEndless && effectAge_ >= effect_.emissionSeconds &&
      particles_.empty())
    removeFromParent();
}

void Particles::addParticle() {
  // Each value is drawn once and then stays fixed for the particle; size and colour change only by
  // its progress in draw().
  particles_.push_back(
      {.position = {randomIn(effect_.startX), randomIn(effect_.startY)},
       .velocity = Vec2::fromAngle(randomIn(effect_.direction)) * randomIn(effect_.speed),
       .lifetime = randomIn(effect_.lifetime),
       .size = randomIn(effect_.size),
       .endSize = randomIn(effect_.endSize),
       .rotationSpeed = randomIn(effect_.rotationSpeed)});
}

void Particles::draw(Canvas& canvas) {
  const auto [textureWidth, textureHeight] = effect_.picture->texture->size();
  const auto& region = effect_.picture->region;
  // Texture coordinates are fractions of the texture: a region at x 64 in a texture 256 wide
  // starts at 0.25.
  const Rect uvBox{region.x / textureWidth, region.y / textureHeight, region.width / textureWidth,
                   region.height / textureHeight};
  const Vec2 uvs[]{{uvBox.x, uvBox.y},
                   {uvBox.right(), uvBox.y},
                   {uvBox.right(), uvBox.top()},
                   {uvBox.x, uvBox.top()}};

  vertices_.clear();
  indices_.clear();
  for (auto& [position, velocity, age, lifetime, size, endSize, rotation, rotationSpeed] :
       particles_) {
    const float progress = age / lifetime;
    const Color color = mixed(effect_.color, effect_.endColor, progress);
    // From the centre to the upper left corner; the others follow by quarter turns.
    const float halfDiagonal =
        std::lerp(size, endSize, progress) * std::numbers::sqrt2_v<float> / 2;
    // For size 10 the half diagonal is about 7.07, so without rotation the first corner is (-5,
    // 5). The turns (x, y) to (y, -x) go clockwise, in the same order as uvs.
    Vec2 corner = Vec2::fromAngle(rotation + 135) * halfDiagonal;
    const int firstVertex = int(vertices_.size());
    for (auto& uv : uvs) {
      vertices_.push_back({position + corner, color, uv});
      corner = {corner.y, -corner.x};
    }
    // Two triangles that share the diagonal from the first to the third corner.
    indices_.insert(indices_.end(), {firstVertex, firstVertex + 1, firstVertex + 2, firstVertex,
                                     firstVertex + 2, firstVertex + 3});
  }
  canvas.state.blend = effect_.isGlowing ? Blend::Add : Blend::Normal;
  canvas.drawTriangles(effect_.picture->texture.get(), vertices_, indices_);
  // Children with z 0 or more are drawn after this with the same canvas state, and would glow too
  // without the reset.
  canvas.state.blend = Blend::Normal;
}
