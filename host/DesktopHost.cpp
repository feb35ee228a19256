#include "host/DesktopHost.h"

#include <SDL_clipboard.h>
#include <SDL_misc.h>

#include <cstdlib>

std::string usualHome() {
  const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
  return (data && *data ? std::string(data) : std::string(home ? home : ".") + "/.local/share") +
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
  if (operation != "copyToClipboard") return {};
  if (SDL_SetClipboardText(arguments[0].toText().c_str()) != 0) return {};
  return true;
}

bool DesktopHost::browse(const std::string& url) { return SDL_OpenURL(url.c_str()) == 0; }
