// Compares a full room (fish, four firing guns and flying coins) with the same fish that only play
// their animation. Also limits the number of draw calls.
#include <SDL2/SDL.h>

#include <cstdio>

#include "bench/FishingGame.h"
#include "module/kelpora/script/wins/Coins.h"

// Plays a room with four seats by sending it messages, and measures it in two parts. The first
// times 600 frames of shooting, catching and updating without drawing, for the ratio to the
// stationary fish. The second goes on for 60 frames and times just their drawing; the replaced SDL
// function raises this counter, which main() sets to 0 before each drawing. The exit code is 1 if
// the ratio or the median of the draw calls is above its limit.
static int drawCallCount = 0;

// Replaces SDL's function, to count the draw calls. It draws nothing: without a display SDL would
// draw in software, which takes longer than everything that is measured here.
extern "C" int SDL_RenderGeometryRaw(SDL_Renderer*, SDL_Texture*, const float*, int,
                                     const SDL_Color*, int, const float*, int, int, const void*,
                                     int, int) {
  ++drawCallCount;
  // 0 means success in SDL, so the caller goes on as after a real drawing.
  return 0;
}

namespace {

// At 60 frames per second, a gun fires every 12 / 60 = 0.2 seconds, and a burst of coins starts
// six times per second.
constexpr int kSeatCount = 4, kFrameCount = FishingGame::kFrameCount, kFramesPerShot = 12,
              kFramesPerCatch = 10;
constexpr double kFrameSeconds = FishingGame::kFrameSeconds;
constexpr double kMaxRatio = 8;
constexpr int kMaxDrawCalls = 30;

void addPlayers(KelporaPlaySceneController& controller) {
  Value playerInfos = Value::list();
  for (int seat = 0; seat < kSeatCount; ++seat)
    playerInfos.push({{"seat", seat}, {"playerId", 1 + seat}, {"nick", "player"}});
  // Player IDs are 1 + seat, so the own player is the one in seat 0.
  controller.getGameData().ownUserId = 1;
  controller.handleMsg({.name = "add_game_player_info", .data = {{"playerInfoList", playerInfos}}});
}

Value seatStates() {
  Value states = Value::list();
  for (int seat = 0; seat < kSeatCount; ++seat)
    states.push({{"seat", seat}, {"gold", 1'000'000}, {"cannonLevel", 10}, {"cannonPower", 1}});
  return states;
}

}  // namespace

int main() {
  FishingGame game(2);
  addPlayers(*game.controller);
  auto room = make<Room>(*game.controller);
  const double stationaryMillis =
      FishingGame::measureStationaryFish(*FishingGame::showStationaryFish());
  const auto scene = FishingGame::show(make<Scene>());
  scene->addChild(room);
  const auto sendToRoom = [&](const char* name, const Value& record) {
    room->handleMsg({.name = name, .data = record});
  };
  sendToRoom("kvor_init_game", {{"curTime", 100'000}});
  sendToRoom("kvor_player_info", {{"players", seatStates()}});

  FishField& field = *room->part<FishField>();
  FishingGame::addSwimmingFish(field);
  int frameNumber = 0;
  // Bullet IDs stay unique because frameNumber grows with each call, also across the two loops:
  // frame 12 gives 48 to 51, and frame 600 gives 2,400 to 2,403. Seats 0 and 1 get negative
  // angles, 2 and 3 positive ones, from 30 to 138 in steps of 12 before the sign.
  const auto shootAndCatch = [&] {
    if (frameNumber % kFramesPerShot == 0)
      for (int seat = 0; seat < kSeatCount; ++seat)
        sendToRoom("kvor_bullet_create",
                   {{"seat", seat},
                    {"gold", 1'000'000},
                    {"bulletId", frameNumber * kSeatCount + seat},
                    {"angle", (seat < 2 ? -1 : 1) * (30 + frameNumber % 120)}});
    if (frameNumber % kFramesPerCatch == 0) {  // ten coins each, which fly for at least two seconds
      Coins& coins = *room->part<Coins>();
      const int seat = frameNumber / kFramesPerCatch % kSeatCount;
      coins.burst({float(100 + frameNumber * 37 % 1000), float(200 + frameNumber * 13 % 300)}, seat,
                  room->seat(seat)->purse().holdBack(500), 50);
    }
    ++frameNumber;
  };

  std::vector<double> frameMillis;
  const double playingMillis = measureMillis([&] {
    for (int i = 0; i < kFrameCount; ++i)
      frameMillis.push_back(measureMillis([&] {
        shootAndCatch();
        scene->updateTree(kFrameSeconds);
      }));
  });
  auto& canvas = *game.engine.canvas;
  std::vector<double> drawCallCounts, drawMillis;
  for (int i = 0; i < 60; ++i) {
    shootAndCatch();
    scene->updateTree(kFrameSeconds);
    // Set after the update, so that the count covers this one drawing.
    drawCallCount = 0;
    drawMillis.push_back(measureMillis(
        [&] { canvas.drawFrame(director().designToFrame(), {}, [&] { scene->visit(canvas); }); }));
    drawCallCounts.push_back(drawCallCount);
  }

  // Both times cover 600 updates with 150 fish, so they can be divided directly.
  const double ratio = playingMillis / stationaryMillis;
  std::printf(
      "a full room with %zu fish: %.1f x the time of only playing the animation (limit %.0f), "
      "%.3f ms per frame, at most %.1f; %.0f draw calls (limit %d) in %.2f ms\n",
      field.allFish().size(), ratio, kMaxRatio, playingMillis / kFrameCount,
      std::ranges::max(frameMillis), median(drawCallCounts), kMaxDrawCalls, median(drawMillis));
  // With 60 values, median() takes the 31st smallest, so the check fails once 30 of these frames
  // exceed the limit.
  return ratio > kMaxRatio || median(drawCallCounts) > kMaxDrawCalls;
}
