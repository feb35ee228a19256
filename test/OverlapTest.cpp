#include "engine/overlap/Overlap.h"

#include <gtest/gtest.h>

TEST(Overlap, ShapesMeetWhereTheyTouch) {
  const Shape square = Shape::box({20, 20}), ball = Shape::circle({0, 0}, 5);
  struct Case {
    Shape a, b;
    Vec2 apart;
    bool together;
  };
  const Case cases[] = {
      {ball, ball, {9, 0}, true},
      {ball, ball, {11, 0}, false},
      {square, ball, {14, 0}, true},
      {square, ball, {14, 14}, false},  // the corner is farther away
      {square, ball, {1, 1}, true},     // inside, touching no edge
      {square, square, {19, 19}, true},
      {square, square, {21, 0}, false},
  };
  for (const Case& c : cases) {
    auto moved = c.b.points;
    for (Vec2& point : moved) point += c.apart;
    EXPECT_EQ(meet(c.a.points.data(), c.a.points.size(), c.a.radius, moved.data(), moved.size(),
                   c.b.radius),
              c.together)
        << c.apart.x << ", " << c.apart.y;
  }
}

TEST(Overlap, APairBeginsOnceAndMayVanishInTheEvent) {
  auto layer = make<Node>();
  Node& fish = layer->addChild(make<Node>());
  Node& bullet = layer->addChild(make<Node>());
  Node& other = layer->addChild(make<Node>());
  Overlap overlap;
  int begun = 0;
  overlap.onBegin = [&](Node&, Node&) { ++begun; };
  overlap.add(fish, {Shape::box({40, 10})}, {.category = 1, .mask = 2});
  overlap.add(bullet, {Shape::circle({0, 0}, 4)}, {.category = 2, .mask = 1});
  overlap.add(other, {Shape::circle({0, 0}, 4)},
              {.category = 2, .mask = 1});  // of the bullet's own kind
  other.setPosition(500, 0);
  bullet.setPosition(0, 18);

  overlap.step();
  EXPECT_EQ(begun, 0);
  fish.setRotation(90);  // the shape turns with its node and reaches the bullet
  overlap.step();
  overlap.step();
  EXPECT_EQ(begun, 1);
  fish.setRotation(0);
  overlap.step();
  fish.setRotation(90);
  other.setPosition(0, -18);
  overlap.onBegin = [&](Node& a, Node& b) {
    ++begun;
    EXPECT_EQ(&a, &fish) << "the lower category comes first";
    EXPECT_NE(&b, &fish);
    a.removeFromParent();
  };
  overlap.step();  // two bullets reach the fish, but it is gone with the first
  EXPECT_EQ(begun, 2);
  overlap.step();
  EXPECT_EQ(overlap.count(), 2u);
}

TEST(Overlap, MayBeTestedNowAndThen) {
  Node fish, bullet;
  Overlap overlap;
  int begun = 0;
  overlap.onBegin = [&](Node&, Node&) { ++begun; };
  for (Node* node : {&fish, &bullet}) overlap.add(*node, {Shape::circle({0, 0}, 4)}, {});
  overlap.setTestEvery(3);
  for (const int expected : {0, 0, 1}) {
    overlap.step();
    EXPECT_EQ(begun, expected);
  }
}
