/*
 * Checks helpers for text, flat geometry and clocks with fixed inputs and known results. Many
 * cases lie at the limits: empty or malformed input, a map that can't be inverted, and time that
 * is stopped, moved by hand and released. The last test stops the global clocks, so it has to
 * resume them before it ends.
 */
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Geometry.h"
#include "engine/core/Text.h"

namespace {

TEST(Text, CanBeSplitReplacedAndTrimmed) {
  EXPECT_EQ(split("a||b||", "||"), (std::vector<std::string>{"a", "b", ""}));
  EXPECT_EQ(split("", ","), std::vector<std::string>{""});
  // Inserted text isn't searched again, or this replacement would not end.
  EXPECT_EQ(replaceAll("aaa", "a", "aa"), "aaaaaa");
  EXPECT_EQ(trim(" \t鱼 \n"), "鱼");
  EXPECT_EQ(upper("Gold 金é"), "GOLD 金é");
  EXPECT_EQ(textf("%s-%03d", std::string(1000, 'x').c_str(), 7).size(), 1004u);
}

TEST(Text, BecomesNumberOrDefault) {
  EXPECT_EQ(toNumber("  +12.5 gold"), 12.5);
  EXPECT_EQ(toNumber("-3"), -3);
  // "info" and "nan" begin like the infinity and NaN that strtod accepts, yet they must give the
  // default.
  for (const char* text : {"", "gold", "info", "nan", "-", "- 1"}) EXPECT_EQ(toNumber(text, 7), 7);
}

TEST(Text, DecodesUtf8) {
  const std::string text = "aé鱼🐟";
  EXPECT_EQ(decodeUtf8(text), U"aé鱼🐟");
  EXPECT_EQ(encodeUtf8(decodeUtf8(text)), text);
  EXPECT_EQ(characterCount(text), 4u);
  // Truncated, overlong, a surrogate, beyond the last character: each invalid byte becomes one
  // replacement character.
  EXPECT_EQ(decodeUtf8("\xE9\xB1"), U"\uFFFD\uFFFD");
  EXPECT_EQ(decodeUtf8("\xC0\xAFx"), U"\uFFFD\uFFFDx");
  EXPECT_EQ(characterCount("\xED\xA0\x80"), 3u);
  EXPECT_EQ(characterCount("\xF5\x80\x80\x80"), 4u);
}

TEST(Geometry, TransformsCanBeCombinedAndInverted) {
  const Affine turned{0, 2, -2, 0, 10, 20};  // a quarter turn, twice as large
  // The right-hand map applies first: (0, 0) moves to (5, 0), which then turns into (0 + 10, 2 * 5
  // + 20) = (10, 30).
  const Affine map = turned * Affine{1, 0, 0, 1, 5, 0};
  EXPECT_EQ(map.apply(Vec2{0, 0}), (Vec2{10, 30}));
  EXPECT_EQ(map.inverted().apply(map.apply(Vec2{3, 4})), (Vec2{3, 4}));
  EXPECT_EQ(turned.apply(Rect{0, 0, 3, 1}), (Rect{8, 20, 2, 6}));
  // A map that flattens everything to one point has no true inverse. The result sends points very
  // far away instead of failing.
  EXPECT_GT(Affine({0, 0, 0, 0, 5, 5}).inverted().apply(Vec2{5, 5}).length(), 1e8);
  EXPECT_EQ((Rect{0, 0, 2, 2}).intersected({1, 1, 5, 5}), (Rect{1, 1, 1, 1}));
  EXPECT_TRUE((Rect{0, 0, 2, 2}).intersected({3, 0, 1, 1}).empty());
  EXPECT_EQ((Rect{}).united({3, 3, 1, 1}), (Rect{3, 3, 1, 1}));
  EXPECT_EQ(Color::parse("#ff800040"), (Color{255, 128, 0, 64}));
  EXPECT_EQ(Color::parse("gold"), Color{});
}

TEST(Clock, CanBeStoppedAndNeverJumpsBack) {
  const double realSeconds = steadySeconds();
  stopClocks(1'000'000);
  const double start = steadySeconds();
  for (int i = 0; i < 60; ++i) advanceClocks(1.0 / 60);
  EXPECT_NEAR(steadySeconds() - start, 1, 1e-6);
  EXPECT_EQ(wallMillis(), 1'001'000);
  setWallMillis(5);
  EXPECT_EQ(wallMillis(), 5);
  resumeClocks();
  EXPECT_GE(steadySeconds(), start + 0.999);
  EXPECT_GE(start, realSeconds);
  EXPECT_GT(wallMillis(), 1'700'000'000'000);
}

}  // namespace
