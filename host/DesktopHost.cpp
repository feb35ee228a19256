/*
 * Answers the program's calls by name with SDL functions, and takes the facts about the build from
 * the deployment's settings, with a fallback where one is missing. An operation that it doesn't
 * know gives an empty result, so the caller's own default applies.
 */
#include "host/DesktopHost.h"

#include <SDL_clipboard.h>
#include <SDL_misc.h>
#include <SDL_video.h>

#include <cstdlib>

std::string environmentVariable(const char* name) {
  const char* value = std::getenv(name);
  // A variable that isn't set gives null, from which no std::string may be built.
  return value ? value : "";
}

// XDG_DATA_HOME=/data gives "/data/tessarin". Without it, HOME=/home/user gives
// "/home/user/.local/share/tessarin", and without both the folder is below the current one.
std::string defaultHomeFolder() {
  const std::string dataFolder = environmentVariable("XDG_DATA_HOME"),
                    userHome = environmentVariable("HOME");
  return (dataFolder.empty() ? (userHome.empty() ? "." : userHome) + "/.local/share" : dataFolder) +
         "/tessarin";
}

DesktopHost::DesktopHost(const Value& settings)
    : Host({
          .channel = settings["VQ_CHANNEL_W"].toText("99501"),
          .packageVersion = settings["VQ_BIN_VERSION_W"].toText("8.0"),
          .appTitle = settings["VQ_APPNAME_W"].toText("Tessarin"),
          .copyright = settings["VQ_COPYRIGHT_W"].toText(),
      }) {}

std::optional<Value> DesktopHost::call(const std::string& operation, const Value& arguments,
                                       const Object*, Callback) {
  if (operation == "keepScreenOn") {
    arguments[0].toBool() ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    return true;
  }
  if (operation != "copyToClipboard") return {};
  // SDL returns 0 on success. A failed copy looks to the caller like an operation that isn't
  // available.
  if (SDL_SetClipboardText(arguments[0].toText().c_str()) != 0) return {};
  return true;
}

bool DesktopHost::openInBrowser(const std::string& url) { return SDL_OpenURL(url.c_str()) == 0; }
