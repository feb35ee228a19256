// The stand-in servers as a program of their own: "servers" listens at ports 8083 and 8084, so that
// a game finds them again after they were stopped and started, and its players what they had;
// "servers 9000" at 9000 and 9001, and "servers 0" at free ones, where everybody is new.
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "module/config/Paths.h"
#include "peer/Peer.h"

namespace {

volatile std::sig_atomic_t isOver = 0;

void keep(Peer& peer, const std::string& file) {
  static std::string kept;
  const std::string now = toJson(peer.players());
  if (now != kept && files().write(file, now)) kept = now;
}

}  // namespace

int main(int count, char** words) try {
  const int port = count > 1 ? int(toNumber(words[1])) : 8083;
  Engine engine({.writablePath = "/tmp/game-servers/", .offScreen = true});
  freeClocks();  // nobody steps this engine
  setSearchPaths();
  Peer peer(port, port ? port + 1 : 0);
  std::printf("The stand-in servers are at %s\n", peer.configServer().c_str());
  std::fflush(stdout);

  const std::string file = textf("players-%d.json", port);
  if (port) peer.bringBack(files().readJson(file));
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isOver = 1; });
  constexpr double kPause = 5;
  for (double next = steadySeconds() + kPause; !isOver;) {
    guarded([&] { peer.poll(); });
    if (port && steadySeconds() > next) {
      keep(peer, file);
      next = steadySeconds() + kPause;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  if (port) keep(peer, file);
} catch (const std::exception& error) {
  std::fprintf(stderr, "The stand-in servers can't start: %s\n", error.what());
  return EXIT_FAILURE;
}
