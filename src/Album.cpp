#include "src/Album.h"

#include <algorithm>
#include <map>

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/kelpora/script/controller/KelporaMatchSelectSceneController.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

namespace {

void take(Walk& walk, const std::string& name) {
  walk.play("wait 1.5");
  walk.play("picture " + name + ".png");
}

// The way to windows that show nothing by themselves. For a view that is only a part of one it
// leads to another of that window's tabs.
const std::map<std::string_view, std::vector<const char*>> kWays{
    {"ActiveDragonGiftView", {"activity 11", "tap Image_gift"}},
    {"AlsoTimeView",
     {R"(server anti_addiction {"onlineTime": 18000000, "antiAddictionTime": 5400000})", "wait 0.3",
      "open AlsoTimeView {}"}},
    {"AwardView", {"activity 59", "tap Button_start", "wait 5"}},
    {"Backpack", {"tap kelpora", "wait 2", "open PersonalView {}"}},
    {"ComingView", {R"(open ComingView {"title": "主题活动"})"}},
    {"CurrentAwardView", {"activity 1", "tap Button_receive", "wait 1"}},
    {"DayGifts", {"open DayTreasureLayer {}", "tap Button_2"}},
    {"ExNodeView", {"open ExchangeMallView {}", "tap Button_tab=宝图兑换"}},
    {"FFExchangePoint", {"activity 23", "tap Image_exchangePoint"}},
    {"GetAward", {"activity 52", "tap Text_throw10", "tap Button_boom", "wait 8"}},
    {"GetCannon", {"activity 52", "tap Button_getCannon"}},
    {"GetVipRewardView", {R"(open GetVipRewardView {"level": 5})"}},
    {"GiftChoiceView", {R"(open GiftChoiceView {"itemId": 1003013})"}},
    {"GoodsPage", {"open ShopView {}", "tap ShopView/Button_tab=钻石"}},
    {"LimitView", {R"(open LimitView {"winGold": 5000000})"}},
    {"MLGXGiftView", {"activity 41", "tap Button_unlock"}},
    {"MonsterRank", {"activity 52", "tap Button_rank"}},
    {"OnlineView", {"tap kelpora", "wait 2", "enter 1", "wait 1", "open OnlineView {}"}},
    {"PacksPage", {"tap kelpora", "wait 2", "open ShopView {}"}},
    {"PaySelectView", {"open ShopView {}", "tap ShopView/Button_buy#2"}},
    {"PersonalGift",
     {R"(server custom_gift_update {"customGift": {"endTime": 1800000000000, "shopInfo": [
        {"shopId": 5901, "price": 3000, "growId": [100001], "growValue": [300000],
         "rebateDisplay": 120},
        {"shopId": 202, "price": 1200, "growId": [100001, 100010], "growValue": [120000, 50],
         "rebateDisplay": 80}]}})",
      "wait 0.3", "open PersonalGift {}"}},
    {"RemindRechargeView", {R"(open RemindRechargeView {"gold": 1210000})"}},
    {"RolesPage", {"tap kelpora", "wait 2", "open ShopView {}", "tap ShopView/Button_tab=道具"}},
    {"SeekDroganVipLayer", {"open SeekDrogan {}", "tap Button_super"}},
    {"TJLB", {"activity 60", "tap Button_gift"}},
    {"TimeRemindView",
     {R"(server anti_addiction {"onlineTime": 10800000})", "wait 0.3", "open TimeRemindView {}"}},
    {"VIPGoldPoolReward", {"activity 37", "tap Button_open", "wait 4"}},
    {"VipCerForm", {"open VipShopLayer {}", "tap Image_month"}},
    {"popSelGiftView", {"activity 45", "tap Panel_extra"}},
    // Popups of the fishing game: some are told what they show, to others leads a catch or a race.
    {"GetLucky",
     {R"(popup GetLucky [{"kind": 1, "count": 5000}, {"kind": 2, "count": 20}, {"kind": 3, "count": 2},
        {"kind": 1, "count": 800}, {"kind": 2, "count": 5}, {"kind": 1, "count": 20}])"}},
    {"Message", {R"(popup Message {"index": 1})"}},
    {"PopupCannonOutOfDate", {R"(popup PopupCannonOutOfDate {"cannonName": "冰雪风刀"})"}},
    {"PopupConfirm",
     {R"(popup PopupConfirm {"cost": "50钻石", "buy": "强化石", "towards": "解锁炮倍"})"}},
    {"PopupItem", {R"(popup PopupItem {"name": "强化石", "description": "解锁更高的炮倍"})"}},
    {"PopupNeedUpgrade", {R"(popup PopupNeedUpgrade 500)"}},
    {"PopupPromt", {R"(popup PopupPromt {"text": "今日次数已用完"})"}},
    {"Rule", {R"(popup Rule "捕获黄金鱼可参加抽奖。")"}},
    {"SevenDay", {R"(popup SevenDay {"day": 2, "sevenDay": [
        {"desc": "捕获20条鱼", "cnt": 20, "progress": 20, "state": 2, "growIds": [100001],
        "values": [2000]},
        {"desc": "解锁10倍炮", "cnt": 10, "action": "cannonLv", "growIds": [100001, 100010],
        "values": [5000, 10]},
        {"desc": "捕获3条灯笼鱼", "cnt": 3, "growIds": [1001001], "values": [5]},
        {"desc": "捕获50条鱼", "cnt": 50, "growIds": [1001002], "values": [5]}]})"}},
    {"Unlock", {R"(popup Unlock {"name": "大奖赛", "limit": 500})"}},
    {"energyskill", {R"(popup energyskill {"id": 101})"}},
    {"fishLimitVipInfo",
     {R"(popup fishLimitVipInfo [{"minVip": 1, "maxVip": 1, "growId": [1001001], "growValue": [3]},
        {"minVip": 2, "maxVip": 4, "growId": [1001004], "growValue": [6]},
        {"minVip": 5, "maxVip": 9, "growId": [1001010], "growValue": [1]}])"}},
    {"guidelayer", {R"(popup guidelayer {"kind": 3})"}},
    {"makegift", {R"(popup makegift {"shopId": 2101, "price": 600, "growId": [100001, 1001002],
        "growValue": [80000, 4]})"}},
    {"mylottery", {R"(popup mylottery [{"time": 1700000000, "fishKind": "黄金龙虾", "level": 100,
        "reward": "二等奖", "fishCoin": 88000}])"}},
    {"omnipotentgift",
     {R"(popup omnipotentgift {"shopId": 2101, "currentPrice": 600, "originalPrice": 3000,
        "growId": [100001, 1001002], "growValue": [80000, 4]})"}},
    {"popupDebrisSynthesis", {R"(popup popupDebrisSynthesis 1001208)"}},
    {"popupGameRule",
     {R"(popup popupGameRule {"rule": ["捕获黄金鱼可参加抽奖。", "奖励每周一发放。"]})"}},
    {"popupJackpot", {R"(popup popupJackpot {"joined": true, "winners": [
        {"nick": "海螺大王", "time": 1700000000, "fishKind": 5, "power": 2, "level": 100,
        "winjackpotpercent": 1500, "fishCoin": 88000}]})"}},
    {"popupNvWaSecretSeaGet",
     {R"(popup popupNvWaSecretSeaGet {"wishGrowId": [100001, 100010], "wishGrowValue": [20000, 5],
        "wishAwards": [{"firstGrowId": 1001001, "firstGrowVlaue": 2}]})"}},
    {"popupOneClickUnlockTip", {R"(popup popupOneClickUnlockTip 3)"}},
    {"popupYaoChiShenDiGet", {R"(popup popupYaoChiShenDiGet {"godId": 1,
        "godTotalAward": {"growId": [100001], "growCnt": [88000]},
        "dropGoodsInfo": [{"goodsId": 1001001, "goodsCnt": 2}]})"}},
    {"popuplimitpackage",
     {R"(popup popuplimitpackage {"shopId": 2101, "price": 600, "initialPrice": 3000,
        "growIds": [100001, 1001002], "values": [80000, 4]})"}},
    {"popupnoenough", {R"(popup popupnoenough {"needCount": 30})"}},
    {"Deposit", {"catch 39"}},
    {"StartReward", {R"(server fish_new_player_gift_bag_info {"awardGrowId": ["@GOLD", "@DIAMOND",
                     "@COUPON"], "awardGrowCnt": [5000, 20, 5000]})"}},
    {"fishlimit", {R"(server fish_limit_gift_info {"open": true, "popup": true, "zoneId": 1,
        "shopInfo": {"shopId": 2101, "price": 600, "alreadyBuyCount": 1, "limitCount": 3,
          "endTime": "$now+7200", "growId": ["@GOLD", "@DIAMOND"], "growValue": [80000, 60],
          "randomInfo": [{"growId": [1001001], "growValue": [3]},
                         {"growId": [1001010], "growValue": [1]}],
          "vipInfo": [{"minVip": 1, "maxVip": 4, "growId": [1001001], "growValue": [3]}]}})"}},
    {"luckgifts", {R"(server fish_power_gift_info {"popWindow": true, "shopId": 2101, "price": 600,
        "endTime": "$now+7200", "growId": ["@GOLD", 1001002], "growValue": [80000, 4]})"}},
    {"popupAncientStart", {"catch 84"}},
    {"popupCornucopiaZhuanPan", {"catch 74"}},
    {"popupDragonKindPlay", {"catch 49", "wait 1"}},
    {"popupDragonSoaring", {"catch 83"}},
    {"popupGiantKunPlay", {"catch 98", "wait 2"}},
    {"popupGoldCoinRace", {"enter 5", "wait 1", "tap Button_close"}},
    {"popupGoldCoinRaceResult", {"enter 5", "wait 1", "tap Button_close"}},
    {"popupGoldCoinRaceTask", {"enter 5"}},
    {"popupGoldMedal", {"enter 4", R"(server kvor_eliminate_list {"cardList":
        ["@FlowerFruitPai_A", "@FlowerFruitPai_2", "@FlowerFruitPai_3"]})"}},
    {"popupNvWaSecretSeaZP", {"catch 92"}},
    {"popupOctopusPlay", {"catch 100"}},
    {"popupPointRace", {"enter 9", "wait 1", "tap Button_close"}},
    {"popupPointRaceResult", {"enter 9", "wait 1", "tap Button_close"}},
    {"popupPointRaceTask", {"enter 9"}},
    {"popupSmashGoldenEggs", {"enter 1", "catch 54", "wait 2.5", "tap GoldenEggs/Button"}},
    {"popupYaoChiShenDiPlay", {"catch 89", "wait 3"}},
    {"popupconchdice", {"catch 48"}},
    {"popupdiceresult", {"catch 48", "wait 1", "tap Panel_big", "wait 4"}},
};

