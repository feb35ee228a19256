// What the windows of the special zones list: trades for colour cards, the contents of boxes,
// rules. They stand in kelporaconfig/color-exchange.json, rewards.json and rules.json.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Value.h"

struct ColorExchange {
  int typeId = 0;       // by which the server knows it
  Value cards, reward;  // items

  bool isAffordable() const;
};

class ZoneLists {
 public:
  ZoneLists();

  const std::vector<ColorExchange> colorExchange;
  Value rewards(std::string_view box) const;  // items: CaptainReward, FengYinBox, …
  std::vector<std::string> rules(std::string_view play) const;  // CaptainGhostRule, …

 private:
  const Value rewards_, rules_;
};
