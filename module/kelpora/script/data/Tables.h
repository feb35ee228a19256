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
#include "module/kelpora/script/data/GameSingleton.h"

struct Tables : GameSingleton<const Tables> {
  Tables();

 private:
  template <class Table, class... Arguments>
  const Table& load(Arguments&&... arguments);  // in Tables.cpp, which includes all tables
  std::forward_list<std::shared_ptr<void>> tables_;

 public:
  const class TableFish& fish = load<TableFish>();
  const class FishPathConfig& fishPaths = load<FishPathConfig>();
  const class Zones& zones = load<Zones>();
  const class TableCannonUpgrade& cannons = load<TableCannonUpgrade>();
  const class TableCannonSkill& energySkills = load<TableCannonSkill>();
  const class TableCannonSkin& skins = load<TableCannonSkin>();
  const class TableChiBangSkin& wings = load<TableChiBangSkin>();
  const class TableItem& items = load<TableItem>();
  const class TableEffects& effects = load<TableEffects>();
  const class TableBaike& encyclopaedia = load<TableBaike>(fish);
  const class ZoneLists& zoneLists = load<ZoneLists>();
  const class KelporaResources& resources = load<KelporaResources>();
  const Value plates;      // the texts of the plates that show a good catch
  const Value lottery;     // the grades and prizes of the gold fish lottery
  const Value formations;  // the formations that fish swim in
  const Value guides;      // the steps of the guides
};

inline const Tables& tables() { return Tables::instance(); }
