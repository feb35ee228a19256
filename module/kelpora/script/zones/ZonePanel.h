// The panel of a special zone at the top of its room: what it counts, whether something waits, and
// the way to its window. Each is a row beside the zone's own code, by the "hudPanel" of zones.json:
//   const bool panel = addZonePanel("Node_yaoChiShenDi",
//                                   {.items = {Grow::YuZhi_Score}, .glows = hasSomething});
// What it shows follows the stores; data().zones has the replies to the "hudAsks".
#pragma once

#include "module/kelpora/script/room/Room.h"

struct ZonePanel {
  std::vector<int> items;            // with a picture and a count each
  std::string (*words)() = nullptr;  // in place of them
  int about = 0;                     // the item that they count
  float (*filled)() = nullptr;       // percent: a bar behind the words
  bool (*glows)() = nullptr;
  bool (*isShut)() = nullptr;  // takes no taps for now
  const char* opens = "";      // a popup; "": the window of the zone

  struct {
    const char* text = "";
    std::string (*words)() = nullptr;  // in place of the text
    bool (*isReady)() = nullptr;       // it shines; else it is grey, and can be tapped all the same
    void (*act)(Room& room) = nullptr;  // else it opens the window, too
  } button;
};
bool addZonePanel(std::string_view node, const ZonePanel& panel);

Node* zonePanel(const Room& room);  // as it is shown; null where the zone has none
