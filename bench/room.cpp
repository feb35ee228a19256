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

constexpr int kSeats = 4, kFrames = FishingGame::kFrames, kShotEvery = 12, kCatchEvery = 10;
constexpr double kFrame = FishingGame::kFrame;
constexpr double kMostRatio = 8;
constexpr int kMostCalls = 30;

void sit(KelporaPlaySceneController& controller) {
  Value people = Value::list();
  for (int seat = 0; seat < kSeats; ++seat)
    people.push({{"seat", seat}, {"playerId", 1 + seat}, {"nick", "player"}});
  controller.getGameData().userId = 1;
  controller.handleMsg({.name = "add_game_player_info", .data = {{"playerInfoList", people}}});
}

Value players() {
  Value all = Value::list();
  for (int seat = 0; seat < kSeats; ++seat)
    all.push({{"seat", seat}, {"gold", 1'000'000}, {"cannonLevel", 10}, {"cannonPower", 1}});
  return all;
}

}  // namespace

int main() {
  FishingGame game(2);
  sit(*game.controller);
  auto room = make<Room>(*game.controller);
  const double beating = FishingGame::measureStationaryFish(*FishingGame::stationaryFish());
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
  const auto play = [&] {
    if (frame % kShotEvery == 0)
      for (int seat = 0; seat < kSeats; ++seat)
        sendToRoom("kvor_bullet_create", {{"seat", seat},
                                          {"gold", 1'000'000},
                                          {"bulletId", frame * kSeats + seat},
                                          {"angle", (seat < 2 ? -1 : 1) * (30 + frame % 120)}});
    if (frame % kCatchEvery == 0) {  // ten coins each, which fly for at least two seconds
      Coins& coins = *room->part<Coins>();
      const int seat = frame / kCatchEvery % kSeats;
      coins.burst({float(100 + frame * 37 % 1000), float(200 + frame * 13 % 300)}, seat,
                  room->seat(seat)->purse().hold(500), 50);
    }
    ++frame;
  };

  std::vector<double> slow;
  const double playing = milliseconds([&] {
    for (int i = 0; i < kFrames; ++i)
      slow.push_back(milliseconds([&] {
        play();
        scene->updateTree(kFrame);
      }));
  });
  auto& canvas = *game.engine.canvas;
  std::vector<double> calls, drawing;
  for (int i = 0; i < 60; ++i) {
    play();
    scene->updateTree(kFrame);
    drawCalls = 0;
    drawing.push_back(milliseconds(
        [&] { canvas.drawFrame(director().designToFrame(), {}, [&] { scene->visit(canvas); }); }));
    calls.push_back(drawCalls);
  }

  const double ratio = playing / beating;
  std::printf(
      "a full room with %zu fish: %.1f x the time of only playing the animation (limit %.0f), "
      "%.3f ms per frame, at most %.1f; %.0f draw calls (limit %d) in %.2f ms\n",
      field.all().size(), ratio, kMostRatio, playing / kFrames, std::ranges::max(slow),
      median(calls), kMostCalls, median(drawing));
  return ratio > kMostRatio || median(calls) > kMostCalls;
}
