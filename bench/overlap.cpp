// The overlap test of 200 fish and 160 bullets against the same shapes as sensors of a physics
// library.
#include <box2d/box2d.h>

#include <cmath>
#include <cstdio>

#include "bench/Measure.h"
#include "engine/overlap/Overlap.h"

namespace {

// Moves the same fish and bullets through the engine's overlap test and through a physics world,
// and counts the overlaps that begin. A mover's place depends on its start values and the frame
// number alone, so both sides see the same movement in each round. Filters let fish meet bullets,
// but not their own kind. Building the nodes and bodies is outside the timed frames. The median of
// five ratios decides the exit code.
constexpr int kFish = 200, kBullets = 160, kFrames = 600;

struct Mover {
  Vec2 start, speed;
  float turn;

  // Goes back and forth between 0 and 1280 in x, and 0 and 720 in y, without a jump: way.x = 100
  // gives 1180, 1300 gives 20, and 2560 gives 1280 again, as 0 does.
  Vec2 at(int frame) const {
    const Vec2 way = start + speed * float(frame);
    return {std::abs(std::fmod(way.x, 2560.f) - 1280), std::abs(std::fmod(way.y, 1440.f) - 720)};
  }
  float angle(int frame) const { return turn * float(frame); }
};

std::vector<Mover> movers(int count, float speed, uint32_t seed) {
  // Keeps the upper 24 bits, which a float holds exactly, so results go from 0 to just below 1.
  // The fixed seeds give the same movers in each run.
  const auto random = [&] {
    return float((seed = seed * 1664525 + 1013904223) >> 8) / float(1 << 24);
  };
  std::vector<Mover> made;
  for (int i = 0; i < count; ++i)
    made.push_back(
        {{random() * 2560, random() * 1440}, {speed * random(), speed * random()}, random() * 2});
  return made;
}

const std::vector<Vec2> kFishOutline{{-60, 0}, {-20, 24}, {40, 20}, {60, 0}, {40, -20}, {-20, -24}};
const Size kBulletBox{16, 30};
const auto fish = movers(kFish, 3, 1), bullets = movers(kBullets, 15, 2);

double timeOf(const auto& frame) {
  return milliseconds([&] {
    for (int i = 0; i < kFrames; ++i) frame(i);
  });
}

double ours(size_t& met) {
  auto layer = make<Node>();
  Overlap overlap;
  overlap.onBegin = [&](Node&, Node&) { ++met; };
  std::vector<std::pair<Node*, const Mover*>> nodes;
  const auto add = [&](const Mover& mover, Shape shape, Overlap::Filter filter) {
    Node& node = layer->addChild(make<Node>());
    overlap.add(node, {std::move(shape)}, filter);
    nodes.push_back({&node, &mover});
  };
  for (const auto& mover : fish)
    add(mover, Shape::polygon(kFishOutline), {.category = 1, .mask = 2});
  for (const auto& mover : bullets) add(mover, Shape::box(kBulletBox), {.category = 2, .mask = 1});
  return timeOf([&](int frame) {
    for (auto& [node, mover] : nodes) {
      node->setPosition(mover->at(frame));
      node->setRotation(-mover->angle(frame));
    }
    overlap.step();
  });
}

double library(size_t& met) {
  struct Counter : b2ContactListener {
    size_t& met;
    explicit Counter(size_t& met) : met(met) {}
    void BeginContact(b2Contact*) override { ++met; }
  } counter(met);
  // Declared after the counter, so that it is destroyed first: the world keeps a pointer to its
  // listener.
  b2World world({0, 0});
  world.SetContactListener(&counter);
  constexpr float kMetre = 32;  // the library likes small numbers
  std::vector<std::pair<b2Body*, const Mover*>> bodies;
  const auto add = [&](const Mover& mover, const b2PolygonShape& shape, uint16 category,
                       uint16 mask) {
    b2BodyDef definition;
    // The library makes no contact between two bodies unless one is dynamic, and it stops updating
    // contacts while both sleep.
    definition.type = b2_dynamicBody;
    definition.allowSleep = false;
    b2FixtureDef fixture;
    fixture.shape = &shape;
    fixture.isSensor = true;
    fixture.filter.categoryBits = category;
    fixture.filter.maskBits = mask;
    b2Body* body = world.CreateBody(&definition);
    body->CreateFixture(&fixture);
    bodies.push_back({body, &mover});
  };
  b2PolygonShape fishShape, bulletShape;
  std::vector<b2Vec2> outline;
  for (const Vec2 point : kFishOutline) outline.push_back({point.x / kMetre, point.y / kMetre});
  fishShape.Set(outline.data(), int32(outline.size()));
  // SetAsBox takes half the width and height: 8 / 32 = 0.25 and 15 / 32 = 0.46875.
  bulletShape.SetAsBox(kBulletBox.width / 2 / kMetre, kBulletBox.height / 2 / kMetre);
  for (const auto& mover : fish) add(mover, fishShape, 1, 2);
  for (const auto& mover : bullets) add(mover, bulletShape, 2, 1);
  return timeOf([&](int frame) {
    for (auto& [body, mover] : bodies) {
      const Vec2 at = mover->at(frame);
      body->SetTransform({at.x / kMetre, at.y / kMetre}, mover->angle(frame) * b2_pi / 180);
    }
    // Sensors report contacts but push nothing, so one iteration for velocities and one for
    // positions is enough.
    world.Step(1 / 60.f, 1, 1);
  });
}

}  // namespace

int main() {
  std::vector<double> ratios;
  size_t metHere = 0, metThere = 0;
  for (int round = 0; round < 5; ++round) {
    // Both functions just add to their counter, so without this the rounds would pile up. The
    // printed counts are those of the last round.
    metHere = metThere = 0;
    const double here = ours(metHere);
    ratios.push_back(here / library(metThere));
  }
  const double ratio = median(ratios);
  std::printf(
      "overlap of 200 fish and 160 bullets: %.2f x the physics library (limit 0.5); met %zu, %zu\n",
      ratio, metHere, metThere);
  return ratio > 0.5;
}
