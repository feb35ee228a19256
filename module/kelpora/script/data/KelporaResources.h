// The paths of the game's figures, and the figures that a room needs from the start. Names and
// folders are in kelporaconfig/figures.json. Figures for a single zone are in columns of
// zones.json.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Value.h"

class TableFish;
struct Zone;

class KelporaResources {
 public:
  KelporaResources();

  // "game/animation/baokai/baokai" for "baokai". An unknown name is returned as it is: it is a
  // path.
  std::string figure(std::string_view name) const;
  std::string fishFigure(std::string_view fish) const;
  std::string sea(const Zone& zone) const;  // a layout

  // The figures to load while the loading screen is visible.
  std::vector<std::string> figuresOf(const Zone& zone, const TableFish& fish) const;

 private:
  const Value table_;
  std::map<std::string, std::string, std::less<>> paths_;
};
