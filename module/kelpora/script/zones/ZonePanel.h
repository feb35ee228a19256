// The panel of a special zone at the top of its room. It shows what the player has collected, glows
// if there is something to do, and opens the zone's window. Each panel is a row next to the zone's
// own code, with the "hudPanel" of zones.json as its name:
//   const bool panel = addZonePanel("Node_yaoChiShenDi",
//                                   {.items = {Grow::YuZhi_Score}, .glows = hasSomething});
// The panel is redrawn when the stores change. data().zones has the replies to the "hudAsks".
#pragma once

#include "module/kelpora/script/room/Room.h"

struct ZonePanel {
  std::vector<int> items;              // each with a picture and a count
  std::string (*getText)() = nullptr;  // a text instead of the items
  int textItem = 0;                    // the item whose picture is next to the text
  float (*filledPercent)() = nullptr;  // a bar behind the text, in percent
  bool (*glows)() = nullptr;
  bool (*ignoresTaps)() = nullptr;  // if true, taps are ignored
  const char* popup = "";           // "" for the window of the zone

  struct {
    const char* text = "";
    std::string (*getText)() = nullptr;  // instead of "text"
    bool (*isReady)() = nullptr;         // shines if true; otherwise it is grey, but works
    void (*act)(Room& room) = nullptr;   // null: opens the window, too
  } button;
};
bool addZonePanel(std::string_view node, const ZonePanel& panel);

Node* zonePanel(const Room& room);  // null if the zone has no panel
