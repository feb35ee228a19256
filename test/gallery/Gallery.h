// Everything that screens are built of, on a few pages, for people to look at. The pictures are
// made by gallery.walk.
#pragma once

#include <string>

#include "engine/scene/Node.h"

// A page stands in a layout of its own and is brought to life by a function, if it needs one.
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
void fillToolkit(Node& page);
void fillKit(Node& page);
void fillWindow(Node& page);

// Writes at the foot of the screen what has happened.
void report(const std::string& event);
