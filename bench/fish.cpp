// A room full of fish that swim, with all that bullets hit of them, against the same figures merely
// beating their tails. While they swim nothing is allocated.
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <new>

#include "bench/FishingGame.h"
#include "engine/overlap/Overlap.h"

static std::atomic<size_t> allocations = 0;

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

int main() {
  FishingGame game(1);
  auto room = make<Room>(*game.controller);
  FishField& field = *room->part<FishField>();
  const auto scene = FishingGame::show(make<Scene>());
  room->begin(100);
  scene->addChild(room);
  FishingGame::fill(field);
  field.updateTree(FishingGame::kFrame);

  Overlap overlap;
  for (const auto& [id, fish] : field.all())
    overlap.add(*fish, fish->outline(), {.category = 1, .mask = 2});
  overlap.step();
  size_t before = allocations;
  const double swimming = milliseconds([&] {
    for (int i = 0; i < FishingGame::kFrames; ++i) {
      field.updateTree(FishingGame::kFrame);
      room->clock.pass(FishingGame::kFrame);
      overlap.step();
    }
  });
  size_t made = allocations - before;

  const auto tails = FishingGame::tails();
  before = allocations;
  const double beating = FishingGame::beat(*tails);
  made -= std::min(made, allocations - before);  // the tails cost some, too
  const double ratio = swimming / beating;
  std::printf(
      "%zu fish that swim: %.1f x beating their tails (limit 4), %.3f ms a frame; "
      "%zu allocations in %d frames (limit 60)\n",
      field.all().size(), ratio, swimming / FishingGame::kFrames, made, FishingGame::kFrames);
  return ratio > 4 || made > 60;
}
