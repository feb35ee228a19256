// The stand-in servers as a program of their own, always at the same ports, so that a game finds
// them again after they were stopped and started.
#include <chrono>
#include <cstdio>
#include <thread>

#include "engine/Engine.h"
#include "module/config/Paths.h"
#include "peer/Peer.h"

int main() try {
  Engine engine({.writablePath = "/tmp/game-servers/", .offScreen = true});
  setSearchPaths();
  Peer peer(8083, 8084);
  std::printf("The stand-in servers are at %s\n", peer.configServer().c_str());
  while (true) {
    peer.poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());  // as a rule, others run already
}
