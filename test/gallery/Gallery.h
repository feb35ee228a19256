// The gallery shows all screen elements on a few pages, for people to look at. The test script
// gallery.walk opens each page and saves pictures.
#pragma once

#include <string>

#include "engine/node/Node.h"

// A page of the gallery. "fill" adds what its layout can't contain; it may be null.
struct GalleryPage {
  std::string title, layout;
  void (*fill)(Node& page);
};

void fillTexts(Node& page);
void fillWidgets(Node& page);
void fillViews(Node& page);
void fillWheel(Node& page);
void fillClips(Node& page);
void fillActions(Node& page);
void fillEases(Node& page);
void fillAnimations(Node& page);
void fillRoom(Node& page);
void fillEffects(Node& page);
void fillSdkControls(Node& page);      // the controls in module/sdk/ui
void fillLobbyComponents(Node& page);  // the components of the lobby
void fillWindow(Node& page);           // a window with a list, as an example for new windows

// Writes an event at the lower edge of the screen.
void showEvent(const std::string& event);
