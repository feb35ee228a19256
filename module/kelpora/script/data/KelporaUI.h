// The style of the game's home view and loading screen. It depends on the channel: see
// kelporaconfig/styles.json.
#pragma once

#include <string>

struct KelporaUI {
  std::string homeViewName;  // as in ViewRegistry
  std::string folder;        // the folder of its layout and pictures
  std::string loadingPicture;
  bool showsOffers;  // next to the shop

  static KelporaUI current();  // "UI0" if the game doesn't have the channel's style
};
