// Handlers for the server's replies about special zones. They store a reply even if the window that
// needs it is closed. The windows and panels update themselves:
//   const bool areHandlersAdded = Room::addHandlers({
//       storeReply("dragon_score_info"),       // for data().zoneRecords.get("dragon_score_info")
//       storeItemTotals("dragon_score_info"),  // its counts are the player's new totals
//   });
// If the server refuses a request, nothing changes. ZoneView::trade() adds the prizes of a trade
// itself.
#pragma once

#include "module/kelpora/script/room/Room.h"

Room::Handler storeReply(std::string_view replyName);
Room::Handler storeItemTotals(std::string_view replyName, std::string_view idsField = "growId",
                              std::string_view valuesField = "growValue");
