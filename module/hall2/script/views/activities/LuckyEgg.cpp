// Two eggs to smash with hammers. They contain painted eggs, which can be exchanged for prizes.
#include "engine/anim/Skeleton.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/hall2/script/views/activities/Tokens.h"

namespace {

bool isUsedUp(const Value& offer) { return offer["exchangeCount"] == offer["limitCount"]; }

Value eggsOf(const Value& ids) {
  Value eggs = Value::list();
  for (const Value& id : ids) eggs.push({{"growId", id}, {"value", 1}});
  return eggs;
}

class LuckyEgg : public RevealPage {
 public:
  LuckyEgg()
      : RevealPage({.layout = "hall2/res/Activity/LuckyEgg.csb",
                    .request = "active_egg_info",
                    .keptIfMissing = {"continueMoney"}}) {}

 private:
  void show(const Value& info) override {
    const Value ownEggs = itemsOf(info);
    const int64_t hammers = info["lotteryCount"].toInt();
    showPeriod("Text_time", Period::MonthDay, "活动时间:");
    setText("Text_charge", info["continueMoney"].toText("0") + "元");
    setText("Text_hammers", info["lotteryCount"].toText("0"));
    fillPanel("Panel_today", "Panel_item", eggsOf(info["luckEggId"]), showItem, 4);
    fillPanel("Panel_own/Panel_items", "Panel_item", ownEggs, showItemExactly, 6);
    setEntryRedDot(hammers > 0 || std::ranges::any_of(ownEggs, [](const Value& egg) {
                     return egg["value"].toInt() > 0;
                   }));
    for (const auto& [eggPath, animation, moreTimes] :
         {std::tuple("Panel_egg1/", "zidan", int64_t(10)), {"Panel_egg2/", "jindan", hammers}})
      for (const auto& [button, times] :
           {std::pair("Button_one", int64_t(1)), {"Button_more", moreTimes}})
        click(std::string(eggPath) + button, SoundCue::None,
              [=, this] { smash(eggPath, animation, times); });
    showOffers(info["exchageInfo"]);
    tabPanels({"Button_smash", "Button_exchange"}, {"Panel_smash", "ListView_offers"});
  }

  void smash(const std::string& eggPath, const char* animation, int64_t times) {
    askAndReveal("active_egg_lottery", {{"times", times}},
                 {.play = [=, this](const Value&) { return crack(eggPath, animation); },
                  .ended =
                      [=, this](const Value& reply) {
                        for (const char* name : {"Image_egg", "Button_more"})
                          setShown(eggPath + name, true);
                        change(
                            [](Value& info, const Value& reply) {
                              copyFields(info, reply, {"lotteryCount"});
                              storeTokenCounts(info, reply);
                            },
                            reply);
                      }});
  }

  double crack(const std::string& eggPath, const char* animation) {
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
    const auto isAtEnd = [this](const Value& offer) {
      return isUsedUp(offer) && !exchangedIds_.contains(offer["id"]);
    };
    Value sorted = Value::list();
    for (const bool atEnd : {false, true})
      for (const Value& offer : offers)
        if (isAtEnd(offer) == atEnd) sorted.push(offer);
    fillList("ListView_offers", "Panel_offer", sorted,
             [this](const Row& row, const Value& offer) { fillOffer(row, offer); });
  }

  void fillOffer(const Row& row, const Value& offer) {
    const bool isLimited = offer["limitCount"].toInt() > 0;
    const Value prize = itemsOf(offer["awardGrowId"], offer["awardGrowValue"]);
    row.fillPanel("Panel_costs", "Panel_cost", eggsOf(offer["costGrowId"]), showItem, 6);
    if (!prize.empty()) showItemExactly(Row(row.part("Panel_prize"), 0), prize[0]);
    row.setText("Text_times",
                isLimited ? offer["exchangeCount"].toText("0") + "/" + offer["limitCount"].toText()
                          : "不限次");
    row.setText("Text_about", isLimited                  ? ""
                              : offer["anyEgg"].toBool() ? "(会兑换所有的彩蛋)"
                                                         : "(会兑换所有组合彩蛋)");
    setClaimButton(row.part<Button>("Button_get"),
                   isUsedUp(offer) ? AwardState::Claimed : AwardState::Claimable,
                   [this, offer] { confirmExchange(offer); },
                   {.claimable = "兑换", .claimed = "已兑换"});
  }

  void confirmExchange(const Value& offer) {
    if (offer["limitCount"].toInt() >= 0) return exchange(offer["id"]);
    newDialog(*this, "将消耗所有的彩蛋进行奖励兑换", [this, id = offer["id"]] { exchange(id); });
  }

  void exchange(const Value& id) {
    claimReward("active_egg_exchange", {{"id", id}}, [id, this](Value& info, const Value& reply) {
      exchangedIds_.push(id);
      storeTokenCounts(info, reply);
      setFieldById(info.at("exchageInfo"), {"id", id}, {"exchangeCount", reply["exchangeCount"]});
    });
  }

  Value exchangedIds_ = Value::list();  // of offers
};

}  // namespace

REGISTER_ACTIVITY(22, LuckyEgg, "幸运砸蛋");
