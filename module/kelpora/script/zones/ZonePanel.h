// The panel of a special zone at the top of its room. It shows what the player has collected, glows
// if there is something to do, and opens the zone's window. Each panel is a row next to the zone's
// own code, with the "hudPanel" of zones.json as its name:
//   const bool isPanelAdded = addZonePanel(
//       "Node_yaoChiShenDi", {.itemIds = {Grow::YuZhi_Score}, .isGlowing = hasSomething});
// The panel is redrawn when data().player, zones or fishRooms change. data().zoneRecords has the
// replies to the requests in Zone::panelRequests.
#pragma once

#include "module/kelpora/script/room/Room.h"

struct ZonePanelOptions {
  std::vector<int> itemIds;               // each with a picture and a count
  std::string (*getText)() = nullptr;     // a text instead of the items
  int textIconItemId = 0;                 // the item whose picture is next to the text
  float (*getFilledPercent)() = nullptr;  // a bar behind the text, in percent
  bool (*isGlowing)() = nullptr;
  bool (*ignoresTaps)() = nullptr;  // if true, taps are ignored
  const char* popupKey = "";        // "" for the window of the zone

  struct {
    const char* text = "";
    std::string (*getText)() = nullptr;     // instead of "text"
    bool (*isReady)() = nullptr;            // shines if true; otherwise it is grey, but works
    void (*onClick)(Room& room) = nullptr;  // null: opens the window, too
  } button;
};
bool addZonePanel(std::string_view nodeName, const ZonePanelOptions& options);

Node* zonePanelNode(const Room& room);  // null if the zone has no panel
