// The buttons at the edges of a room. Whoever brings a window of the room brings the way to it, as
// a row beside its code:
//   const bool welfare = addHudButton({.name = "Button_new",
//                                      .picture = "gameUI/newWelfare.png",
//                                      .text = "新手福利",
//                                      .open = [] { showPopup("NewWelfare"); },
//                                      .place = {Corner::Left, 3},
//                                      .inZone = [](const Zone& zone) { … }});
#pragma once

#include <cstdint>

#include "module/kelpora/script/hud/HudEdges.h"

struct HudButton {
  enum Row {
    Edge,  // always there
    Menu,  // folds out with the menu, from the right
    Free,  // folds out beside the free gold
  };

  std::string name, picture, text;
  std::function<void()> open;
  Row row = Edge;
  int order = 0;        // in its row
  EdgePlace place;      // or at an edge
  std::string feature;  // of the lobby: its switch and its red dot
  Room::InZone inZone;

  bool isOn() const;
  bool hasNews() const;
};
bool addHudButton(HudButton button);

// --- For what is more than a button ---
// A layout of 1280 x 720 points that shrinks towards an edge on a lower screen.
Node& addHudSide(Node& part, Corner corner, const std::string& layout = "kelpora/res/hud/Side.csb");
Node& showHudButton(Node& parent, const HudButton& button, Vec2 place = {});
void showTimeOn(Node& button, int64_t ends, std::function<void()> over = {}, bool hours = true);
std::vector<HudButton> hudButtons(HudButton::Row row, const Zone& zone);  // that are on
// Shows a row for a moment, or hides it when it is shown; so does a tap on one of its buttons.
void foldOut(Node& row);
Node& addToFolded(Node& row, HudButton button, Vec2 place);
