// How the game's entrance looks, by the style that a channel has: kelporaconfig/styles.json.
#pragma once

#include <string>

struct KelporaUI {
  std::string view;     // where a zone is chosen
  std::string path;     // of that view's layout and pictures
  std::string loading;  // the picture on the way in
  bool tellsOffers;     // beside the shop

  static KelporaUI current();  // "UI0" for a style that the game does not have
};
