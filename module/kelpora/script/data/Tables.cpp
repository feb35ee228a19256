/*
 * Loads the tables when the Tables object is constructed. The member initializers in the header
 * call load() for the typed tables, which tables_ then owns while the public members refer to
 * them. The four plain JSON tables are read last.
 */
#include "module/kelpora/script/data/Tables.h"

#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableBaike.h"
#include "module/kelpora/script/data/TableCannonSkill.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "module/kelpora/script/data/TableEffects.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/TableRows.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/kelpora/script/data/Zones.h"

template <class Table, class... Arguments>
const Table& Tables::load(Arguments&&... arguments) {
  // A shared_ptr<void> made from a shared_ptr<Table> still deletes a Table, so one list can own
  // different types. The table itself doesn't move when others are added, so the reference stays
  // valid.
  return *static_cast<Table*>(tables_.emplace_front(std::make_shared<Table>(arguments...)).get());
}

// Members are initialized in the order of their declaration: tables_ must stay before the members
// that call load(), and fish before encyclopaedia, which gets it as an argument.
Tables::Tables()
    : plates(readTable("plates")),
      lottery(readTable("fish_fishLottery_config")),
      formations(readTable("formations")),
      guides(readTable("guides")) {}
