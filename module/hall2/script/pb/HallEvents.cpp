// Message handlers for the lobby's events: ranks, treasure hunt, gold digging, dragon voyage.
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TreasureHuntData.h"
#include "module/hall2/script/pb/HallMsgManager.h"
#include "module/sdk/VQSDK.h"

// Registers the handlers for the lobby's event messages, as the last step of HallMsgManager's
// constructor. Replies update the treasure hunt data, the player data or the state of lobby
// buttons, and the names listed first are also forwarded to the game. Offers with a time limit are
// scheduled or ended through OfferData as the server's notices arrive.
void HallMsgManager::addEventHandlers() {
  for (const char* replyName :
       {"torpeno_rank_type", "torpeno_treasure_info", "torpeno_treasure_rank",
        "torpeno_treasure_get_finalist_award", "torpeno_treasure_relic_info",
        "torpeno_treasure_relic_explore", "torpeno_treasure_relic_lottery", "query_module_red_info",
        "modify_fish_sign"})
    forwardToGame(replyName);

  on("torpeno_treasure_rank",
     [](const Value& reply) { data().treasureHunt.setTreasureHuntCampRankMsg(reply); });
  on("torpeno_treasure_relic_info",
     [](const Value& reply) { data().treasureHunt.setTreasureAncientSealMsg(reply); });
  // Unlike the two replies above, which set the records, this one and the relic actions below
  // change them, and only on success.
  onSuccess("torpeno_treasure_get_finalist_award",
            [](const Value& reply) { data().treasureHunt.changeTreasureHuntCampRankMsg(reply); });
  for (const char* replyName : {"torpeno_treasure_relic_explore", "torpeno_treasure_relic_lottery"})
    onSuccess(replyName,
              [](const Value& reply) { data().treasureHunt.changeTreasureAncientSealMsg(reply); });

  on("modify_fish_sign", [](const Value& reply) {
    if (reply["result"].toBool()) data().player.setPlayer({{"fishSign", reply["fishSign"]}});
  });
  on("torpeno_treasure_red", [](const Value&) {
    constexpr int kOnWithRedDot = 2;
    data().switches.changeFuncsValue("torpenotreasure", kOnWithRedDot);
  });
  // One request has two possible replies. Both are answered under the request's own name, because
  // that is what the caller waits for.
  for (const char* replyName : {"dig_gold_start_game_succ", "dig_gold_quick_result"})
    on(replyName, [this](const Value& reply) { answerCaller("dig_gold_start_game", reply); });

  // The buttons of these two offers are visible between their start and end.
  on("limit_time_buy_activity_open_push", [](const Value& notice) {
    // With start 100 and end 400, "now" is 100 as well, so the offer opens at once with 300 left,
    // whatever the local clock says.
    OfferData::reschedule("limitTimeBuyInfo",
                          {{"now", notice["startTime"]},  // it opens with this message
                           {"startTime", notice["startTime"]},
                           {"endTime", notice["endTime"]}});
  });
  on("limit_time_buy_activity_close_push",
     [](const Value&) { OfferData::endOffer("limitTimeBuyInfo"); });
  on("sailing_base_info_push", [](const Value& notice) {
    const Value& info = notice["baseInfo"];
    // A notice without baseInfo ends the offer.
    info ? OfferData::reschedule("sailingBaseInfo", info) : OfferData::endOffer("sailingBaseInfo");
  });
  on("custom_gift_update", [](const Value& notice) {
    // The player data is updated in any case, but the game hears of the gift only if it should pop
    // up.
    data().player.setPlayer(notice);
    if (notice["customGift"]["pop"].toBool()) vqsdk().sendToGame("custom_gift_update", notice);
  });

  on("query_module_red_info", [](const Value& reply) {
    constexpr const char* kButtonKeys[] = {"",
                                           "btnActivity",
                                           "btnActiveTopic",
                                           "btnNewPlayerAct",
                                           "btnTopicSmallActive",
                                           "btnElfTopicActive"};
    // Entry 0 is a placeholder, so valid numbers are 1 to 5: 4 gives "btnTopicSmallActive" and 6
    // is ignored. A negative number becomes huge as size_t and fails the upper bound. New keys
    // must keep the order of the server's numbers.
    const auto moduleNumber = size_t(reply["module"].toInt());
    if (moduleNumber > 0 && moduleNumber < std::size(kButtonKeys))
      redManager().updateRedState(kButtonKeys[moduleNumber], reply["redPoint"].toBool());
  });
}
