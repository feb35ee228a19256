/*
 * Turns replies of the server into changes of the player's counts or into kept records, and
 * compares prices with what the player has. sets() and adds() share booked(), which pairs a list
 * of ids with a list of values and passes each pair to a function. They differ only in whether a
 * value is the new total or an increase.
 */
#include "module/kelpora/script/zones/ZoneNews.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/pb/Tips.h"

namespace {

using Book = void (*)(Room& room, SeatRecord& own, int growId, int64_t value);

// Nothing is booked if the local player has no seat or the code of the reply isn't 0. The handler
// keeps views of the field names, so these must outlive it, as string literals do.
Room::Hearing booked(std::string_view reply, std::string_view ids, std::string_view values,
                     Book book) {
  return {reply, [ids, values, book](Room& room, const Value& reply) {
            SeatRecord* own = room.own();
            if (!own || codeOf(reply) != 0) return;
            for (const Value& item : itemsOf(reply[ids], reply[values]))
              book(room, *own, int(item["growId"].toInt()), item["value"].toInt());
          }};
}

// Gold goes through the room, other items through the seat. What win() returns is given back in
// the same statement, so no count stays held back here.
void add(Room& room, SeatRecord& own, int growId, int64_t value) {
  if (growId == Grow::GOLD)
    room.addGold(own, value);
  else
    own.win(growId, value).giveBack();
}

}  // namespace

Room::Hearing keeps(std::string_view reply) {
  return {reply, [reply](Room&, const Value& record) {
            if (codeOf(record) == 0) data().zones.keep(reply, record);
          }};
}

Room::Hearing sets(std::string_view reply, std::string_view ids, std::string_view values) {
  return booked(reply, ids, values, [](Room& room, SeatRecord& own, int growId, int64_t value) {
    growId == Grow::GOLD ? room.setGold(own, value) : own.setItem(growId, value);
  });
}

// Unlike with sets(), handling the same reply twice would count its items twice.
Room::Hearing adds(std::string_view reply, std::string_view ids, std::string_view values) {
  return booked(reply, ids, values, add);
}

// A price is a list even for a single item, because owns() goes through a list of {growId, value}.
Value priceIn(int growId, int64_t count) {
  return Value::list({{{"growId", growId}, {"value", count}}});
}

// An empty price counts as owned. Having exactly the required count is enough.
bool owns(const Value& price) {
  return std::ranges::all_of(price, [](const Value& item) {
    return data().player.grow(int(item["growId"].toInt())) >= item["value"].toInt();
  });
}

bool reachesDearest(const Value& offers, int score) {
  int64_t first = -1, dearest = -1;
  for (const Value& offer : offers) {
    if (!offer.has("needCostScore")) continue;
    const int64_t cost = offer["needCostScore"].toInt();
    if (first < 0)
      first = cost;
    else if (cost >= first)
      dearest = cost;
  }
  return dearest >= 0 && data().player.grow(score) >= dearest;
}
