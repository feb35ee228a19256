#include "host/DesktopHost.h"

#include <SDL_misc.h>

DesktopHost::DesktopHost(const Value& settings)
    : Host({
          .channel = settings["VQ_CHANNEL_W"].toText("99501"),
          .packageVersion = settings["VQ_BIN_VERSION_W"].toText("8.0"),
          .appTitle = settings["VQ_APPNAME_W"].toText("Tessarin"),
          .copyright = settings["VQ_COPYRIGHT_W"].toText(),
      }) {}

bool DesktopHost::browse(const std::string& url) { return SDL_OpenURL(url.c_str()) == 0; }
