// The decrees of the gods, which open caves, and the invitations and edicts beside them.
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/zones/ZoneNews.h"
#include "module/kelpora/script/zones/ZonePanel.h"

namespace {

// A god was invited often enough, and his gift is still there.
bool hasGift() {
  const Value& info = data().zones.get("fish_god_invite");
  const Value &wanted = info["targetTimes"], &done = info["finishTimes"], &taken = info["receive"];
  const size_t gods = std::min({info["godIds"].size(), wanted.size(), done.size(), taken.size()});
  for (size_t i = 0; i < gods; ++i)
    if (taken[i] == 0 && done[i].toInt() >= wanted[i].toInt()) return true;
  return false;
}

bool canCombine() {
  const Value& edicts = data().zones.get("dispatch_info")["compound"];
  return !edicts.isNull() && edicts.toInt() <= data().player.grow(Grow::Nine_Thunder_Edict);
}

const bool panel =
    addZonePanel("Node_yaoChiShenDi",
                 {.items = {Grow::YuZhi_Score}, .glows = [] {
                    return hasGift() || canCombine() ||
                           reachesDearest(data().zones.get("fish_god_cave_info")["godCaveCostInfo"],
                                          Grow::YuZhi_Score);
                  }});

const bool news = Room::hears({
    keeps("fish_god_invite"),  // what it lists are offers
    keeps("dispatch_info"),
    keeps("fish_god_cave_info"),
    sets("fish_god_cave_info"),
});

}  // namespace
