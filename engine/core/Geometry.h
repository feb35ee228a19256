// Geometry: points, sizes, boxes, colours and affine transforms. The origin is at the lower left,
// and y points up.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

struct Vec2 {
  float x = 0, y = 0;

  Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
  Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
  Vec2 operator-() const { return {-x, -y}; }
  Vec2 operator*(float factor) const { return {x * factor, y * factor}; }
  Vec2 operator/(float factor) const { return {x / factor, y / factor}; }
  Vec2& operator+=(Vec2 other) { return *this = *this + other; }
  Vec2& operator-=(Vec2 other) { return *this = *this - other; }
  bool operator==(const Vec2&) const = default;
  float dot(Vec2 other) const { return x * other.x + y * other.y; }
  float length() const;
  // The point at distance 1 in this direction: 0 is right, 90 is up.
  static Vec2 fromAngle(float degrees);
  float distance(Vec2 other) const { return (*this - other).length(); }
};

struct Size {
  float width = 0, height = 0;

  Size operator*(float factor) const { return {width * factor, height * factor}; }
  bool operator==(const Size&) const = default;
  bool empty() const { return width <= 0 || height <= 0; }
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  bool operator==(const Rect&) const = default;
  float right() const { return x + width; }
  float top() const { return y + height; }  // the lower edge if y points down, as for pixels
  Vec2 center() const { return {x + width / 2, y + height / 2}; }
  Size size() const { return {width, height}; }
  bool empty() const { return width <= 0 || height <= 0; }
  bool contains(Vec2 point) const {
    return point.x >= x && point.x <= right() && point.y >= y && point.y <= top();
  }
  Rect united(const Rect& other) const;       // an empty box adds nothing
  Rect intersected(const Rect& other) const;  // empty if they don't overlap
};

struct Color {
  uint8_t r = 255, g = 255, b = 255, a = 255;

  bool operator==(const Color&) const = default;
  // "#rrggbb" or "#rrggbbaa", with or without the "#".
  static std::optional<Color> tryParse(std::string_view text);
  static Color parse(std::string_view text) { return tryParse(text).value_or(Color{}); }
  Color operator*(Color other) const;  // channel by channel, as a tint
  Color faded(float opacity) const { return {r, g, b, uint8_t(a * opacity)}; }
  // The perceived brightness.
  uint8_t luminance() const { return uint8_t((r * 77 + g * 150 + b * 29) >> 8); }
};

Color mixed(Color from, Color to, float fraction);

// x' = a x + c y + tx,  y' = b x + d y + ty
struct Affine {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  bool operator==(const Affine&) const = default;
  Vec2 apply(Vec2 point) const {
    return {a * point.x + c * point.y + tx, b * point.x + d * point.y + ty};
  }
  Rect apply(const Rect& box) const;            // the smallest upright box around the result
  Affine operator*(const Affine& inner) const;  // first inner, then this
  Affine inverted() const;  // if the scale is 0, the result maps every point far away
  float scale() const;      // the length of a transformed line of length 1
};
