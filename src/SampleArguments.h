// Data for windows that are empty without it: the arguments to open them with, or commands for the
// test servers ("server …" and "catch …"). So contact sheets and tests display them as players see
// them.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/file/Json.h"

// One map serves both lobby views and popups of the fishing game, so a name can have only one row.
// A value is either a command that begins with "server " or "catch ", or JSON of any kind: an
// object, a list, a bare number as in "500", or a string, which needs its own quotation marks as
// in "Rule". Placeholders such as "@GOLD" and "$now+7200" occur just in "server" rows; rows with
// direct arguments have plain numbers. Where a record lists ids and amounts separately, both lists
// have the same length, so change them together.
inline const std::map<std::string_view, std::string> kSampleArguments{
    // Windows of the lobby
    {"ActiveDragonGiftView", R"({"gifts": [
        {"id": 1, "lotteryCount": 10, "state": 1, "awardGrowId": [100001], "awardGrowValue": [50000]},
        {"id": 2, "lotteryCount": 50, "awardGrowId": [1001011], "awardGrowValue": [1]}]})"},
    {"AlsoTimeView",
     R"(server anti_addiction {"onlineTime": 18000000, "antiAddictionTime": 5400000})"},
    {"AwardView", R"({"rate": 40, "items": [{"growId": 100001, "value": 344000}],
        "extra": [{"growId": 100001, "value": 34400}], "percent": 10})"},
    {"ComingView", R"({"title": "主题活动"})"},
    {"FFExchangePoint", R"({"fishPoint": 130, "fishPointExchangeGold": 500, "exchangeInfo": [
        {"exchangeId": 1, "cost": 20, "growId": [1001010], "growValue": [1], "limitCount": 1},
        {"exchangeId": 3, "cost": 80, "growId": [1001011], "growValue": [1],
         "alreadyExchangeCount": 3, "limitCount": 3}]})"},
    {"GetAward", R"({"growId": [100001, 1001001], "growValue": [150000, 18], "curLevel": 4,
        "passLevel": true, "addRankScore": 120, "hurtMonsterHp": 3600, "costCannonBall": 60})"},
    {"GetCannon", R"({"totalCharge": 36, "gifts": [
        {"shopId": 6101, "price": 600, "giftLimitType": 1, "alreadyBuyCount": 0, "limitCount": 3,
         "growId": [1001406, 100001], "growValue": [10, 60000]},
        {"shopId": 6102, "price": 3000, "giftLimitType": 2, "alreadyBuyCount": 5, "limitCount": 5,
         "growId": [1001406, 100001], "growValue": [60, 350000]}], "chargeRebates": [
        {"id": 1, "needCharge": 6, "growId": [1001406], "growValue": [5], "alreadyGetAward": true},
        {"id": 2, "needCharge": 30, "growId": [1001406], "growValue": [10]}]})"},
    {"GetVipRewardView", R"({"level": 5})"},
    {"GiftChoiceView", R"({"itemId": 1003013})"},
    {"ItemPop", R"({"itemId": 100011})"},
    {"ItemView", R"({"itemId": 1001010})"},
    {"LimitView", R"({"winGold": 5000000})"},
    {"MLGXGiftView", R"({"shopInfo": [
        {"awardItemInfo": [{"state": 1, "growId": [100001], "growValue": [20000]}]},
        {"shopId": 5411, "price": 1800, "buyGrowId": [100001, 1001001], "buyGrowValue": [300000, 10],
         "awardItemInfo": [{"state": 1, "growId": [100001, 1001001], "growValue": [40000, 2]}]},
        {"shopId": 5412, "price": 6800, "buyGrowId": [1000202], "buyGrowValue": [-9],
         "awardItemInfo": [{"state": 1, "growId": [100001, 1001002], "growValue": [60000, 3]}]}]})"},
    {"MonsterRank", R"({"rankScore": 980, "ranks": [
        {"rank": 1, "nick": "海浪之子", "playerId": 9000, "credits": 9800,
         "growId": [100001, 100010], "growValue": [500000, 300]},
        {"rank": 2, "nick": "捕鱼达人", "playerId": 9001, "credits": 8450, "growId": [100001],
         "growValue": [420000]}]})"},
    {"PaySelectView", R"({"shopId": 401, "PayWay": [
        {"label": "weixin", "name": "60000金币", "price": 600, "thirdId": "gold_6", "shopId": 401},
        {"label": "zhifubao", "name": "60000金币", "price": 600, "thirdId": "gold_6", "shopId": 401,
         "discountPrice": 50, "buffMailGold": 6000}]})"},
    {"PersonalGift",
     R"(server custom_gift_update {"customGift": {"endTime": 1800000000000, "shopInfo": [
        {"shopId": 5901, "price": 3000, "growId": [100001], "growValue": [300000],
         "rebateDisplay": 120},
        {"shopId": 202, "price": 1200, "growId": [100001, 100010], "growValue": [120000, 50],
         "rebateDisplay": 80}]}})"},
    {"RemindRechargeView", R"({"gold": 1210000})"},
    {"SeekDroganVipLayer", R"({"tiers": [
        {"minVip": 3, "maxVip": 5, "growId": [100010], "growValue": [10]},
        {"minVip": 6, "maxVip": 12, "growId": [100010, 100001], "growValue": [30, 20000]}]})"},
    {"SellBallView", R"({"itemId": 1001014})"},
    {"TimeRemindView", R"(server anti_addiction {"onlineTime": 10800000})"},
    {"UpdateTipsLayer", R"({"award": true})"},
    {"VIPGoldPoolReward", R"({"lotteryItemId": 1001010, "lotteryItemNum": 1,
        "privilegeBonusPoolDivide":
            {"divideGold": 100000, "addPercentGold": 10000, "finalDivideGold": 110000}})"},
    {"popSelGiftView", R"({"growId": [1001010, 100010], "growValue": [1, 30]})"},

    // Popups of the fishing game
    {"Deposit", "catch 39"},
    {"GetLucky", R"([{"kind": 1, "count": 5000}, {"kind": 2, "count": 20}, {"kind": 3, "count": 2},
        {"kind": 1, "count": 800}, {"kind": 2, "count": 5}, {"kind": 1, "count": 20}])"},
    {"Message", R"({"index": 1, "progress": 40, "condition": 30, "data": 150})"},
    {"PopupCannonOutOfDate", R"({"cannonName": "冰雪风刀"})"},
    {"PopupConfirm", R"({"cost": "50钻石", "buy": "强化石", "towards": "解锁炮倍"})"},
    {"PopupItem", R"({"name": "强化石", "description": "解锁更高的炮倍"})"},
    {"PopupNeedUpgrade", "500"},
    {"PopupPromt", R"({"text": "今日次数已用完"})"},
    {"Rule", R"("捕获黄金鱼可参加抽奖。")"},
    {"SevenDay", R"({"day": 2, "sevenDay": [
        {"desc": "捕获20条鱼", "cnt": 20, "progress": 20, "state": 2, "growIds": [100001],
         "values": [2000]},
        {"desc": "解锁10倍炮", "cnt": 10, "action": "cannonLv", "growIds": [100001, 100010],
         "values": [5000, 10]},
        {"desc": "捕获3条灯笼鱼", "cnt": 3, "growIds": [1001001], "values": [5]},
        {"desc": "捕获50条鱼", "cnt": 50, "growIds": [1001002], "values": [5]}]})"},
    {"StartReward", R"(server fish_new_player_gift_bag_info {"awardGrowId": ["@GOLD", "@DIAMOND",
        "@COUPON"], "awardGrowCnt": [5000, 20, 5000]})"},
    {"Unlock", R"({"name": "大奖赛", "limit": 500})"},
    {"energyskill", R"({"id": 101})"},
    {"fishLimitVipInfo", R"([{"minVip": 1, "maxVip": 1, "growId": [1001001], "growValue": [3]},
        {"minVip": 2, "maxVip": 4, "growId": [1001004], "growValue": [6]},
        {"minVip": 5, "maxVip": 9, "growId": [1001010], "growValue": [1]}])"},
    {"fishlimit", R"(server fish_limit_gift_info {"open": true, "popup": true, "zoneId": 1,
        "shopInfo": {"shopId": 2101, "price": 600, "alreadyBuyCount": 1, "limitCount": 3,
          "endTime": "$now+7200", "growId": ["@GOLD", "@DIAMOND"], "growValue": [80000, 60],
          "randomInfo": [{"growId": [1001001], "growValue": [3]},
                         {"growId": [1001010], "growValue": [1]}],
          "vipInfo": [{"minVip": 1, "maxVip": 4, "growId": [1001001], "growValue": [3]}]}})"},
    {"guidelayer", R"({"kind": 3})"},
    {"luckgifts", R"(server fish_power_gift_info {"popWindow": true, "shopId": 2101, "price": 600,
        "endTime": "$now+7200", "growId": ["@GOLD", 1001002], "growValue": [80000, 4]})"},
    {"makegift", R"({"shopId": 2101, "price": 600, "growId": [100001, 1001002],
        "growValue": [80000, 4]})"},
    {"mylottery", R"([{"time": 1700000000, "fishKind": "黄金龙虾", "level": 100, "reward": "二等奖",
        "fishCoin": 88000}])"},
    {"omnipotentgift", R"({"shopId": 2101, "currentPrice": 600, "originalPrice": 3000,
        "growId": [100001, 1001002], "growValue": [80000, 4]})"},
    {"popupAncientStart", "catch 84"},
    {"popupCornucopiaZhuanPan", "catch 74"},
    {"popupDebrisSynthesis", "1001208"},
    {"popupDragonKindPlay", "catch 49"},
    {"popupDragonSoaring", "catch 83"},
    {"popupGameRule", R"({"rule": ["捕获黄金鱼可参加抽奖。", "奖励每周一发放。"]})"},
    {"popupGiantKunPlay", "catch 98"},
    {"popupJackpot", R"({"joined": true, "winners": [{"nick": "海螺大王", "time": 1700000000,
        "fishKind": 5, "power": 2, "level": 100, "winjackpotpercent": 1500, "fishCoin": 88000}]})"},
    {"popupNvWaSecretSeaGet", R"({"wishGrowId": [100001, 100010], "wishGrowValue": [20000, 5],
        "wishAwards": [{"firstGrowId": 1001001, "firstGrowVlaue": 2}]})"},
    {"popupNvWaSecretSeaZP", "catch 92"},
    {"popupOctopusPlay", "catch 100"},
    {"popupOneClickUnlockTip", "3"},
    {"popupYaoChiShenDiPlay", "catch 89"},
    {"popupYaoChiShenDiGet", R"({"godId": 1, "godTotalAward": {"growId": [100001],
        "growCnt": [88000]}, "dropGoodsInfo": [{"goodsId": 1001001, "goodsCnt": 2}]})"},
    {"popupconchdice", "catch 48"},
    {"popuplimitpackage", R"({"shopId": 2101, "price": 600, "initialPrice": 3000,
        "growIds": [100001, 1001002], "values": [80000, 4]})"},
    {"popupnoenough", R"({"needCount": 30})"},
};

