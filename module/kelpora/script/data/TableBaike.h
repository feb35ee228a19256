// The encyclopaedia of fish, kelporaconfig/baike.json: a list of all fish, and one of special fish
// with descriptions.
#pragma once

#include <string>
#include <vector>

class TableFish;

struct BaikeEntry {
  std::string picture;  // in the folder baike/
  std::string name, des;
  int fishKindId = 0;  // the id of a FishKind; 0 for none
  int baseValue = 0;   // coins at cannon level 1
  int rank = 0;        // 0 ordinary, 1 elite, 2 boss
};

class TableBaike {
 public:
  explicit TableBaike(const TableFish& fishTable);

  std::vector<BaikeEntry> allfish, specialfish;
};
