// The test servers as a separate program, which can be stopped and restarted while a game is
// running. At first they use free ports. After a restart they use the same ports, so that the game
// finds them.
//   servers [FOLDER]     the folder in which they save what the players own
// If servers for this folder are already running, the program only prints their address. Each game
// that ./play opens has a lock on games/ in this folder. The servers exit after the last game.
#include <sys/stat.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <thread>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/FolderLock.h"
#include "engine/file/Json.h"
#include "host/DesktopHost.h"
#include "module/config/Paths.h"
#include "peer/TestServers.h"

namespace {

constexpr const char *kPlayersFile = "players.json", *kPortsFile = "ports.json";

volatile std::sig_atomic_t mustStop = 0;

void sleepMillis(int milliseconds) {
  std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

void printAddress(const Value& ports) {
  std::printf("The test servers are at 127.0.0.1:%d\n", int(ports["config"].toInt()));
  std::fflush(stdout);
}

using Lock = std::unique_ptr<FolderLock>;
Lock tryLock(const std::string& folder) try {
  return std::make_unique<FolderLock>(files().writableFolder() + folder);
} catch (const std::runtime_error&) {
  return nullptr;  // another program has it
}

std::unique_ptr<TestServers> startServers(const Value& ports) try {
  return std::make_unique<TestServers>(int(ports["config"].toInt()), int(ports["game"].toInt()));
} catch (const std::runtime_error&) {
  return std::make_unique<TestServers>();  // another program has them
}

void savePlayers(TestServers& servers) {
  static std::string savedPlayers;
  const std::string players = toJson(servers.playersToSave());
  if (players != savedPlayers && files().write(kPlayersFile, players)) savedPlayers = players;
}

}  // namespace

int main(int argumentCount, char** arguments) try {
  if (argumentCount > 1 && arguments[1][0] == '-') {
    std::puts(
        "servers [FOLDER]     runs the test servers\n"
        "FOLDER is where they save the data of their players (default: "
        "~/.local/share/tessarin/servers)");
    return arguments[1] == std::string("--help") ? EXIT_SUCCESS : EXIT_FAILURE;
  }
  umask(077);  // other users can't read the files
  const std::string folder = argumentCount > 1 ? arguments[1] : defaultHomeFolder() + "/servers";
  Engine engine({.writableFolder = folder, .isOffScreen = true});
  resumeClocks();  // use the real time, since nothing steps this engine
  setSearchPaths();

  Lock gamesLock;  // taken for a moment to check whether games are running, and kept while exiting
  Lock serversLock;
  while (!(serversLock = tryLock(""))) {
    if (const Value ports = files().readJson(kPortsFile)) return printAddress(ports), EXIT_SUCCESS;
    sleepMillis(20);  // the other servers are just starting
  }
  Value ports = files().readJson(kPortsFile);
  files().remove(kPortsFile);
  const auto servers = startServers(ports);
  servers->restorePlayers(files().readJson(kPlayersFile));
  servers->game.areVisitsRandom = true;
  const std::string address = servers->configServerAddress();
  ports = {{"config", int(toNumber(address.substr(address.find(':') + 1)))},
           {"game", servers->game.port()}};
  files().writeJson(kPortsFile, ports);
  printAddress(ports);

  const auto requestStop = [](int) { mustStop = 1; };
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, requestStop);
  // Ignored if the program was started with nohup.
  if (std::signal(SIGHUP, requestStop) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
  constexpr double kSaveIntervalSeconds = 5;
  double nextSaveAt = 0, lastRequestAt = 0;
  servers->game.onRequest = [&](auto&&...) { lastRequestAt = steadySeconds(); };
  for (bool wereGamesRunning = false; !mustStop;
       sleepMillis(steadySeconds() < lastRequestAt + 1 ? 2 : 20)) {
    runAndReportErrors([&] { servers->poll(); });
    if (steadySeconds() < nextSaveAt) continue;
    nextSaveAt = steadySeconds() + kSaveIntervalSeconds;
    savePlayers(*servers);
    gamesLock = tryLock("games");
    if (gamesLock && wereGamesRunning) break;
    wereGamesRunning = !gamesLock;
    gamesLock = nullptr;
  }
  savePlayers(*servers);
} catch (const std::exception& error) {
  std::fprintf(stderr, "The test servers can't start: %s\n", error.what());
  return EXIT_FAILURE;
}
