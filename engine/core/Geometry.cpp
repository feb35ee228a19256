#include "engine/core/Geometry.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

float Vec2::length() const { return std::hypot(x, y); }

Vec2 Vec2::fromAngle(float degrees) {
  const float angle = degrees * std::numbers::pi_v<float> / 180;
  return {std::cos(angle), std::sin(angle)};
}

Rect Rect::united(const Rect& o) const {
  if (o.empty()) return *this;
  if (empty()) return o;
  const float left = std::min(x, o.x), bottom = std::min(y, o.y);
  return {left, bottom, std::max(right(), o.right()) - left, std::max(top(), o.top()) - bottom};
}

Rect Rect::intersected(const Rect& o) const {
  const float left = std::max(x, o.x), bottom = std::max(y, o.y);
  const Rect common{left, bottom, std::min(right(), o.right()) - left,
                    std::min(top(), o.top()) - bottom};
  return common.empty() ? Rect{} : common;
}

std::optional<Color> Color::tryParse(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  uint32_t rgba = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), rgba, 16);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  if (text.size() == 6) rgba = rgba << 8 | 0xff;
  if (text.size() != 6 && text.size() != 8) return {};
  return Color{uint8_t(rgba >> 24), uint8_t(rgba >> 16), uint8_t(rgba >> 8), uint8_t(rgba)};
}

Color Color::operator*(Color o) const {
  if (o == Color{}) return *this;  // the usual case: no tint
  return {uint8_t(r * o.r / 255), uint8_t(g * o.g / 255), uint8_t(b * o.b / 255),
          uint8_t(a * o.a / 255)};
}

Color mixed(Color from, Color to, float fraction) {
  const auto channel = [fraction](uint8_t a, uint8_t b) {
    return uint8_t(std::clamp(std::lround(std::lerp(float(a), float(b), fraction)), 0l, 255l));
  };
  return {channel(from.r, to.r), channel(from.g, to.g), channel(from.b, to.b),
          channel(from.a, to.a)};
}

Rect Affine::apply(const Rect& box) const {
  const Vec2 corner = apply(Vec2{box.x, box.y});
  const Vec2 bottomEdge{a * box.width, b * box.width}, leftEdge{c * box.height, d * box.height};
  return {corner.x + std::min(bottomEdge.x, 0.f) + std::min(leftEdge.x, 0.f),
          corner.y + std::min(bottomEdge.y, 0.f) + std::min(leftEdge.y, 0.f),
          std::abs(bottomEdge.x) + std::abs(leftEdge.x),
          std::abs(bottomEdge.y) + std::abs(leftEdge.y)};
}

Affine Affine::operator*(const Affine& inner) const {
  const Vec2 moved = apply(Vec2{inner.tx, inner.ty});
  return {a * inner.a + c * inner.b,
          b * inner.a + d * inner.b,
          a * inner.c + c * inner.d,
          b * inner.c + d * inner.d,
          moved.x,
          moved.y};
}

Affine Affine::inverted() const {
  constexpr float kFar = 1e9;
  const float determinant = a * d - b * c;
  if (determinant == 0) return {0, 0, 0, 0, kFar, kFar};
  return {d / determinant,
          -b / determinant,
          -c / determinant,
          a / determinant,
          (c * ty - d * tx) / determinant,
          (b * tx - a * ty) / determinant};
}

float Affine::scale() const { return std::sqrt(std::abs(a * d - b * c)); }
