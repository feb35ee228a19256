// Where the game's figures lie, and which ones a room needs from the start. Names and folders stand
// in kelporaconfig/figures.json; what a single zone needs beside them is a column of its own.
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

  // "game/animation/baokai/baokai" for "baokai"; a name that no folder is known of is a path.
  std::string figure(std::string_view name) const;
  std::string fishFigure(std::string_view fish) const;
  std::string sea(const Zone& zone) const;  // a layout

  // To be loaded while the way into the room is shown.
  std::vector<std::string> figuresOf(const Zone& zone, const TableFish& fish) const;

 private:
  const Value table_;
  std::map<std::string, std::string, std::less<>> paths_;
};
