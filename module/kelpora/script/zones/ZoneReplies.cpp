/*
 * Each function makes a handler that ignores a reply with a result code other than 0, and
 * otherwise stores it whole or takes the player's totals from two of its fields.
 */
#include "module/kelpora/script/zones/ZoneReplies.h"

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/sdk/pb/Tips.h"

Room::Handler storeReply(std::string_view replyName) {
  // The handler keeps only a view of the name, so the name must outlive it, as a literal does.
  return {replyName, [replyName](Room&, const Value& reply) {
            if (resultCode(reply) == 0) data().zoneRecords.set(replyName, reply);
          }};
}

Room::Handler storeItemTotals(std::string_view replyName, std::string_view idsField,
                              std::string_view valuesField) {
  return {replyName, [idsField, valuesField](Room&, const Value& reply) {
            if (resultCode(reply) == 0) data().player.setGrows(reply[idsField], reply[valuesField]);
          }};
}
