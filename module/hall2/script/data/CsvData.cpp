/*
 * Loads the configuration tables into maps by id and answers lookups in them. The constructor
 * fills them, and each table that the network helper reports as loaded fills them all again. An
 * unknown table name throws an error, while an unknown id gives a null row. Callers get references
 * into the maps, which shouldn't be kept across a reload.
 */
#include "module/hall2/script/data/CsvData.h"

#include <algorithm>
#include <random>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "module/public/script/utils/Csv.h"
#include "module/sdk/network/NetworkHelper.h"

namespace {

// Lets the lookups return a reference even when there is no row.
const Value kNoRow;

CsvData::Table rowsById(const Value& rows, const char* idColumn) {
  CsvData::Table table;
  // If an id occurs twice, the later row wins.
  for (const Value& row : rows) table.insert_or_assign(int(row[idColumn].toInt()), row);
  return table;
}

}  // namespace

CsvData::CsvData() {
  updateJsonData();
  networkHelper().onTableLoaded.connect(this, [this] { updateJsonData(); });
}

void CsvData::updateJsonData() {
  for (const std::string& name : NetworkHelper::replaceableTableNames()) {
    // The server's rows come first. Without them the packaged file is read: for "game_task" that
    // is game_task_config.json with the list "game_taskList".
    Value rows = networkHelper().tableRows(name);
    if (rows.isNull())
      rows = files().readJson("hall2/res/json/" + name + "_config.json")[name + "List"];
    tables_[name] = rowsById(rows, name == "game_task" ? "taskId" : "id");
  }
  for (const char* name : {"fishleve", "red"})
    tables_[name] = rowsById(loadcsv(textf("hall2/res/csv/%s.csv", name)), "id");
  tables_["levels"] = rowsById(files().readJson("kelpora/res/kelporaconfig/levels.json"), "lv");
  // The lines are made from the table "red", so the next call has to build them from the new rows.
  winnerTexts_.clear();
}

const CsvData::Table& CsvData::table(std::string_view name) const {
  const auto found = tables_.find(name);
  if (found == tables_.end())
    throw ProgramError("There is no configuration table " + std::string(name));
  return found->second;
}

const Value& CsvData::row(std::string_view tableName, int id) const {
  const Table& rows = table(tableName);
  const auto found = rows.find(id);
  return found == rows.end() ? kNoRow : found->second;
}

bool CsvData::checkItemIsTimeProp(int growId) const { return getItem(growId)["type"] == 5; }

bool CsvData::checkItemIsTimeSkill(int growId) const {
  return checkItemIsTimeProp(growId) && getKind(growId) == ItemKind::Skill;
}

bool CsvData::checkItemIsCannon(int growId) const { return getKind(growId) == ItemKind::Cannon; }

Value CsvData::getGameShopByGroupType(int goodsGroup) const {
  std::vector<Value> goods;
  for (const auto& [id, row] : table("GameShop"))
    if (row["groupType"] == goodsGroup) goods.push_back(row);
  // The highest "Sorting" comes first. Equal ones stay in the order of their ids, because the map
  // is read in that order and the sort is stable.
  std::ranges::stable_sort(goods, std::greater{},
                           [](const Value& row) { return row["Sorting"].toInt(); });
  return goods;
}

// The table is keyed by id and not by shopId, so this goes through the rows and takes the first
// match.
const Value& CsvData::getGameShopByShopId(int shopId) const {
  for (const auto& [id, row] : table("GameShop"))
    if (row["shopId"].toInt() == shopId) return row;
  return kNoRow;
}

int CsvData::getGroupTypeByShopId(int shopId) const {
  return int(getGameShopByShopId(shopId)["groupType"].toInt());
}

bool CsvData::checkItemInThisShop(int goodsGroup, int growId) const {
  return std::ranges::any_of(table("GameShop"), [&](const auto& entry) {
    const Value& row = entry.second;
    return row["groupType"] == goodsGroup && getShopInfoGrowId(row)["growId"] == growId;
  });
}

// The column "prop" holds the id and the count: "1001,5" gives growId 1001 and growValue 5.
// Further parts are ignored.
Value CsvData::getShopInfoGrowId(const Value& row) {
  const auto idAndCount = split(row["prop"].toText(), ",");
  if (idAndCount.size() < 2) return {};
  return {{"growId", Value(idAndCount[0]).toInt()}, {"growValue", Value(idAndCount[1]).toInt()}};
}

// The lines are kept for each kind until the tables are loaded again, which also ends the life of
// the returned reference's contents.
const std::vector<std::string>& CsvData::getRandRedData(int prizeKind) {
  std::vector<std::string>& texts = winnerTexts_[prizeKind];
  if (!texts.empty()) return texts;
  for (const auto& [id, row] : table("red")) {
    const std::string prize =
        prizeKind == 1 ? "微信" + row["red_des"].toText() : row["red_des1"].toText();
    texts.push_back("恭喜玩家" + row["name"].toText() + "\n  成功兑换" + prize);
  }
  // Shuffled before the list is cut to 30, so that any row of the table can be among them.
  std::ranges::shuffle(texts, std::mt19937(std::random_device{}()));
  if (texts.size() > 30) texts.resize(30);
  return texts;
}
