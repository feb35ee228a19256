// Reads the game's tables as typed rows. A table is a JSON file in kelpora/res/kelporaconfig: a
// list of records, which contain only what differs from the defaults of the row type. A number can
// be written as its name in grow-ids.tsv or fish-types.tsv, and an enumerator as its own name:
//   {"growId": "WING_SEA_KING_ID", "name": "海神逆羽", "prob": 8, "unlockType": "ACTIVITY"}
// The columns of a row type are defined next to its table:
//   template <> const Columns<Wing>& columns<Wing>() {
//     static const Columns<Wing> all{{"growId", &Wing::growId}, …};
//     return all;
//   }
#pragma once

#include <algorithm>
#include <array>
#include <concepts>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/core/Value.h"

// The number for "EFT_Boss" or "KELPORA_GROW_LOCK". If the name is unknown, logs an error and
// returns 0.
int numberForName(std::string_view name);
void logUnknownName(std::string_view name);  // logs the error

// To use an enumeration in a table, define a function with its names in the order of the numbers:
//   static auto namesOf(Orientation) { return std::to_array<std::string_view>({"free", …}); }

template <class Row>
struct Column {
  template <class Cell, class Owner>
    requires std::derived_from<Row, Owner>
  Column(std::string_view name, Cell Owner::* member)
      : name(name),
        read([member](Row& row, const Value& value) { readCell(value, row.*member); }) {}

  std::string_view name;
  std::function<void(Row&, const Value&)> read;
};

template <class Row>
using Columns = std::vector<Column<Row>>;
template <class Row>
const Columns<Row>& columns();

template <class Row>
void readRow(const Value& record, Row& row) {
  for (const Field& field : record.fields()) {
    const Column<Row>* found = nullptr;
    for (const auto& column : columns<Row>())
      if (column.name == field.name) found = &column;
    found ? found->read(row, field.value) : logUnknownName(field.name);
  }
}

template <std::integral Number>
void readCell(const Value& value, Number& cell) {
  if constexpr (std::same_as<Number, bool>)
    cell = value.toBool();
  else
    cell = Number(value.isText() ? numberForName(value.toText()) : value.toInt());
}
template <std::floating_point Number>
void readCell(const Value& value, Number& cell) {
  cell = Number(value.toDouble());
}
inline void readCell(const Value& value, std::string& cell) { cell = value.toText(); }
// {"GOLD": 500, "DIAMOND": 20} becomes a list of items, {growId, value} each.
void readCell(const Value& value, Value& items);
inline void readCell(const Value& value, Vec2& cell) {
  cell = {float(value[0].toDouble()), float(value[1].toDouble())};
}
inline void readCell(const Value& value, Size& cell) {
  cell = {float(value[0].toDouble()), float(value[1].toDouble())};
}
template <class Enum>
  requires std::is_enum_v<Enum>
void readCell(const Value& value, Enum& cell) {
  const std::string text = value.toText();
  const auto names = namesOf(Enum{});
  const auto found = std::ranges::find(names, text);
  found == names.end() ? logUnknownName(text) : void(cell = Enum(found - names.begin()));
}
template <class Row>
  requires requires { columns<Row>(); } && std::is_class_v<Row>
void readCell(const Value& value, Row& row) {
  readRow(value, row);
}
template <class Item>
void readCell(const Value& value, std::vector<Item>& cells);  // a single value is a list of one
template <class Item, size_t size>
void readCell(const Value& value, std::array<Item, size>& cells) {
  for (size_t i = 0; i < size; ++i) readCell(value[i], cells[i]);
}
template <class Item>
void readCell(const Value& value, std::vector<Item>& cells) {
  cells.clear();
  if (!value.isList()) return readCell(value, cells.emplace_back());
  for (const Value& item : value) readCell(item, cells.emplace_back());
}

Value readTable(std::string_view name);  // the records of "wings.json"

template <class Row>
std::vector<Row> readRows(std::string_view table) {
  std::vector<Row> rows;
  for (const Value& record : readTable(table)) readRow(record, rows.emplace_back());
  return rows;
}

// The first row with this value in the column, or null if there is none.
template <class Row, class Cell, class Owner>
const Row* findRow(const std::vector<Row>& rows, Cell Owner::* member,
                   const std::type_identity_t<Cell>& value) {
  const auto found = std::ranges::find(rows, value, member);
  return found == rows.end() ? nullptr : &*found;
}
