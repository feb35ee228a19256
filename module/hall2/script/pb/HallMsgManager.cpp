/*
 * Keeps the lobby's daily features, profile and shop in step with the server. Many messages merely
 * say that something is out of date; their handlers send a search request, and its reply fills the
 * data. Change notices, new logins and a date change found on reconnecting meet in
 * requestChangedData(), which picks the requests to send. A notice with the newDay flag also leads
 * to startNewDay(), which resets the daily values locally and then informs the game.
 */
#include "module/hall2/script/pb/HallMsgManager.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Awards.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/InviteData.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/RankData.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/ReliefAllData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/TaskData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/managers/ShowAwardData.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// The result is a code with three meanings, not a success flag: 0 is no reward, 1 a delivery and 2
// already claimed. Another value shows nothing.
void handleVersionUpdateReward(const Value& reply) {
  const int64_t result = reply["result"].toInt();
  if (result == 0) newTip("没有奖励！");
  if (result == 1) itemDelivery().showView(reply);
  if (result == 2) newTip("奖励已领取，不能重复领取！");
}

void handleInvitationInfo(const Value& reply) {
  // This has to be worked out before setInfo() below replaces the old record.
  const bool wasClaimable =
      !checkFriendsInvitationAward(data().invites.getInfo()).claimableItems.empty();
  data().invites.setInfo(reply);
  // After the last open reward is claimed, wasClaimable is true and isClaimable false, so the dot
  // goes out. If nothing was or is claimable and not all is claimed, the dot isn't touched.
  const InvitationAwards awards = checkFriendsInvitationAward(reply);
  // itemsIfAllClaimed is null until every reward has been claimed.
  const bool isClaimable = !awards.claimableItems.empty(),
             isAllClaimed = awards.itemsIfAllClaimed && reply["state"].toBool();
  // Otherwise the dot stays as it is: it may be a reminder for players who haven't opened the
  // screen.
  if (isClaimable || wasClaimable || isAllClaimed)
    redManager().updateRedState("btnShareFriends", isClaimable);
}

}  // namespace

HallMsgManager::HallMsgManager() : BaseMsg("hall2/res/pb/PBHall.pb") {
  addDailyHandlers();
  addProfileHandlers();
  addShopHandlers();
  addEventHandlers();
}

void HallMsgManager::addDailyHandlers() {
  on("update_info", [this](const Value& notice) { requestChangedData(notice); });
  loginManager().newLoginSucceeded.connect(this, [this](const Value&) {
    requestChangedData({{"sign", true}, {"convert", true}, {"timeGift", true}});
  });
  // A day may have begun while the connection was lost.
  loginManager().loggedInOrReconnected.connect(this, [this](const Value&) {
    // exchange() saves today's date and returns the one before. At the first login that is empty,
    // so nothing is reloaded here; a reconnect on the same day does nothing either, while one
    // after midnight finds two different dates.
    const std::string previousDay =
        std::exchange(lastLoginDay_, VQTimeUtil::getCurrentServerDateString());
    if (!previousDay.empty() && previousDay != lastLoginDay_)
      requestChangedData({{"task", true}, {"sign", true}, {"convert", true}, {"timeGift", true}});
  });
  on("player_sign_seach", [](const Value& reply) { data().welfare.setdaySign(reply); });
  on("hall_dategift_seach", [](const Value& reply) { data().welfare.setFixed(reply); });
  on("hall_game_date_update", [](const Value&) { cmd("hall_dategift_seach"); });
  on("hall_relief_search", [](const Value& reply) { data().relief.setRelief(reply); });
  on("version_update_award", handleVersionUpdateReward);
  preventRepeats("version_update_award");
  onSuccess("advertise_receive_award", [](const Value& reply) {
    data().player.setPlayer({{"nextCanReceiveADRewardTime", reply["nextCanReceiveADRewardTime"]}});
  });
  on("friend_invite_info", handleInvitationInfo);

  // After each claim, also a refused one, the record is out of date.
  constexpr struct {
    const char *claimRequest, *reloadRequest;
  } kClaims[] = {{"player_sign_get", "player_sign_seach"},
                 {"player_sign_total_reward_get", "player_sign_seach"},
                 {"hall_dategift_get", "hall_dategift_seach"},
                 {"friend_invite_code_award_get", "friend_invite_info"},
                 {"friend_invite_total_charge_award_get", "friend_invite_info"}};
  // The handler copies the pointer to the request name, since kClaims is gone once this function
  // returns. The string literal itself stays valid.
  for (const auto& [claimRequest, reloadRequest] : kClaims)
    on(claimRequest, [reloadRequest](const Value&) { cmd(reloadRequest); });
}

void HallMsgManager::addProfileHandlers() {
  onSuccess("modify_nick",
            [](const Value& reply) { data().player.setPlayer({{"nick", reply["nick"]}}); });
  onSuccess("player_logo_update", [](const Value& reply) {
    data().player.setGrow(Grow::PLAYER_LOGO, reply["logoId"].toInt());
  });
  on("limit_plus_coupon_update", [](const Value& notice) {
    OfferData::addOrLowAddGiveVolume(notice);
    hall().removeView("ItemView");  // it may show a coupon that no longer exists
  });
  on("game_rank_seach", [](const Value& reply) { data().rank.setRank(reply); });
}

