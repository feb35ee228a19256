// The buttons at the edges of a room. To add one, register it next to the code of the window that
// it opens:
//   const bool isWelfareButtonAdded = registerHudButton({.name = "Button_new",
//                                      .picture = "gameUI/newWelfare.png",
//                                      .text = "新手福利",
//                                      .open = [] { showPopup("NewWelfare"); },
//                                      .place = {Side::Left, 3},
//                                      .isInZone = [](const Zone& zone) { … }});
#pragma once

#include <cstdint>

#include "module/kelpora/script/room/HudEdges.h"

struct HudButton {
  enum Group {
    Edge,      // always visible
    Menu,      // in the menu, which folds out from the right
    FreeGold,  // in the row that folds out next to the free gold
  };

  std::string name, picture, text;
  std::function<void()> open;
  Group group = Edge;
  int order = 0;        // in its group
  EdgePlace place;      // for Edge buttons
  std::string feature;  // the lobby's feature whose switch and red dot it uses
  Room::InZone isInZone;

  bool isOn() const;
  bool hasRedDot() const;
};
bool registerHudButton(HudButton button);

// --- For parts that need more than a button ---
// Adds a layout of 1280 x 720 points. On a lower screen it is scaled down towards this side.
Node& addHudLayout(Node& part, Side side, const std::string& layout = "kelpora/res/hud/Side.csb");
Node& createHudButton(Node& parent, const HudButton& button, Vec2 position = {});
// Shows the time until `endTime`, a server time in ms. 0 hides it.
void showTimeLeft(Node& button, int64_t endTime, std::function<void()> ended = {},
                  bool withHours = true);
std::vector<HudButton> hudButtons(HudButton::Group group,
                                  const Zone& zone);  // without disabled ones
// Shows a row for a few seconds, or hides it if it is visible. A tap on one of its buttons hides
// it.
void toggleRow(Node& row);
Node& addToRow(Node& row, HudButton button, Vec2 position);
