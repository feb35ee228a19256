// Two eggs to smash with hammers. They contain painted eggs, which can be exchanged for prizes.
#include "engine/layout/Skeleton.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/hall2/script/views/activities/Tokens.h"

namespace {

bool isUsedUp(const Value& offer) { return offer["exchangeCount"] == offer["limitCount"]; }

Value paintedEggs(const Value& eggIds) {
  Value eggs = Value::list();
  for (const Value& eggId : eggIds) eggs.push({{"growId", eggId}, {"value", 1}});
  return eggs;
}

class LuckyEgg : public RevealPage {
 public:
  LuckyEgg()
      : RevealPage({.layout = "hall2/res/Activity/LuckyEgg.csb",
                    .request = "active_egg_info",
                    .fieldsKeptIfMissing = {"continueMoney"}}) {}

 private:
  void show(const Value& info) override {
    const Value ownPaintedEggs = itemsOf(info);
    const int64_t hammerCount = info["lotteryCount"].toInt();
    showPeriod("Text_time", PeriodFormat::MonthDay, "活动时间:");
    setText("Text_charge", info["continueMoney"].toText("0") + "元");
    setText("Text_hammers", info["lotteryCount"].toText("0"));
    fillPanel("Panel_today", "Panel_item", paintedEggs(info["luckEggId"]), showItem, 4);
    fillPanel("Panel_own/Panel_items", "Panel_item", ownPaintedEggs, showItemWithUsualAmount, 6);
    setEntryRedDot(hammerCount > 0 || std::ranges::any_of(ownPaintedEggs, [](const Value& egg) {
                     return egg["value"].toInt() > 0;
                   }));
    for (const auto& [eggPath, animation, multiSmashCount] :
         {std::tuple("Panel_egg1/", "zidan", int64_t(10)), {"Panel_egg2/", "jindan", hammerCount}})
      for (const auto& [button, smashCount] :
           {std::pair("Button_one", int64_t(1)), {"Button_more", multiSmashCount}})
        click(std::string(eggPath) + button, SoundCue::None,
              [=, this] { smash(eggPath, animation, smashCount); });
    showOffers(info["exchageInfo"]);
    setPanelTabs({"Button_smash", "Button_exchange"}, {"Panel_smash", "ListView_offers"});
  }

  void smash(const std::string& eggPath, const char* animation, int64_t smashCount) {
    requestAndReveal(
        "active_egg_lottery", {{"times", smashCount}},
        {.playAndGetSeconds = [=, this](const Value&) { return playCrack(eggPath, animation); },
         .onEnded =
             [=, this](const Value& lotteryReply) {
               for (const char* name : {"Image_egg", "Button_more"}) setShown(eggPath + name, true);
               changeRecord(
                   [](Value& info, const Value& reply) {
                     copyFields(info, reply, {"lotteryCount"});
                     updateTokenCounts(info, reply);
                   },
                   lotteryReply);
             }});
  }

  double playCrack(const std::string& eggPath, const char* animation) {
    constexpr double kCrackSeconds = 1.5;
    const Node& egg = part(eggPath + "Image_egg");
    for (const char* name : {"Image_egg", "Button_more"}) setShown(eggPath + name, false);
    auto& shells = egg.getParent()->addChild(make<Skeleton>("Activity/spine/huodongzacaidan"), -1);
    shells.setPosition(egg.getPosition());
    shells.play(animation, Skeleton::Play::Once);
    shells.runAction(sequence(wait(kCrackSeconds), ::removeSelf()));
    return kCrackSeconds;
  }

  // Used-up offers come last. But those that the player has just used stay in place until he closes
  // the page, so that he sees the result.
  void showOffers(const Value& offers) {
    const auto isListedLast = [this](const Value& offer) {
      return isUsedUp(offer) && !exchangedOfferIds_.contains(offer["id"]);
    };
    Value sortedOffers = Value::list();
    for (const bool isLastGroup : {false, true})
      for (const Value& offer : offers)
        if (isListedLast(offer) == isLastGroup) sortedOffers.push(offer);
    fillList("ListView_offers", "Panel_offer", sortedOffers,
             [this](const Row& row, const Value& offer) { fillOffer(row, offer); });
  }

  void fillOffer(const Row& row, const Value& offer) {
    const bool isLimited = offer["limitCount"].toInt() > 0;
    const Value prizes = itemsOf(offer["awardGrowId"], offer["awardGrowValue"]);
    row.fillPanel("Panel_costs", "Panel_cost", paintedEggs(offer["costGrowId"]), showItem, 6);
    if (!prizes.empty()) showItemWithUsualAmount(Row(row.part("Panel_prize")), prizes[0]);
    row.setText("Text_times",
                isLimited ? offer["exchangeCount"].toText("0") + "/" + offer["limitCount"].toText()
                          : "不限次");
    row.setText("Text_about", isLimited                  ? ""
                              : offer["anyEgg"].toBool() ? "(会兑换所有的彩蛋)"
                                                         : "(会兑换所有组合彩蛋)");
    setClaimButton(row.part<Button>("Button_get"),
                   isUsedUp(offer) ? AwardState::Claimed : AwardState::Claimable,
                   [this, offer] { exchangeOrAskFirst(offer); },
                   {.claimable = "兑换", .claimed = "已兑换"});
  }

  void exchangeOrAskFirst(const Value& offer) {
    if (offer["limitCount"].toInt() >= 0) return exchange(offer["id"]);
    newDialog(*this, "将消耗所有的彩蛋进行奖励兑换", [this, id = offer["id"]] { exchange(id); });
  }

  void exchange(const Value& offerId) {
    claimReward("active_egg_exchange", {{"id", offerId}},
                [offerId, this](Value& info, const Value& reply) {
                  exchangedOfferIds_.push(offerId);
                  updateTokenCounts(info, reply);
                  setFieldById(info.at("exchageInfo"), {"id", offerId},
                               {"exchangeCount", reply["exchangeCount"]});
                });
  }

  Value exchangedOfferIds_ = Value::list();
};

}  // namespace

REGISTER_ACTIVITY(22, LuckyEgg, "幸运砸蛋");
