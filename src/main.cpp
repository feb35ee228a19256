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
constexpr const char* kHelpText = R"(Flags:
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
constexpr const char* kFirstVisitWalk = R"(server fact gunLevel 500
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

bool hasDisplay() {
  return !(environmentVariable("DISPLAY") + environmentVariable("WAYLAND_DISPLAY")).empty();
}

struct Flags {
  std::string homeFolder, walkFile, serverAddress;
  bool isOffScreen = false, playsWalkInWindow = false, showsHelp = false;
  bool playsWalk() const { return isOffScreen || playsWalkInWindow; }

  explicit Flags(const std::vector<std::string>& arguments) {
    const std::map<std::string, std::string*> textFlags{
        {"--home", &homeFolder}, {"--walk", &walkFile}, {"--server", &serverAddress}};
    const std::map<std::string, bool*> switchFlags{{"--off-screen", &isOffScreen},
                                                   {"--in-window", &playsWalkInWindow},
                                                   {"--help", &showsHelp}};
    for (size_t i = 0; i < arguments.size(); ++i) {
      if (const auto switchFlag = switchFlags.find(arguments[i]); switchFlag != switchFlags.end())
        *switchFlag->second = true;
      else if (const auto textFlag = textFlags.find(arguments[i]);
               textFlag != textFlags.end() && i + 1 < arguments.size())
        *textFlag->second = arguments[++i];
      else
        throw std::invalid_argument("unknown or incomplete flag: " + arguments[i] + "\n" +
                                    kHelpText);
    }
    isOffScreen |= (!walkFile.empty() && !playsWalkInWindow) || !hasDisplay();
    // A walk agrees to the terms, registers a guest and may log in with another account. So it uses
    // other data than the player.
    if (homeFolder.empty())
      homeFolder = defaultHomeFolder() + (!playsWalk()       ? ""
                                          : walkFile.empty() ? "/first-visit"
                                                             : "/walks");
    homeFolder = std::filesystem::path(homeFolder) / "";
  }
};

int playWalk(const std::string& walkFile, const std::string& serverAddress,
             BuiltInServers* builtInServers) {
  std::string walkPath, walkName = "a first visit", walkText = kFirstVisitWalk;
  if (!builtInServers) walkName = "the first screen", walkText = "wait 3\npicture start.png";
  if (!walkFile.empty()) {
    walkName = walkFile;
    walkPath = std::filesystem::absolute(walkFile);
    walkText = files().read(walkPath).value_or("");
    if (walkText.empty()) throw std::runtime_error("the walk is missing or empty: " + walkFile);
  }
  Walk walk(walkText, walkFile, "pictures");
  addSteps(walk, serverAddress);
  if (builtInServers)
    builtInServers->addServerSteps(walk, walkPath.substr(0, walkPath.rfind('/') + 1));
  else
    Walk::runsInRealTime = true;
  const auto result = walk.run();
  std::printf("%sPlayed %s. The pictures are in %spictures/\n", result.failure.c_str(),
              walkName.c_str(), files().writableFolder().c_str());
  return result.passed ? EXIT_SUCCESS : EXIT_FAILURE;
}

int runGame(const Flags& flags) {
  setLogFile(flags.homeFolder + "log/errors.log");
#ifndef __SANITIZE_ADDRESS__  // its reports say more
  installCrashHandler();
#endif
  const FolderLock lock(flags.homeFolder);  // two games would overwrite each other's settings
  Engine engine(
      {.title = kTitle, .writableFolder = flags.homeFolder, .isOffScreen = flags.isOffScreen});
  setSearchPaths();
  fonts().get();  // throws if there is none
  const Value settings = files().readJson("config/config.json");
  // Information about the installed package, which no update changes.
  DesktopHost host(files().readJson(paths().moduleFolder + "config/config.json"));
  std::unique_ptr<BuiltInServers> builtInServers;
  // By default a walk never uses the servers of a deployment, because it buys and claims things.
  if (flags.serverAddress.empty() &&
      (flags.playsWalk() || settings["CONFIG_SERVER"]["host"].toText().empty())) {
    if (flags.isOffScreen) {  // a walk begins on the same day and at the same hour everywhere
      setenv("TZ", "CST-8", 1);
      tzset();
      setWallMillis(kTestStartMillis);
    }
    builtInServers = std::make_unique<BuiltInServers>();
  }
  const std::string serverAddress =
      builtInServers ? builtInServers->configServerAddress() : flags.serverAddress;
  const App app(serverAddress, builtInServers ? builtInServers->updateKey() : "");
  if (flags.playsWalk()) return playWalk(flags.walkFile, serverAddress, builtInServers.get());
  engine.run();
  return EXIT_SUCCESS;
}

}  // namespace

int main(int argumentCount, char** arguments) {
  umask(077);  // other users can't read the player's files
  std::optional<Flags> flags;
  try {
    flags.emplace(std::vector<std::string>{arguments + 1, arguments + argumentCount});
    if (!flags->showsHelp) return runGame(*flags);
    std::fputs(kHelpText, stdout);
    return EXIT_SUCCESS;
  } catch (const std::exception& error) {
    logError("%s", error.what());
    // A player who started the game from a menu has no terminal.
    if (flags && !flags->playsWalk())
      showStartError(kTitle, std::string("游戏无法启动\n\n") + error.what(),
                     flags->homeFolder + "trouble/");
    return EXIT_FAILURE;
  }
}
