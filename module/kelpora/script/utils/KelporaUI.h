// The style of the game's home view and loading screen. It depends on the channel: see
// kelporaconfig/styles.json.
#pragma once

#include <string>

struct KelporaUI {
  std::string view;     // the name of the home view
  std::string path;     // the folder of its layout and pictures
  std::string loading;  // the picture of the loading screen
  bool tellsOffers;     // shows offers next to the shop

  static KelporaUI current();  // "UI0" if the game doesn't have the channel's style
};