// Returns the window's arguments. If it has a command instead, calls `playCommand` with it.
inline Value sampleArgumentsOf(std::string_view window,
                               const std::function<void(const std::string&)>& playCommand) {
  // The name must match exactly, including capitals: "GetAward" has a row, but "getaward" would
  // not be found. The keys are views of string literals, so they stay valid for the whole run, and
  // the search needs no temporary string.
  const auto row = kSampleArguments.find(window);
  // A window without a row isn't an error. It gets null, the same result as a window with a
  // command, so the caller can't tell the two apart from the result. For example, "popupGoldMedal"
  // has no row here: the album opens it with its own steps first and then gets null from this
  // function.
  if (row == kSampleArguments.end()) return {};
  // Refers to the text in the map without copying it. That is enough even for the callback,
  // because the map is constant and its rows never move or change.
  const std::string& argumentsOrCommand = row->second;
  // The first word decides between the two kinds of value. They can't be confused, since valid
  // JSON never begins with "server" or "catch": "catch 39" goes to the callback, while "500" is
  // parsed to the number 500. A new kind of command must be added to this condition, or its text
  // would be parsed as JSON. The window's name goes along with the text to the parser, and the
  // conversion is written out because a string_view doesn't turn into a std::string by itself.
  if (!argumentsOrCommand.starts_with("server ") && !argumentsOrCommand.starts_with("catch "))
    return parseJson(argumentsOrCommand, std::string(window));
  // Runs before this function returns, so the callback may capture the caller's local variables by
  // reference, as the album does. It returns nothing, so a caller that cares about a failed
  // command or must wait for its effect has to do so inside the callback. An empty std::function
  // would throw here, but only for a window whose row is a command.
  playCommand(argumentsOrCommand);
  // After a command there are no arguments to pass on, because the data reaches the window through
  // the test servers. The album therefore checks first whether the command has already opened the
  // popup, and uses this null only if it hasn't.
  return {};
}
