#include <sys/stat.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <stdexcept>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/LogFile.h"
#include "engine/draw/Font.h"
#include "engine/file/Files.h"
#include "engine/file/FolderLock.h"
#include "engine/scene/Director.h"
#include "host/DesktopHost.h"
#include "module/App.h"
#include "module/config/Paths.h"
#include "src/BuiltInServers.h"
#include "src/Steps.h"
#include "src/Trouble.h"

namespace {

constexpr const char* kTitle = "Tessarin";
constexpr const char* kHelp = R"(Flags:
  --server HOST:PORT  the configuration server to ask
  --home DIR          a folder for the game alone: its settings, caches and updates
  --off-screen        no window: plays a walk and leaves its pictures; so it is without a display
  --walk FILE         the walk to play; without one, a first visit, from the start to a boss
  --in-window         plays the walk in a window, with the display's own pointer
  --help
In the window F11 fills the screen, and leaves it.
)";

// Shows whoever has no display what the game is. Only the stand-ins can be told to lose a fish.
constexpr const char* kFirstVisit = R"(wait 3
picture start.png
lobby
picture lobby.png
tap kelpora
wait 1
picture zones.png
enter 1
wait 3
hold 640 420 4
picture room.png
catch 32
wait 1.5
picture boss.png
)";

bool hasDisplay() { return !(environment("DISPLAY") + environment("WAYLAND_DISPLAY")).empty(); }

struct Flags {
  std::string home, walk, server;
  bool offScreen = false, inWindow = false, help = false;

  explicit Flags(const std::vector<std::string>& words) {
    const std::map<std::string, std::string*> texts{
        {"--home", &home}, {"--walk", &walk}, {"--server", &server}};
    const std::map<std::string, bool*> switches{
        {"--off-screen", &offScreen}, {"--in-window", &inWindow}, {"--help", &help}};
    for (size_t i = 0; i < words.size(); ++i) {
      if (const auto flag = switches.find(words[i]); flag != switches.end())
        *flag->second = true;
      else if (const auto text = texts.find(words[i]); text != texts.end() && i + 1 < words.size())
        *text->second = words[++i];
      else
        throw std::invalid_argument("unknown or incomplete: " + words[i] + "\n" + kHelp);
    }
    home = std::filesystem::path(home.empty() ? usualHome() : home) / "";
    offScreen |= (!walk.empty() && !inWindow) || !hasDisplay();
  }
};

int play(const std::string& file, const std::string& server, BuiltInServers* servers) {
  std::string path, text = servers ? kFirstVisit : "wait 3\npicture start.png";
  if (!file.empty()) {
    path = std::filesystem::absolute(file);
    text = files().read(path).value_or("");
    if (text.empty()) throw std::runtime_error("no walk in " + file);
  }
  Walk walk(text, file, "pictures");
  addSteps(walk, server);
  if (servers)
    servers->addSteps(walk, path.substr(0, path.rfind('/') + 1));
  else
    Walk::inRealTime = true;
  const auto result = walk.run();
  std::printf("%sPictures are in %spictures/\n", result.failure.c_str(),
              files().writablePath().c_str());
  return result.passed ? EXIT_SUCCESS : EXIT_FAILURE;
}

int run(const Flags& flags) {
  setLogFile(flags.home + "log/errors.log");
#ifndef __SANITIZE_ADDRESS__  // which tells more
  logCrashes();
#endif
  const FolderLock lock(flags.home);  // two games would write over each other's settings
  Engine engine({.title = kTitle, .writablePath = flags.home, .offScreen = flags.offScreen});
  setSearchPaths();
  fonts().get();  // throws when there is none
  const Value settings = files().readJson("config/config.json");
  // What is installed is the package; no update changes that.
  DesktopHost host(files().readJson(paths().module + "config/config.json"));
  std::unique_ptr<BuiltInServers> servers;
  // A walk never meets a deployment's own servers by itself: it buys and claims.
  const bool isWalk = flags.offScreen || flags.inWindow;
  if (flags.server.empty() && (isWalk || settings["CONFIG_SERVER"]["host"].toText().empty())) {
    if (flags.offScreen) setWallMillis(kQuietHour);
    servers = std::make_unique<BuiltInServers>();
  }
  const std::string server = servers ? servers->address() : flags.server;
  const App app(server, servers ? servers->updateKey() : "");
  if (isWalk) return play(flags.walk, server, servers.get());
  engine.run();
  return EXIT_SUCCESS;
}

}  // namespace

int main(int count, char** words) {
  umask(077);  // what the home holds is the player's alone
  std::optional<Flags> flags;
  try {
    flags.emplace(std::vector<std::string>{words + 1, words + count});
    if (!flags->help) return run(*flags);
    std::fputs(kHelp, stdout);
    return EXIT_SUCCESS;
  } catch (const std::exception& error) {
    logError("%s", error.what());
    // Whoever started the game from a menu has no terminal to read.
    if (flags && !flags->offScreen && !flags->inWindow)
      showTrouble(kTitle, std::string("游戏无法启动\n\n") + error.what(), flags->home + "trouble/");
    return EXIT_FAILURE;
  }
}
