// Compares a room with swimming fish and flying bullets with the same fish that only play their
// animation. Also limits the allocations: swimming needs none, but bullets request the outlines of
// all visible fish.
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <new>

#include "bench/FishingGame.h"
#include "module/kelpora/script/guns/Bullets.h"

static std::atomic<size_t> allocationCount = 0;

void* operator new(size_t size) {
  ++allocationCount;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

int main() {
  constexpr int kBulletCount = 20;  // as many as four firing guns have in the air
  constexpr size_t kMaxAllocationsPerFrame = 500;
  FishingGame game(1);
  auto room = make<Room>(*game.controller);
  FishField& field = *room->part<FishField>();
  Bullets& bullets = *room->part<Bullets>();
  const auto scene = FishingGame::show(make<Scene>());
  room->startAtServerTime(100);
  scene->addChild(room);
  FishingGame::addSwimmingFish(field);
  field.updateTree(FishingGame::kFrameSeconds);

  SeatRecord seat;
  seat.seatNumber = 1;
  std::vector<Shot> shots;
  for (int i = 0; i < kBulletCount; ++i)
    shots.push_back({.id = i + 1, .degrees = float(10 + 8 * i), .passThroughsLeft = 1'000'000});
  bullets.fireConfirmedShots(seat, shots);
  const size_t previousAllocationCount = allocationCount;
  const double swimmingMillis = measureMillis([&] {
    for (int i = 0; i < FishingGame::kFrameCount; ++i) {
      field.updateTree(FishingGame::kFrameSeconds);
      bullets.updateTree(FishingGame::kFrameSeconds);
      room->clock.advanceBy(FishingGame::kFrameSeconds);
    }
  });
  const size_t allocationsPerFrame =
      (allocationCount - previousAllocationCount) / FishingGame::kFrameCount;

  const double ratio =
      swimmingMillis / FishingGame::measureStationaryFish(*FishingGame::showStationaryFish());
  std::printf(
      "%zu swimming fish and %d bullets: %.1f x the time of only playing the animation (limit 8), "
      "%.3f ms and %zu allocations per frame (limit %zu)\n",
      field.allFish().size(), kBulletCount, ratio, swimmingMillis / FishingGame::kFrameCount,
      allocationsPerFrame, kMaxAllocationsPerFrame);
  return ratio > 8 || allocationsPerFrame > kMaxAllocationsPerFrame;
}
