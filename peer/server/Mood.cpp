/*
 * Changes replies to suit a chosen style, in two separate steps. arrangeReplies takes all replies
 * to one request as a record by message name, moves the totals and can remove the lists of won
 * items. applyTo takes the content of a single message, changes its lists and then drops zeros.
 * The constructor turns words into the settings that both read.
 */
#include "peer/server/Mood.h"

#include <algorithm>
#include <functional>
#include <map>
#include <stdexcept>

#include "engine/core/Text.h"
#include "peer/server/Inventory.h"

namespace {

constexpr const char* kTotalsMessage = "PUSH_UPDATE_GROW_ACKC";

// Finds the list of counts for a list of item ids: "addGrowCnt" for "addGrowId". "" for other
// lists. The endings have no first letter, since it can be G or g.
std::string countsFieldOf(const Value& record, std::string_view idsField) {
  // The first pair whose two lists exist wins, so "growValue" is preferred to "growCnt" if a
  // record has both.
  for (const auto& [idsEnding, countsEnding] :
       {std::pair("rowId", "rowValue"), {"rowId", "rowCnt"}, {"rowIds", "rowValues"}}) {
    // Keeps what precedes the ending: "awardGrowIds" becomes "awardG" and then "awardGrowValues".
    const std::string countsField =
        std::string(idsField.substr(0, idsField.rfind("rowId"))) + countsEnding;
    if (idsField.ends_with(idsEnding) && record[idsField].isList() && record[countsField].isList())
      return countsField;
  }
  return "";
}

// Adds items until there are five, skipping those the pack already has and names without an id. A
// pack of two that has none of these gets DIAMOND, COUPON and KVOR_LOCK. Empty packs, and those
// whose lists differ in length, stay as they are.
void fillPack(Value& ids, Value& counts) {
  constexpr size_t kMaxItems = 5;
  for (const char* name : {"DIAMOND", "COUPON", "KVOR_LOCK", "KVOR_CONCH_ID", "GOLD"})
    if (!ids.empty() && ids.size() < kMaxItems && ids.size() == counts.size() && idOf(name) &&
        !ids.contains(idOf(name))) {
      ids.push(idOf(name));
      counts.push(10);
    }
}

// Both lists lose their ends, so the first item keeps its own count. Empty lists stay empty.
void cutPack(Value& ids, Value& counts) {
  for (Value* list : {&ids, &counts})
    while (list->size() > 1) list->eraseAt(list->size() - 1);
}

bool isLeaderboard(const Value& rows) {
  return (rows[0].has("nick") || rows[0].has("name")) && rows[0].has("rank");
}

// Needs at least one row, since each new row is a copy of the first and so has the same fields.
void fillLeaderboard(Value& rows) {
  constexpr size_t kMaxRows = 14;
  for (size_t rank = rows.size() + 1; rank <= kMaxRows; ++rank) {
    Value row = rows[0];
    for (const char* field : {"rank", "playerId"})
      row.set(field, row[field].toInt() + int64_t(rank));
    row.set(row.has("nick") ? "nick" : "name", "一个名字很长的老渔夫" + std::to_string(rank));
    rows.push(row);
  }
}

// Removes zeros, like servers whose message types can't distinguish 0 from a missing field.
Value withoutZeros(const Value& message) {
  // Changes a copy, so that erasing fields doesn't disturb the loop over the original. List
  // elements that are 0 stay, which keeps parallel lists aligned.
  Value result = message;
  for (size_t i = 0; message.isList() && i < message.size(); ++i)
    result.at(i) = withoutZeros(message[i]);
  for (const Field& field : message.fields()) {
    // The fallback of 1 keeps values that aren't numbers, such as lists and records.
    const bool isZero = field.value.isText() ? field.value == "" : field.value.toDouble(1) == 0;
    if (isZero && field.name != "gold")
      result.erase(field.name);
    else
      result.set(field.name, withoutZeros(field.value));
  }
  return result;
}

}  // namespace

Mood::Mood(const std::string& words) {
  const std::map<std::string, std::function<void()>> setters{
      {"no-zeros", [this] { sendsZeros = false; }},
      {"totals-first", [this] { totals = Totals::First; }},
      {"totals-alone", [this] { totals = Totals::Alone; }},
      {"totals-never", [this] { totals = Totals::Never; }},
      {"rich", [this] { lists = Lists::Rich; }},
      {"poor", [this] { lists = Lists::Poor; }},
      {"slow", [this] { isSlow = true; }}};
  // Later words override earlier ones for the same setting: "rich poor" gives poor lists, though
  // is() is then true for both.
  for (const std::string& word : split(words, " ")) {
    if (word.empty()) continue;
    const auto found = setters.find(word);
    if (found == setters.end())
      throw std::invalid_argument("unknown mood \"" + word + "\": peer/server/Mood.h lists them");
    found->second();
    words_.insert(word);
  }
}

// Without a totals message, nothing is removed even in the mood "totals-alone", since the win
// would then be reported nowhere.
Value Mood::arrangeReplies(Value replies) const {
  if (!replies.has(kTotalsMessage) || totals == Totals::Last || totals == Totals::Never)
    return replies;
  Value orderedReplies{{internedFieldName(kTotalsMessage), replies[kTotalsMessage]}};
  // The totals are already in front, so the loop must not meet them again.
  replies.erase(kTotalsMessage);
  for (const Field& reply : replies.fields()) {
    // Fields are erased from this copy while the loops read the original.
    Value message = reply.value;
    if (totals == Totals::Alone)
      for (const Field& field : reply.value.fields())
        if (const std::string countsField = countsFieldOf(reply.value, field.name);
            !countsField.empty()) {
          message.erase(field.name);
          message.erase(countsField);
        }
    orderedReplies.set(reply.name, message);
  }
  return orderedReplies;
}

Value Mood::applyTo(const Value& message) const {
  // Lists come first, so that zeros copied into added rows are dropped as well.
  const Value result = lists == Lists::Usual ? message : withChangedLists(message);
  return sendsZeros ? result : withoutZeros(result);
}

// Goes through nested records and lists to any depth. Packs are changed only where they are in a
// row of a list.
Value Mood::withChangedLists(const Value& message) const {
  if (!message.isRecord()) return message;
  const bool isRich = lists == Lists::Rich;
  Value result = message;
  for (const Field& field : message.fields()) {
    if (field.value.isRecord()) result.set(field.name, withChangedLists(field.value));
    if (!field.value[0].isRecord()) continue;
    Value rows = Value::list();
    for (const Value& row : field.value) {
      // Inner lists are changed first. The names of the packs then come from the original row, so
      // the loop doesn't run over the record that it changes.
      Value changedRow = withChangedLists(row);
      for (const Field& idsField : row.fields())
        if (const std::string countsField = countsFieldOf(row, idsField.name); !countsField.empty())
          (isRich ? fillPack : cutPack)(changedRow.at(idsField.name), changedRow.at(countsField));
      rows.push(changedRow);
    }
    if (isLeaderboard(rows) && isRich)
      fillLeaderboard(rows);
    else if (isLeaderboard(rows))
      rows = Value::list();
    // Rich lists never become empty, so there is a last row here. Poor ones can be, but the check
    // of isRich comes first.
    if (isRich && rows[rows.size() - 1].has("rankMax"))
      rows.at(rows.size() - 1).set("rankMax", 1'000'000);
    result.set(field.name, rows);
  }
  return result;
}
