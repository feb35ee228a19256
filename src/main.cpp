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
#include "src/StartError.h"
#include "src/Steps.h"

namespace {

constexpr const char* kTitle = "Tessarin";
constexpr const char* kHelp = R"(Flags:
  --server HOST:PORT  the configuration server to use
  --home DIR          the folder for settings, caches and updates (default: ~/.local/share/tessarin,
                      for walks a folder in it)
  --off-screen        opens no window, plays a walk and saves its pictures in the home folder
  --walk FILE         the walk to play: a test script, see docs/walks.md
  --in-window         plays the walk in a window, with the real mouse pointer
  --help              shows these flags
In the window, F11 switches to full screen and back.
)";

// The walk that is played without a display and without --walk. It needs the built-in servers,
// since `server` and `catch` are commands to them.
constexpr const char* kFirstVisit = R"(server fact gunLevel 500
lobby
wait 9                # until the card on the left shows the activities
picture lobby.png
tap kelpora
wait 3
picture zones.png
enter 7
wait 18               # until the news bar is empty
hold 640 360 3
catch 29
hold 800 400 1.3
picture room.png
enter 1
wait 17
hold 640 360 3
catch 32
wait 1.5
picture boss.png
)";

bool hasDisplay() { return !(environment("DISPLAY") + environment("WAYLAND_DISPLAY")).empty(); }

struct Flags {
  std::string home, walk, server;
  bool offScreen = false, inWindow = false, help = false;
  bool isWalk() const { return offScreen || inWindow; }

  explicit Flags(const std::vector<std::string>& arguments) {
    const std::map<std::string, std::string*> texts{
        {"--home", &home}, {"--walk", &walk}, {"--server", &server}};
    const std::map<std::string, bool*> switches{
        {"--off-screen", &offScreen}, {"--in-window", &inWindow}, {"--help", &help}};
    for (size_t i = 0; i < arguments.size(); ++i) {
      if (const auto flag = switches.find(arguments[i]); flag != switches.end())
        *flag->second = true;
      else if (const auto text = texts.find(arguments[i]);
               text != texts.end() && i + 1 < arguments.size())
        *text->second = arguments[++i];
      else
        throw std::invalid_argument("unknown or incomplete flag: " + arguments[i] + "\n" + kHelp);
    }
    offScreen |= (!walk.empty() && !inWindow) || !hasDisplay();
    // A walk agrees to the terms, registers a guest and may log in with another account. So it uses
    // other data than the player.
    if (home.empty())
      home = defaultHome() + (!isWalk() ? "" : walk.empty() ? "/first-visit" : "/walks");
    home = std::filesystem::path(home) / "";
  }
};

int play(const std::string& file, const std::string& server, BuiltInServers* servers) {
  std::string path, walkName = "a first visit", text = kFirstVisit;
  if (!servers) walkName = "the first screen", text = "wait 3\npicture start.png";
  if (!file.empty()) {
    walkName = file;
    path = std::filesystem::absolute(file);
    text = files().read(path).value_or("");
    if (text.empty()) throw std::runtime_error("the walk is missing or empty: " + file);
  }
  Walk walk(text, file, "pictures");
  addSteps(walk, server);
  if (servers)
    servers->addSteps(walk, path.substr(0, path.rfind('/') + 1));
  else
    Walk::inRealTime = true;
  const auto result = walk.run();
  std::printf("%sPlayed %s. The pictures are in %spictures/\n", result.failure.c_str(),
              walkName.c_str(), files().writablePath().c_str());
  return result.passed ? EXIT_SUCCESS : EXIT_FAILURE;
}

int run(const Flags& flags) {
  setLogFile(flags.home + "log/errors.log");
#ifndef __SANITIZE_ADDRESS__  // its reports say more
  logCrashes();
#endif
  const FolderLock lock(flags.home);  // two games would overwrite each other's settings
  Engine engine({.title = kTitle, .writablePath = flags.home, .offScreen = flags.offScreen});
  setSearchPaths();
  fonts().get();  // throws if there is none
  const Value settings = files().readJson("config/config.json");
  // Information about the installed package, which no update changes.
  DesktopHost host(files().readJson(paths().module + "config/config.json"));
  std::unique_ptr<BuiltInServers> servers;
  // By default a walk never uses the servers of a deployment, because it buys and claims things.
  if (flags.server.empty() &&
      (flags.isWalk() || settings["CONFIG_SERVER"]["host"].toText().empty())) {
    if (flags.offScreen) setWallMillis(kTestStartTime);
    servers = std::make_unique<BuiltInServers>();
  }
  const std::string server = servers ? servers->address() : flags.server;
  const App app(server, servers ? servers->updateKey() : "");
  if (flags.isWalk()) return play(flags.walk, server, servers.get());
  engine.run();
  return EXIT_SUCCESS;
}

}  // namespace

int main(int count, char** arguments) {
  umask(077);  // other users can't read the player's files
  std::optional<Flags> flags;
  try {
    flags.emplace(std::vector<std::string>{arguments + 1, arguments + count});
    if (!flags->help) return run(*flags);
    std::fputs(kHelp, stdout);
    return EXIT_SUCCESS;
  } catch (const std::exception& error) {
    logError("%s", error.what());
    // A player who started the game from a menu has no terminal.
    if (flags && !flags->isWalk())
      showStartError(kTitle, std::string("游戏无法启动\n\n") + error.what(),
                     flags->home + "trouble/");
    return EXIT_FAILURE;
  }
}
