// The tables of the fishing game: fish, zones, cannons, items and others. They are read from
// kelpora/res/kelporaconfig when the game is opened, and freed when the player leaves it.
//
// To use a table, include its own header too:
//   #include "module/kelpora/script/data/TableFish.h"
//   const FishKind* kind = tables().fish.getRecordById(id);
#pragma once

#include <forward_list>
#include <memory>

#include "engine/core/Value.h"
#include "module/kelpora/script/utils/GameSingleton.h"

struct Tables : GameSingleton<const Tables> {
  Tables();

 private:
  template <class Table, class... With>
  const Table& own(With&&... with);  // in Tables.cpp, which includes all tables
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
  const Value plates;      // the texts of the plates that show a good catch
  const Value lottery;     // the grades and prizes of the gold fish lottery
  const Value formations;  // the formations that fish swim in
  const Value guides;      // the steps of the guides
};

inline const Tables& tables() { return Tables::instance(); }
