/*
 * Does the arithmetic for boxes, colours and affine transforms that is too long for the header.
 * The functions keep no state and return new values. Degenerate input gets a defined result: an
 * empty box, no colour or a far-away point.
 */
#include "engine/core/Geometry.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

float Vec2::length() const { return std::hypot(x, y); }

Vec2 Vec2::fromAngle(float degrees) {
  const float radians = degrees * std::numbers::pi_v<float> / 180;
  return {std::cos(radians), std::sin(radians)};
}

Rect Rect::united(const Rect& other) const {
  if (other.empty()) return *this;
  if (empty()) return other;
  const float left = std::min(x, other.x), bottom = std::min(y, other.y);
  return {left, bottom, std::max(right(), other.right()) - left,
          std::max(top(), other.top()) - bottom};
}

Rect Rect::intersected(const Rect& other) const {
  const float left = std::max(x, other.x), bottom = std::max(y, other.y);
  const Rect overlap{left, bottom, std::min(right(), other.right()) - left,
                     std::min(top(), other.top()) - bottom};
  // Boxes from 0 to 10 and from 20 to 30 give a width of 20 to 10, which is -10. Such a result
  // becomes the zero box, so callers never see negative sizes.
  return overlap.empty() ? Rect{} : overlap;
}

std::optional<Color> Color::tryParse(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  uint32_t rgba = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), rgba, 16);
  // Parsing stops at the first character that isn't a hex digit, so "12345g" fails here although
  // its start is a number.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  // Six digits have no alpha, so an opaque one is appended: ff8000 becomes ff8000ff.
  if (text.size() == 6) rgba = rgba << 8 | 0xff;
  if (text.size() != 6 && text.size() != 8) return {};
  return Color{uint8_t(rgba >> 24), uint8_t(rgba >> 16), uint8_t(rgba >> 8), uint8_t(rgba)};
}

Color Color::operator*(Color other) const {
  if (other == Color{}) return *this;  // the usual case: no tint
  return {uint8_t(r * other.r / 255), uint8_t(g * other.g / 255), uint8_t(b * other.b / 255),
          uint8_t(a * other.a / 255)};
}

Color mixed(Color from, Color to, float fraction) {
  const auto mixedChannel = [fraction](uint8_t start, uint8_t end) {
    // A fraction outside 0 to 1 extrapolates. From 0 to 255 at 1.2 gives 306, which would wrap
    // around to 50 without the clamp.
    return uint8_t(
        std::clamp(std::lround(std::lerp(float(start), float(end), fraction)), 0l, 255l));
  };
  return {mixedChannel(from.r, to.r), mixedChannel(from.g, to.g), mixedChannel(from.b, to.b),
          mixedChannel(from.a, to.a)};
}

// The transformed box is a parallelogram with two edge vectors. Their negative parts move the
// lower left corner, and their absolute values add up to the size. A quarter turn to the left
// makes a 4 by 2 box at the origin start at x = -2, 2 wide and 4 high.
Rect Affine::apply(const Rect& box) const {
  const Vec2 corner = apply(Vec2{box.x, box.y});
  const Vec2 bottomEdge{a * box.width, b * box.width}, leftEdge{c * box.height, d * box.height};
  return {corner.x + std::min(bottomEdge.x, 0.f) + std::min(leftEdge.x, 0.f),
          corner.y + std::min(bottomEdge.y, 0.f) + std::min(leftEdge.y, 0.f),
          std::abs(bottomEdge.x) + std::abs(leftEdge.x),
          std::abs(bottomEdge.y) + std::abs(leftEdge.y)};
}

Affine Affine::operator*(const Affine& inner) const {
  // The outer transform also applies to the inner shift: a shift by 3 inside a scale of 2 moves by
  // 6.
  const Vec2 translation = apply(Vec2{inner.tx, inner.ty});
  return {a * inner.a + c * inner.b,
          b * inner.a + d * inner.b,
          a * inner.c + c * inner.d,
          b * inner.c + d * inner.d,
          translation.x,
          translation.y};
}

Affine Affine::inverted() const {
  constexpr float kFarAway = 1e9;
  const float determinant = a * d - b * c;
  if (determinant == 0) return {0, 0, 0, 0, kFarAway, kFarAway};
  // With scale 2 and tx 10, the inverse has scale 0.5 and tx -5, so 14 goes back to 2.
  return {d / determinant,
          -b / determinant,
          -c / determinant,
          a / determinant,
          (c * ty - d * tx) / determinant,
          (b * tx - a * ty) / determinant};
}

// The determinant is the factor of the area, negative if mirrored. Stretching by 2 and 8 gives 4.
float Affine::scale() const { return std::sqrt(std::abs(a * d - b * c)); }
