// The stand-in servers as a program of their own: "servers" listens at ports 8083 and 8084, so that
// a game finds them again after they were stopped and started; "servers 9000" at 9000 and 9001, and
// "servers 0" at free ones.
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "module/config/Paths.h"
#include "peer/Peer.h"

int main(int count, char** words) try {
  const int port = count > 1 ? int(toNumber(words[1])) : 8083;
  Engine engine({.writablePath = "/tmp/game-servers/", .offScreen = true});
  freeClocks();  // nobody steps this engine
  setSearchPaths();
  Peer peer(port, port ? port + 1 : 0);
  std::printf("The stand-in servers are at %s\n", peer.configServer().c_str());
  std::fflush(stdout);
  while (true) {
    guarded([&] { peer.poll(); });
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "The stand-in servers can't start: %s\n", error.what());
  return EXIT_FAILURE;
}
