// Lists for the windows of special zones: exchanges for colour cards, contents of boxes, and rules.
// They are in kelporaconfig/color-exchange.json, rewards.json and rules.json.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Value.h"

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
