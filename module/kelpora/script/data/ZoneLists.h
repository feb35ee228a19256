// Lists for the windows of special zones: exchanges for colour cards, contents of boxes, and rules.
// They are in kelporaconfig/color-exchange.json, rewards.json and rules.json.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Value.h"
#include "module/game/def/Grow.h"

struct ColorExchange {
  int typeId = 0;       // the server's number for it
  Value cards, reward;  // items

  bool isAffordable() const;
};

class ZoneLists {
 public:
  ZoneLists();

  const std::vector<ColorExchange> colorExchanges;
  Value rewards(std::string_view name) const;  // by name: CaptainReward, FengYinBox, …
  std::vector<std::string> rules(std::string_view name) const;  // by name: CaptainGhostRule, …

 private:
  const Value rewards_, rules_;
};

// The beads of the secret sea, in the order in which its window shows them. The first five are the
// spirit beads, the last is the holy bead, which is made from them.
inline constexpr std::array kBeadIds{Grow::Shui_LingZhu, Grow::Huo_LingZhu, Grow::Feng_LingZhu,
                                     Grow::Lei_LingZhu,  Grow::Tu_LingZhu,  Grow::Sheng_LingZhu};
inline constexpr size_t kSpiritBeadKindCount = 5;
