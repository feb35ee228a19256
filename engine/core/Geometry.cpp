#include "engine/core/Geometry.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string>

float Vec2::length() const { return std::hypot(x, y); }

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

Color Color::parse(const char* text) {
  std::string digits = text[0] == '#' ? text + 1 : text;
  if (digits.size() == 6) digits += "ff";
  if (digits.size() != 8 || digits.find_first_not_of("0123456789abcdefABCDEF") != digits.npos)
    return {};
  const auto rgba = uint32_t(std::strtoul(digits.c_str(), nullptr, 16));
  return {uint8_t(rgba >> 24), uint8_t(rgba >> 16), uint8_t(rgba >> 8), uint8_t(rgba)};
}

Color Color::operator*(Color o) const {
  return {uint8_t(r * o.r / 255), uint8_t(g * o.g / 255), uint8_t(b * o.b / 255),
          uint8_t(a * o.a / 255)};
}

Rect Affine::apply(const Rect& box) const {
  const Vec2 corners[] = {apply(Vec2{box.x, box.y}), apply(Vec2{box.right(), box.y}),
                          apply(Vec2{box.x, box.top()}), apply(Vec2{box.right(), box.top()})};
  Vec2 low = corners[0], high = corners[0];
  for (const Vec2 corner : corners) {
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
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
  const float area = a * d - b * c;
  if (area == 0) return {0, 0, 0, 0, kFar, kFar};
  return {
      d / area, -b / area, -c / area, a / area, (c * ty - d * tx) / area, (b * tx - a * ty) / area};
}
