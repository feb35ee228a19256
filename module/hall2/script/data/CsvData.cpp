#include "module/hall2/script/data/CsvData.h"

#include <algorithm>
#include <random>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "module/public/script/utils/Csv.h"
#include "module/sdk/network/NetworkHelper.h"

namespace {

const Value kNone;

CsvData::Table byId(const Value& rows, const char* id) {
  CsvData::Table table;
  for (const Value& row : rows) table.insert_or_assign(int(row[id].toInt()), row);
  return table;
}

}  // namespace

CsvData::CsvData() {
  updateJsonData();
  networkHelper().renewed.connect(this, [this] { updateJsonData(); });
}

void CsvData::updateJsonData() {
  for (const std::string& name : NetworkHelper::configNames()) {
    Value rows = networkHelper().configList(name);
    if (rows.isNull())
      rows = files().readJson("hall2/res/json/" + name + "_config.json")[name + "List"];
    tables_[name] = byId(rows, name == "game_task" ? "taskId" : "id");
  }
  for (const char* name : {"fishleve", "red"})
    tables_[name] = byId(loadcsv(textf("hall2/res/csv/%s.csv", name)), "id");
  tables_["levels"] = byId(files().readJson("kelpora/res/kelporaconfig/levels.json"), "lv");
  winners_.clear();
}

const CsvData::Table& CsvData::table(std::string_view name) const {
  const auto found = tables_.find(name);
  if (found == tables_.end())
    throw ProgramError("There is no configuration table " + std::string(name));
  return found->second;
}

const Value& CsvData::row(std::string_view name, int id) const {
  const Table& rows = table(name);
  const auto found = rows.find(id);
  return found == rows.end() ? kNone : found->second;
}

bool CsvData::checkItemIsTimeProp(int id) const { return getItem(id)["type"] == 5; }

bool CsvData::checkItemIsTimeSkill(int id) const {
  return checkItemIsTimeProp(id) && getKind(id) == ItemKind::Skill;
}

bool CsvData::checkItemIsCannon(int id) const { return getKind(id) == ItemKind::Cannon; }

Value CsvData::getGameShopByGroupType(int group) const {
  std::vector<Value> goods;
  for (const auto& [id, row] : table("GameShop"))
    if (row["groupType"] == group) goods.push_back(row);
  std::ranges::stable_sort(goods, std::greater{},
                           [](const Value& row) { return row["Sorting"].toInt(); });
  return goods;
}

const Value& CsvData::getGameShopByShopId(int shopId) const {
  for (const auto& [id, row] : table("GameShop"))
    if (row["shopId"].toInt() == shopId) return row;
  return kNone;
}

int CsvData::getGroupTypeByShopId(int shopId) const {
  return int(getGameShopByShopId(shopId)["groupType"].toInt());
}

bool CsvData::checkItemInThisShop(int group, int growId) const {
  return std::ranges::any_of(table("GameShop"), [&](const auto& entry) {
    const Value& row = entry.second;
    return row["groupType"] == group && getShopInfoGrowId(row)["growId"] == growId;
  });
}

Value CsvData::getShopInfoGrowId(const Value& row) {
  const auto prop = split(row["prop"].toText(), ",");
  if (prop.size() < 2) return {};
  return {{"growId", Value(prop[0]).toInt()}, {"growValue", Value(prop[1]).toInt()}};
}

const std::vector<std::string>& CsvData::getRandRedData(int kind) {
  std::vector<std::string>& winners = winners_[kind];
  if (!winners.empty()) return winners;
  for (const auto& [id, row] : table("red")) {
    const std::string what =
        kind == 1 ? "微信" + row["red_des"].toText() : row["red_des1"].toText();
    winners.push_back("恭喜玩家" + row["name"].toText() + "\n  成功兑换" + what);
  }
  std::ranges::shuffle(winners, std::mt19937(std::random_device{}()));
  if (winners.size() > 30) winners.resize(30);
  return winners;
}