void HallMsgManager::addShopHandlers() {
  on("game_shop_search", [](const Value& reply) { payWayManager().MsgData(reply); });
  loginManager().loggedInOrReconnected.connect(
      this, [](const Value&) { payWayManager().warnOfUnfinishedOrder(); });
  // Only the first item bought decides whether the game is told as well.
  onSuccess("game_shop_buy", [](const Value& reply) {
    itemDelivery().showView(reply);
    if (reply["growId"][0].toInt() == Grow::CONCH_TIMES_STONE_ID)
      vqsdk().sendToGame("game_shop_buy", reply);
  });
  onSuccess("vip_shop_diamond_buy", [](const Value& reply) { itemDelivery().showView(reply); });

  // The status is stored first because the check below reads it back. This handler only turns the
  // dot on; claiming the card turns it off.
  on("hall_month_card_search", [](const Value& reply) {
    data().shop.setMonthCardStatus(reply["status"].toBool());
    if (ShopData::isCheckMonthCard() && ShopData::getMonthCardStatus())
      redManager().updateRedState("btnMonth", true);
  });
  // The reply isn't read. The claim time, the status and the dot are set here, so the lobby shows
  // the card as claimed without another search.
  onSuccess("hall_month_card_get", [](const Value&) {
    data().player.setField("monthCardInfo", "awardTime", VQTimeUtil::getCurrentServerTime());
    data().shop.setMonthCardStatus(false);
    redManager().updateRedState("btnMonth", false);
  });
  on("month_card_end_time_push",
     [](const Value& notice) { data().shop.updateMonthEndTime(notice); });
  on("gold_week_card_info", [](const Value& reply) { data().player.setPlayer(reply); });
  // Just the end time changes, and the other fields of goldWeekCardInfo stay. The info reply above
  // hands over the whole record instead.
  on("gold_week_card_end_time_push", [](const Value& notice) {
    data().player.setField("goldWeekCardInfo", "goldWeekCardEndTime",
                           notice["goldWeekCardEndTime"]);
  });
  // This flag becomes true after a claim, whereas the month card's becomes false: the two have
  // opposite meanings.
  onSuccess("gold_week_card_get_day_award",
            [](const Value&) { data().shop.setWeekCardStatus(true); });
  preventRepeats("third_order_create");
}

// The server sends what has changed since the last request, and when a new day begins.
void HallMsgManager::requestChangedData(const Value& changes) const {
  // A flag that is missing from the changes counts as false, so callers name only what they want
  // reloaded. Tasks and the shop have their own loaders and are not in the table below.
  if (changes["task"].toBool()) data().task.updataTaskData();
  if (changes["shop"].toBool()) data().shop.updataActive();
  // A flag may have several rows. "convert" needs both the offers and the history, so changes with
  // "sign" and "convert" send three requests.
  constexpr struct {
    const char *flag, *request;
  } kRequests[] = {{"sign", "player_sign_seach"},
                   {"convert", "coupon_shop_info"},
                   {"convert", "coupon_exchange_history"},
                   {"timeGift", "hall_dategift_seach"},
                   {"monthCard", "hall_month_card_search"}};
  for (const auto& [flag, request] : kRequests)
    if (changes[flag].toBool()) cmd(request);
  if (changes["newDay"].toBool()) startNewDay(changes);
}

// Applies the change of day to the local data without waiting for new totals from the server. The
// game is informed last, so if it reads the player data then, it finds the new day's values.
void HallMsgManager::startNewDay(const Value& changes) const {
  auto& player = data().player;
  // Without a red packet this block is skipped. Otherwise its state returns to 0 and one day is
  // taken off: 3 days left become 2.
  if (Value redPacket = player.getPlayer()["redPacket"]) {
    redPacket.set("state", 0);
    redPacket.set("expiredDay", redPacket["expiredDay"].toInt() - 1);
    redPacket.set("redPacketMoney", player.count(Grow::RED_PACKET));
    OfferData::set_redPacket(redPacket);
  }
  // What the fishing game counts for each day: card colours, points, conches, time in coupon rooms.
  Value dailyCounts = Value::list();
  // These are absolute values, not differences, so whatever was counted yesterday is replaced with
  // 0.
  for (const int growId :
       {Grow::COLOR_CLUB_ID, Grow::COLOR_DIAMOND_ID, Grow::COLOR_HEART_ID, Grow::COLOR_SPIDER_ID,
        Grow::COLOR_CROWN_ID, Grow::monkey_Integral, Grow::Pirate_Integral,
        Grow::SeaMonster_Integral, Grow::CONCH_TIMES_ID, Grow::CONCH_TIMES_ADD_ID,
        Grow::KVOR_CONCH_ID, Grow::COUPON_ZONE_TIME_ID})
    dailyCounts.push({{"growId", growId}, {"value", 0}});
  // The relief count isn't set to 0 but to the allowance in the row for the player's VIP level. If
  // that row has no count, the old value stays.
  const Value& vipRow = data().csv.getMember(int(player.count(Grow::VIP)));
  if (vipRow.has("count"))
    dailyCounts.push({{"growId", Grow::RELIEF_CNT}, {"value", vipRow["count"]}});
  player.setGrows(dailyCounts);

  for (const char* key : {"btnVipShop", "btnDayTreasure"}) redManager().updateRedState(key, true);
  vqsdk().sendToGame(NetEventName::KVOR_GOLD_FISH_CLEAR);
  vqsdk().sendToGame("update_info", changes);
}
