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
  std::string figurePath(std::string_view figureName) const;
  std::string fishFigurePath(std::string_view fishName) const;
  std::string backgroundLayout(const Zone& zone) const;  // the path of a layout

  // The figures to load while the loading screen is visible.
  std::vector<std::string> figurePathsOf(const Zone& zone, const TableFish& fishTable) const;

 private:
  const Value figuresTable_;
  std::map<std::string, std::string, std::less<>> pathByFigure_;
};
