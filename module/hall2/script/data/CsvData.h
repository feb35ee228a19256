// The configuration tables: in the server's version, or otherwise in that of the package.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Value.h"

// The category of an item, in the column "type2".
enum class ItemKind {
  None,
  Currency,
  Prop,
  Skill,
  Cannon,
  CardGameRole,
  CardGameScene,
  GameGift,
  Virtual,
  Parcel,
  MoneyPacket,
  PointsPacket,
  Title,
  TopicCoin,
  DayPoints,
  Achievement,
  Wing,
  Mahjong,
  HeadFrame,
  Coupon,
  Fleece
};

// The frames for avatars that players can own. The number is also the id of the item.
constexpr int kHeadFrames[] = {62001, 62002, 62003, 62004, 62005, 62006, 62007, 62008};

class CsvData : public Object {
 public:
  using Table = std::map<int, Value>;  // rows by id

  CsvData();

  // --- A row by its id; null if there is none ---
  // For everything with a grow id.
  const Value& getItem(int growId) const { return row("item", growId); }
  ItemKind getKind(int growId) const { return ItemKind(getItem(growId)["type2"].toInt()); }
  const Value& getMember(int vipLevel) const { return row("GameVip", vipLevel); }
  const Value& getSign(int day) const { return row("GameSign", day); }
  const Value& getHallTask(int taskId) const { return row("hall_tasks", taskId); }
  const Value& getGameTask(int taskId) const { return row("game_task", taskId); }
  const Value& getFishLeve(int level) const { return row("fishleve", level); }
  const Value& getExperience(int level) const { return row("levels", level); }
  const Table& table(std::string_view name) const;  // also "vip" and "expression"

  // --- Kinds of items ---
  bool checkItemIsTimeProp(int growId) const;   // it expires; a reward is a number of seconds
  bool checkItemIsTimeSkill(int growId) const;  // it expires; a reward is a number of days
  bool checkItemIsCannon(int growId) const;

  // --- The shop's goods ---
  Value getGameShopByGroupType(int goodsGroup) const;  // in the order of the shop
  const Value& getGameShopByShopId(int shopId) const;
  int getGroupTypeByShopId(int shopId) const;  // 0 if the goods are unknown
  bool checkItemInThisShop(int goodsGroup, int growId) const;
  // The item in a row, {growId, growValue}. Null if the row has none.
  static Value getShopInfoGrowId(const Value& row);

  // Up to 30 lines about players who won: money for kind 1, goods for kind 2. They are selected at
  // random by the first call and stay the same.
  const std::vector<std::string>& getRandRedData(int prizeKind);

 private:
  void updateJsonData();
  const Value& row(std::string_view tableName, int id) const;

  std::map<std::string, Table, std::less<>> tables_;
  std::map<int, std::vector<std::string>> winnerTexts_;  // by kind
};
