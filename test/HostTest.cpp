/*
 * Checks the calls that the program makes to its platform and the geometry of paths of travel.
 * Creating a DesktopHost or a ScriptedHost makes it the one that host() returns, so a test creates
 * one first, lets calls go through host(), and then reads what was recorded or sends a result by
 * hand. The travel test needs no host: it compares computed positions and headings with known
 * ones.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/PathPoint.h"
#include "host/DesktopHost.h"
#include "host/ScriptedHost.h"

namespace {

class Owner : public Object {};

TEST(Host, DesktopHasFactsButFewCalls) {
  DesktopHost desktop(Value{{"VQ_CHANNEL_W", "01234"}});
  EXPECT_EQ(host().facts.channel, "01234");
  EXPECT_EQ(host().facts.packageVersion, "8.0");
  EXPECT_EQ(host().call("getDeviceModel").value_or("unknow").toText(), "unknow");
  EXPECT_FALSE(host().installPackage("temp/new.apk"));
  {
    ScriptedHost phone({.platform = "android"});
    EXPECT_EQ(host().facts.platform, "android");
  }
  // The inner host has gone out of scope, so host() must return the desktop again.
  EXPECT_EQ(host().facts.platform, "windows");
}

TEST(Host, ReturnsImmediatelyAndReportsLater) {
  ScriptedHost phone;
  phone.results["getNetworkType"] = 3;
  EXPECT_EQ(host().call("getNetworkType").value_or(1).toInt(), 3);

  std::string reports;
  auto listener = [&](const Value& report) { reports += report.toText(); };
  auto owner = make<Owner>(), deletedOwner = make<Owner>();
  host().call("registerBatteryReceiver", {}, owner.get(), listener);
  host().call("registerBatteryReceiver", {}, deletedOwner.get(), listener);
  // A listener lasts only as long as its owner. Two were registered, yet the report must arrive
  // once, not as "80%80%".
  deletedOwner = nullptr;
  phone.sendResult("registerBatteryReceiver", "80%");
  EXPECT_EQ(reports, "80%");
}

TEST(Host, OpensWebAddressesOnly) {
  ScriptedHost phone;
  for (auto url :
       {"file:///etc/passwd", "javascript:alert(1)", "--help", "", "http://a b", "https://a\n"})
    EXPECT_FALSE(host().openUrl(url)) << url;
  EXPECT_TRUE(phone.calls.empty());
  EXPECT_TRUE(host().openUrl("HTTPS://example.com/?a=1&b=$(x)"));
  EXPECT_EQ(phone.calls.at(0).arguments.toText(), "HTTPS://example.com/?a=1&b=$(x)");
}

// The spiral's heading comes from its growth: in 2.25 turns, or 14.137 radians, the radius grows
// from 100 to 200. That is 7.07 outwards per radian against 200 along the circle, which tilts the
// heading by atan(7.07 / 200) = 2.0256 degrees.
TEST(Travel, PositionsAndHeadingsAreCorrect) {
  const Vec2 origin{10, 10}, right{110, 10}, up{10, 110}, farther{10, 210};
  struct {
    const char* description;
    PathPoint travel;
    Vec2 position;
    float heading;
  } cases[] = {
      {"line", pointOnLine(origin, up, 0.25f), {10, 35}, 90},
      {"curve, start", pointOnCurve(right, origin, up, 0), right, 180},
      {"curve, middle", pointOnCurve(right, origin, up, 0.5f), {35, 35}, 135},
      {"curve, end", pointOnCurve(right, origin, up, 1), up, 90},
      {"curve from its control point", pointOnCurve(origin, origin, up, 0), origin, 90},
      {"quarter, start", pointOnCircle(origin, right, up, 0, false, 0), right, 90},
      {"quarter, end", pointOnCircle(origin, right, up, 0, false, 1), up, 180},
      {"the other way, a third",
       pointOnCircle(origin, right, up, 0, true, 1 / 3.f),
       {10, -90},
       180},
      {"a whole turn, half-way", pointOnCircle(origin, up, up, 1, true, 0.5f), {10, -90}, 180},
      {"spiral, end", pointOnCircle(origin, right, farther, 2, false, 1), farther, 180 - 2.0256f},
      {"bounce off an edge",
       pointAfterBounces({0, 0, 1280, 720}, {640, 360}, 0, 700),
       {1220, 360},
       180},
      {"bounce off a corner",
       pointAfterBounces({0, 0, 100, 100}, {50, 50}, -135, 141.42136f),
       {50, 50},
       45},
  };
  for (auto& [description, travel, position, heading] : cases) {
    EXPECT_LT(travel.position.distance(position), 0.01f) << description;
    // The remainder lies between -180 and 180, so headings that differ by a whole turn, such as
    // -180 and 180, count as equal.
    EXPECT_NEAR(std::remainder(travel.heading - heading, 360), 0, 0.01f) << description;
  }
}

}  // namespace