std::string lead(Walk& walk, const std::string& name) {
  const auto way = kWays.find(name);
  if (way == kWays.end()) return "";
  for (const char* step : way->second)
    if (const auto failure = walk.play(step); !failure.empty()) return name + ": " + failure + "\n";
  return "";
}

// As players open it, where something leads there.
std::string openWindow(Walk& walk, const std::string& name) {
  static const Value openers = files().readJson("hall2/res/json/openers.json")["openers"];
  if (kWays.contains(name)) return lead(walk, name);
  for (const auto& [opener, row] : openers.fields())
    if (row["view"] == name) hall().open(opener, {{"itemId", Grow::KVOR_LOCK}});
  if (!hall().getView(name)) hall().addView(name);
  return "";
}

std::string windows(Walk& walk) {
  auto names = ViewRegistry::names("module/hall2/");
  std::ranges::stable_partition(names, [](auto& name) { return name != "LoginView"; });  // it ends
  std::string failures;
  for (const std::string& name : names) {  // the visit
    mainController().backToHallforOriginal();
    walk.play("wait 0.5");
    failures += openWindow(walk, name);
    take(walk, name);
    hall().removeView(name);  // some outlive the scene
  }
  return failures;
}

std::string activities(Walk& walk) {
  for (const int type : activityTypes()) {
    walk.play(textf("activity %d", type));
    take(walk, textf("%03d", type));
  }
  return "";
}

