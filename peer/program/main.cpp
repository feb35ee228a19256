// The stand-in servers as a program of their own, for whoever plays without the real ones.
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/Engine.h"
#include "module/config/Paths.h"
#include "peer/Peer.h"

int main(int argc, char** argv) {
  const int port = argc > 1 ? std::atoi(argv[1]) : 8083;
  Engine engine({.writablePath = "/tmp/game-peer/", .offScreen = true});
  setSearchPaths();
  Peer peer(PEER_FOLDER, port);
  std::printf("the stand-in servers listen at %s\n", peer.configServer().c_str());
  std::fflush(stdout);
  while (true) {
    peer.poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
}
