// Compares a room with swimming fish and flying bullets with the same fish that only play their
// animation. Also limits the allocations: swimming needs none, but bullets request the outlines of
// all visible fish.
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <new>

#include "bench/FishingGame.h"
#include "module/kelpora/script/guns/Bullets.h"

static std::atomic<size_t> allocations = 0;

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

int main() {
  constexpr int kBullets = 20;             // as many as four firing guns have in the air
  constexpr size_t kMaxAllocations = 500;  // allocations per frame
  FishingGame game(1);
  auto room = make<Room>(*game.controller);
  FishField& field = *room->part<FishField>();
  Bullets& bullets = *room->part<Bullets>();
  const auto scene = FishingGame::show(make<Scene>());
  room->begin(100);
  scene->addChild(room);
  FishingGame::fill(field);
  field.updateTree(FishingGame::kFrameSeconds);

  SeatRecord seat;
  seat.seat = 1;
  std::vector<Shot> shots;
  for (int i = 0; i < kBullets; ++i)
    shots.push_back({.id = i + 1, .degrees = float(10 + 8 * i), .passesLeft = 1'000'000});
  bullets.shoot(seat, shots);
  const size_t previousAllocations = allocations;
  const double swimmingMillis = milliseconds([&] {
    for (int i = 0; i < FishingGame::kFrameCount; ++i) {
      field.updateTree(FishingGame::kFrameSeconds);
      bullets.updateTree(FishingGame::kFrameSeconds);
      room->clock.advanceBy(FishingGame::kFrameSeconds);
    }
  });
  const size_t allocationsPerFrame = (allocations - previousAllocations) / FishingGame::kFrameCount;

  const double ratio =
      swimmingMillis / FishingGame::measureStationaryFish(*FishingGame::stationaryFish());
  std::printf(
      "%zu swimming fish and %d bullets: %.1f x the time of only playing the animation (limit 8), "
      "%.3f ms and %zu allocations per frame (limit %zu)\n",
      field.all().size(), kBullets, ratio, swimmingMillis / FishingGame::kFrameCount,
      allocationsPerFrame, kMaxAllocations);
  return ratio > 8 || allocationsPerFrame > kMaxAllocations;
}
