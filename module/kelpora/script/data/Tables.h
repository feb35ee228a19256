// What the fishing game knows by heart: its fish, zones, cannons and items. The game owns them;
// they are read when it begins and go with it. Who asks one includes its header.
#pragma once

#include <forward_list>
#include <memory>

#include "engine/core/Value.h"
#include "module/kelpora/script/utils/InPlay.h"

struct Tables : InPlay<const Tables> {
  Tables();

 private:
  template <class Table, class... With>
  const Table& own(With&&... with);  // in Tables.cpp, which alone knows them all
  std::forward_list<std::shared_ptr<void>> tables_;

 public:
  const class TableFish& fish = own<TableFish>();
  const class FishPathConfig& paths = own<FishPathConfig>();
  const class Zones& zones = own<Zones>();
  const class TableCannonUpgrade& cannons = own<TableCannonUpgrade>();
  const class TableCannonSkill& skills = own<TableCannonSkill>();
  const class TableCannonSkin& skins = own<TableCannonSkin>();
  const class TableChiBangSkin& wings = own<TableChiBangSkin>();
  const class TableItem& items = own<TableItem>();
  const class TableEffects& effects = own<TableEffects>();
  const class TableBaike& baike = own<TableBaike>(fish);
  const class ZoneLists& zoneLists = own<ZoneLists>();
  const class KelporaResources& resources = own<KelporaResources>();
  const Value plates;      // what they say
  const Value lottery;     // of gold fish: grades, and sheets
  const Value formations;  // of fish
  const Value guides;      // the steps
};

inline const Tables& tables() { return Tables::inPlay(); }