std::string rooms(Walk& walk) {
  for (const auto& [view, name] : {std::pair(MatchView::Lobby, "home"),
                                   {MatchView::Classical, "classical"},
                                   {MatchView::Pvp, "races"},
                                   {MatchView::SpecialSelect, "special"},
                                   {MatchView::Dragon, "dragon"}}) {
    transferView(view);
    take(walk, name);
  }
  return "";
}

std::string popups(Walk& walk) {
  const auto pages = zoneWindows();
  std::string failures;
  for (const std::string& key : popupKeys()) {
    if (std::ranges::find(pages, key) != pages.end()) continue;
    failures += lead(walk, key);
    walk.play("wait 0.7");
    if (!findPopup(key)) showPopup(key);
    take(walk, replaceAll(key, " ", "_"));
    if (const Ref<ViewBase> popup(findPopup(key)); popup) popup->removeSelf();
    walk.play("wait 0.5");
    hall().removeView("CurrentAwardView");  // what a play has won
  }
  return failures;
}

std::string zones(Walk& walk) {
  for (const Zone& zone : tables().zones.records()) {
    if (zone.window.empty()) continue;
    auto failure = walk.play(textf("enter %d", zone.id));
    if (!failure.empty()) return failure;
    walk.play("wait 1");
    closeAllPopup();  // a story, or tasks that come up by themselves
    for (size_t page = 0, pages = 1; page < pages; ++page) {
      const Ref<ViewBase> window(showPopup(zone.window, {{"tab", page}}));
      if (!window) break;
      if (const auto* tabs = dynamic_cast<ZoneWindow*>(window.get())) pages = tabs->pages();
      take(walk, textf("zone%02d_%zu", zone.id, page + 1));
      window->removeSelf();
    }
  }
  return "";
}

}  // namespace

void addAlbum(Walk& walk) {
  walk.addStep("album", [&walk](const std::string& kind) -> std::string {
    if (kind == "windows") return windows(walk);
    if (kind == "activities") return activities(walk);
    if (kind == "rooms") return rooms(walk);
    if (kind == "popups") return popups(walk);
    if (kind == "zones") return zones(walk);
    return "no such album";
  });
}
