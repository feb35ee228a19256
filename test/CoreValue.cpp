/*
 * Checks how a Value holding null, a boolean, a number, text, a list or a record is read, changed
 * and compared. Reading is lenient: a missing field or index gives null, and conversions fall back
 * to a default from the caller. Changing is stricter: push() on a record and at() beyond the end
 * of a list throw. The last test attaches a Schema, with which reading an undeclared field also
 * logs an error.
 */
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Schema.h"
#include "engine/core/Value.h"

namespace {

TEST(Value, MissingFieldsReturnDefaults) {
  const Value reply{{"gold", 0},
                    {"name", "Ann"},
                    {"fish", Value::list({1, 2.5, "3"})},
                    {"seat", {{"id", 7}, {"robot", false}}}};
  EXPECT_TRUE(reply.has("gold"));
  EXPECT_FALSE(reply.has("diamond"));
  EXPECT_EQ(reply["gold"].toInt(9), 0);
  EXPECT_EQ(reply["diamond"].toInt(9), 9);
  EXPECT_EQ(reply["seat"]["id"].toInt(), 7);
  EXPECT_EQ(reply["seat"]["nobody"][3]["x"].toText("-"), "-");
  EXPECT_EQ(reply["fish"].size(), 3u);
  EXPECT_TRUE(reply["fish"][3].isNull());
  EXPECT_TRUE(reply["fish"][-1].isNull());
  // The number 0 counts as true, unlike in C++; the boolean false doesn't.
  EXPECT_TRUE(reply["gold"]);
  EXPECT_FALSE(reply["seat"]["robot"]);
  EXPECT_EQ(describe(reply),
            R"({gold: 0, name: "Ann", fish: [1, 2.5, "3"], seat: {id: 7, robot: false}})");
}

TEST(Value, KindsAreConverted) {
  // 77 and "none" are the defaults passed below, so a row with them expects that conversion to
  // fail.
  struct Case {
    Value value;
    int64_t integer;
    double number;
    bool truth;
    std::string text;
  };
  // 9007199254740993 is 2^53 + 1, which a double can't hold, so toInt() must not go through one.
  // 1e300 is too large for int64_t and gives the default.
  const Case cases[] = {
      {true, 1, 1, true, "true"},
      {-3, -3, -3, true, "-3"},
      {2.75, 2, 2.75, true, "2.75"},
      {100000.0, 100000, 100000, true, "100000"},
      {" 12 ", 12, 12, true, " 12 "},
      {"1e3", 1000, 1000, true, "1e3"},
      {"9007199254740993", 9007199254740993, 9007199254740992.0, true, "9007199254740993"},
      {"true", 77, 77, true, "true"},
      {"false", 77, 77, false, "false"},
      {"12 fish", 77, 77, true, "12 fish"},
      {"nan(1)", 77, 77, true, "nan(1)"},
      {"", 77, 77, true, ""},
      {nullptr, 77, 77, true, "none"},
      {Value::list({5}), 77, 77, true, "none"},
      {1e300, 77, 1e300, true, "1e+300"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(describe(c.value));
    EXPECT_EQ(c.value.toInt(77), c.integer);
    EXPECT_EQ(c.value.toDouble(77), c.number);
    EXPECT_EQ(c.value.toBool(true), c.truth);
    EXPECT_EQ(c.value.toText("none"), c.text);
  }
}

TEST(Value, CopiesAreIndependent) {
  Value store{{"bag", {{"items", Value::list({1, 2})}}}};
  const Value copy = store;
  store.at("bag").at("items").push(3);
  store.at("bag").at("items").at(0) = "first";
  EXPECT_EQ(describe(copy), "{bag: {items: [1, 2]}}");
  EXPECT_EQ(describe(store), R"({bag: {items: ["first", 2, 3]}})");

  store.set("self", store);  // the record gets a copy of itself
  // The argument is a part of the record being changed. The merge must stay correct even if adding
  // items next to bag moves its source in memory.
  store.merge(store["bag"]);
  store.erase("bag");
  EXPECT_EQ(store["items"].size(), 3u);
  EXPECT_TRUE(store["self"].has("bag"));

  Value moved = std::move(store);
  EXPECT_TRUE(store.isNull());
  EXPECT_THROW(moved.push(1), ProgramError);
  EXPECT_THROW(moved.at("items").at(3), ProgramError);
}

TEST(Value, LongRecordsKeepTheirOrder) {
  Value table;
  for (int id = 0; id < 5000; ++id) table.set(std::to_string(id * 7), id);
  for (int id = 0; id < 5000; ++id) ASSERT_EQ(table[std::to_string(id * 7)].toInt(-1), id);
  const Value copy = table;
  table.erase("7");
  table.set("14", "changed");
  table.set("new", 1);
  EXPECT_FALSE(table.has("7"));
  EXPECT_EQ(table["34993"].toInt(), 4999);
  // Erasing 7 moves 14 up to index 1, and a changed field keeps its place. Lookup by name must
  // follow such shifts, as for 34993 = 4999 * 7 above.
  EXPECT_EQ(table.fields()[1].name, "14");
  EXPECT_EQ(table.fields().back().name, "new");
  EXPECT_EQ(copy["7"].toInt(), 1);
}

TEST(Value, EqualityComparesContent) {
  EXPECT_EQ(Value(1), Value(1.0));
  EXPECT_NE(Value(1), Value(true));
  EXPECT_NE(Value(0), Value());
  EXPECT_NE(Value("1"), Value(1));
  EXPECT_EQ((Value{{"a", 1}, {"b", Value::list({2})}}),
            (Value{{"b", Value::list({2.0})}, {"a", 1}}));
  EXPECT_NE((Value{{"a", 1}}), (Value{{"b", 1}}));
  EXPECT_NE(Value::list({1}), Value::list({1, 2}));
}

TEST(Value, UnknownFieldOfTypedRecordIsError) {
  struct Player : Schema {
    const std::string& name() const override { return name_; }
    bool has(std::string_view field) const override { return field == "gold"; }
    std::string name_ = "Player";
  } type;
  Value player = Value::record();
  player.setSchema(&type);
  // Empties the log, so that only errors from the reads below are compared.
  takeErrors();
  EXPECT_EQ(player["gold"].toInt(), 0);
  EXPECT_EQ(takeErrors(), "");
  EXPECT_EQ(player["glod"].toInt(), 0);
  EXPECT_EQ(takeErrors(), "Player has no field glod\n");
}

}  // namespace
