// What the fishing game knows by heart: its fish, zones, cannons and items. The game owns them;
// they are read when it begins and go with it.
#pragma once

#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableBaike.h"
#include "module/kelpora/script/data/TableCannonSkill.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/TableUpgradeData.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/utils/InPlay.h"
#include "module/kelpora/script/utils/Rows.h"

struct Tables : InPlay<const Tables> {
  const TableFish fish;
  const FishPathConfig paths;
  const Zones zones;
  const TableCannonUpgrade cannons;
  const TableCannonSkill skills;
  const TableCannonSkin skins;
  const TableChiBangSkin wings;
  const TableItem items;
  const TableUpgradeData levels;
  const TableEffects effects;
  const Value plates = readTable("plates");  // what they say
  const TableBaike baike{fish};
  const ZoneLists zoneLists;
  const Value lottery = readTable("fish_fishLottery_config");  // of gold fish: grades, and sheets
  const Value formations = readTable("formations");  // of fish
  const KelporaResources resources;
};

inline const Tables& tables() { return Tables::inPlay(); }
