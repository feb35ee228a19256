// The encyclopaedia of fish, kelporaconfig/baike.json: all of them, and the special ones with what
// a player should know of each.
#pragma once

#include <string>
#include <vector>

class TableFish;

struct BaikeEntry {
  std::string picture;  // below baike/
  std::string name, des;
  int kind = 0;  // of fish, where it is one
  int point = 0;
  int rank = 0;  // 0 ordinary, 1 elite, 2 boss
};

class TableBaike {
 public:
  explicit TableBaike(const TableFish& fish);

  std::vector<BaikeEntry> allfish, specialfish;
};
