// Compares a full room (fish, four firing guns and flying coins) with the same fish that only play
// their animation. Also limits the number of draw calls.
#include <SDL2/SDL.h>

#include <cstdio>

#include "bench/FishingGame.h"
#include "module/kelpora/script/coins/Coins.h"

static int drawCalls = 0;

// Replaces SDL's function, to count the draw calls. It draws nothing: without a display SDL would
// draw in software, which takes longer than everything that is measured here.
extern "C" int SDL_RenderGeometryRaw(SDL_Renderer*, SDL_Texture*, const float*, int,
                                     const SDL_Color*, int, const float*, int, int, const void*,
                                     int, int) {
  ++drawCalls;
  return 0;
}

namespace {

constexpr int kSeats = 4, kFrameCount = FishingGame::kFrameCount, kFramesPerShot = 12,
              kFramesPerCatch = 10;
constexpr double kFrameSeconds = FishingGame::kFrameSeconds;
constexpr double kMaxRatio = 8;
constexpr int kMaxDrawCalls = 30;

void seatPlayers(KelporaPlaySceneController& controller) {
  Value people = Value::list();
  for (int seat = 0; seat < kSeats; ++seat)
    people.push({{"seat", seat}, {"playerId", 1 + seat}, {"nick", "player"}});
  controller.getGameData().userId = 1;
  controller.handleMsg({.name = "add_game_player_info", .data = {{"playerInfoList", people}}});
}

Value players() {
  Value records = Value::list();
  for (int seat = 0; seat < kSeats; ++seat)
    records.push({{"seat", seat}, {"gold", 1'000'000}, {"cannonLevel", 10}, {"cannonPower", 1}});
  return records;
}

}  // namespace

int main() {
  FishingGame game(2);
  seatPlayers(*game.controller);
  auto room = make<Room>(*game.controller);
  const double stationaryMillis =
      FishingGame::measureStationaryFish(*FishingGame::stationaryFish());
  const auto scene = FishingGame::show(make<Scene>());
  scene->addChild(room);
  const auto sendToRoom = [&](const char* name, const Value& record) {
    room->handleMsg({.name = name, .data = record});
  };
  sendToRoom("kvor_init_game", {{"curTime", 100'000}});
  sendToRoom("kvor_player_info", {{"players", players()}});

  FishField& field = *room->part<FishField>();
  FishingGame::fill(field);
  int frame = 0;
  const auto playFrame = [&] {
    if (frame % kFramesPerShot == 0)
      for (int seat = 0; seat < kSeats; ++seat)
        sendToRoom("kvor_bullet_create", {{"seat", seat},
                                          {"gold", 1'000'000},
                                          {"bulletId", frame * kSeats + seat},
                                          {"angle", (seat < 2 ? -1 : 1) * (30 + frame % 120)}});
    if (frame % kFramesPerCatch == 0) {  // ten coins each, which fly for at least two seconds
      Coins& coins = *room->part<Coins>();
      const int seat = frame / kFramesPerCatch % kSeats;
      coins.burst({float(100 + frame * 37 % 1000), float(200 + frame * 13 % 300)}, seat,
                  room->seat(seat)->purse().hold(500), 50);
    }
    ++frame;
  };

  std::vector<double> frameMillis;
  const double playingMillis = milliseconds([&] {
    for (int i = 0; i < kFrameCount; ++i)
      frameMillis.push_back(milliseconds([&] {
        playFrame();
        scene->updateTree(kFrameSeconds);
      }));
  });
  auto& canvas = *game.engine.canvas;
  std::vector<double> drawCallCounts, drawMillis;
  for (int i = 0; i < 60; ++i) {
    playFrame();
    scene->updateTree(kFrameSeconds);
    drawCalls = 0;
    drawMillis.push_back(milliseconds(
        [&] { canvas.drawFrame(director().designToFrame(), {}, [&] { scene->visit(canvas); }); }));
    drawCallCounts.push_back(drawCalls);
  }

  const double ratio = playingMillis / stationaryMillis;
  std::printf(
      "a full room with %zu fish: %.1f x the time of only playing the animation (limit %.0f), "
      "%.3f ms per frame, at most %.1f; %.0f draw calls (limit %d) in %.2f ms\n",
      field.all().size(), ratio, kMaxRatio, playingMillis / kFrameCount,
      std::ranges::max(frameMillis), median(drawCallCounts), kMaxDrawCalls, median(drawMillis));
  return ratio > kMaxRatio || median(drawCallCounts) > kMaxDrawCalls;
}
