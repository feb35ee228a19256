// A prize draw that costs pearls. Players win gems, which they can exchange for gold, and get gifts
// for many draws.
#include "engine/layout/Skeleton.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/hall2/script/views/activities/Tokens.h"

namespace {

// The index in this table is also the row of the gem in the panels and the number of its gold
// offer, so the order matters.
constexpr Token kGems[] = {{Grow::GEMSTONE_1_ID, "Activity/l.png"},
                           {Grow::GEMSTONE_2_ID, "Activity/g.png"},
                           {Grow::GEMSTONE_3_ID, "Activity/b.png"},
                           {Grow::GEMSTONE_4_ID, "Activity/z.png"}};
constexpr int kPearlId = Grow::DRAGON_LOTTERY_COUNT_ID;

// The gifts for a number of draws.
class ActiveDragonGiftView : public ViewBase {
 public:
  ActiveDragonGiftView() : ViewBase("hall2/res/Activity/DragonGetGiftLayer.csb") {}

  // Sent after a successful claim. This view doesn't change its own list; the page reloads and
  // passes the new gifts to setListView().
  Signal<> claimed;

  // Runs when the view is created and again from DragonTreasure::show() while the view is open.
  // The number of draws comes from the player's items, not from the gifts.
  void setListView(const Value& gifts) {
    const int64_t totalDraws = data().player.count(Grow::DRAGON_USE_LOTTERY_COUNT_ID);
    fillList("gift_list", "Panel_item", gifts, [=, this](const Row& row, const Value& gift) {
      const int64_t goal = gift["lotteryCount"].toInt();
      // The gift's fields are renamed here to the ones that fillClaimRow() is given for a reward.
      fillClaimRow(row, "抽奖" + std::to_string(goal) + "次，可获得奖励",
                   {{"state", gift["state"]},
                    {"growId", gift["awardGrowId"]},
                    {"growValue", gift["awardGrowValue"]}},
                   [this, id = gift["id"]] {
                     claim(*this, "active_dragon_treasure_accumulate", {{"id", id}},
                           [this](const Value&) { claimed(); });
                   });
      row.part("Text_des").setPositionY(62);
      row.part<LoadingBar>("update_bar").setPercent(percentOf(totalDraws, goal));
      // The number is not capped: 12 draws for a goal of 10 read "12/10".
      row.setText("Text_point", std::to_string(totalDraws) + "/" + std::to_string(goal));
    });
  }

 protected:
  void onCreate() override { setListView(arguments()["gifts"]); }
};

// The counts of pearls and gems live in the shared player data, which show() updates from the
// reply. A draw ends with a reload, so the counts, offers and gifts are then renewed together.
class DragonTreasure : public RevealPage {
 public:
  DragonTreasure()
      : RevealPage({.layout = "hall2/res/Activity/DragonTreasure.csb",
                    .request = "active_dragon_treasure",
                    .cachesReply = true}) {}

 private:
  void show(const Value& info) override {
    // Has to come first, because the gem counts and chooseDrawCount() below read the player's
    // data.
    data().player.setGrows(info["growId"], info["growValue"]);
    showBanner("Image_banner");
    showPeriod("Text_time", PeriodFormat::MonthDay);
    setEntryRedDot(hasClaimableReward(info["accumulateInfo"]) || hasTokensToSpend(info));
    click("Button_help", SoundCue::Open, [] { showActivityRules("dragon"); });
    fillPanel("Panel_packs", "Panel_pack", firstFew(info["shopInfo"], 2), fillPack, 12);
    // The values of this list are not used. It just makes four rows, and the row index selects the
    // gem.
    fillPanel("Panel_own", "Panel_gem", Value::list({0, 1, 2, 3}),
              [](const Row& row, const Value&) {
                row.setPicture("Image_icon", kGems[row.index].picture);
                row.setText("Text_count", data().player.count(kGems[row.index].id));
              });
    fillPanel(
        "Panel_exchange", "Panel_offer", firstFew(info["exchageInfo"], 5),
        [this](const Row& row, const Value& offer) { fillOffer(row, offer); }, 8);
    setPanelTabs({"Button_draw", "Button_exchange"}, {"Panel_draw", "Panel_exchange"});
    click("Button_less", [this] { chooseDrawCount(drawCount_ - 1); });
    click("Button_more", [this] { chooseDrawCount(drawCount_ + 1); });
    click("Button_start", SoundCue::None, [this] { startDraw(); });
    click("Image_gift", SoundCue::Open, [this] { showGifts(); });
    // Applies the limit again, since there may be fewer pearls than at the last choice.
    chooseDrawCount(drawCount_);
    // An open gift view gets the new states here, so a claimed gift changes without the view being
    // opened again.
    if (auto* giftView = hall().getView<ActiveDragonGiftView>("ActiveDragonGiftView"))
      giftView->setListView(info["accumulateInfo"]);
  }

  static void fillPack(const Row& row, const Value& pack) {
    // The pack's first value is its gold and the second its pearls.
    const int64_t price = pack["price"].toInt();
    row.setText("Text_gold",
                yuanText(price, "元得") + amountText(pack["growValue"][0].toInt()) + "金币", 240);
    row.setText("Text_pearls", "x" + pack["growValue"][1].toText("0"));
    setBuyButton(row.part<Button>("Button_buy"), int(pack["shopId"].toInt()), price, false,
                 {"元购买"});
  }

  // Each kind of gem can be exchanged for gold. The last offer is an item that costs all kinds.
  void fillOffer(const Row& row, const Value& offer) {
    const int prizeItemId = int(offer["awardGrowId"][0].toInt());
    // The offers at index 0 to 3 cost the gem with the same index. The one at index 4 shows all
    // four gems and is named after its item.
    const bool isGoldOffer = row.index < std::size(kGems);
    row.setText("Text_name",
                isGoldOffer ? offer["awardGrowValue"][0].toText() + "金币" : itemName(prizeItemId),
                190);
    showItemIcon(row.part<Sprite>("Image_icon"), prizeItemId);
    row.fillPanel(
        "Panel_cost", "Image_gem",
        isGoldOffer ? Value::list({row.index}) : Value::list({0, 1, 2, 3}),
        [](const Row& gem, const Value& gemIndex) {
          dynamic_cast<Sprite&>(gem.node).setPicture(kGems[gemIndex.toInt()].picture);
        },
        2);
    // Shows the first cost amount, also for the offer with four gems.
    row.setText("Button_ex", "x" + offer["costGrowValue"][0].toText("0"));
    row.click("Button_ex", SoundCue::Open, [this, id = offer["id"]] {
      claimReward("active_dragon_treasure_exchage", {{"id", id}}, updateTokenCounts);
    });
  }

  // Not more than the player has pearls for.
  void chooseDrawCount(int64_t count) {
    constexpr int64_t kMaxDraws = 10;
    const int64_t pearls = data().player.count(kPearlId);
    // The inner clamp sets the upper limit: 4 pearls allow 4 draws, 25 allow 10. With no pearls
    // the limit is 1, not 0, because a clamp whose upper bound is below its lower one is
    // undefined.
    drawCount_ = std::clamp<int64_t>(count, 1, std::clamp<int64_t>(pearls, 1, kMaxDraws));
    setText("Button_start", "抽" + std::to_string(drawCount_) + "次");
    setText("Text_lastTimes", pearls);
  }

  // Nothing is changed in the stored info here. The reload at the end fetches the new counts.
  void startDraw() {
    requestAndReveal(
        "active_dragon_treasure_lottery", {{"count", drawCount_}},
        {.playAndGetSeconds = [this](const Value& reply) { return playGemFall(reply); },
         .onEnded = [this](const Value&) { reload(); },
         .getPrizes =
             [](const Value& reply) { return prizesWithoutSpentToken(reply, kGems, kPearlId); }});
  }

  double playGemFall(const Value& reply) {
    constexpr double kShakeSeconds = 2, kFallSeconds = 1;
    constexpr float kStartY = 160, kEndY = 118;
    // The same filter as in getPrizes, so that the falling gem is the first of the prizes shown
    // afterwards and not the spent pearls.
    const Value prizes = prizesWithoutSpentToken(reply, kGems, kPearlId);
    auto& gem = part<Sprite>("Image_ball");
    if (prizes[0].has("img")) gem.setPicture(prizes[0]["img"].toText());
    // An earlier fall leaves the gem 42 lower, or somewhere in between if it is stopped midway. So
    // it is stopped, hidden and put back to its starting height.
    gem.stopAllActions();
    gem.setVisible(false);
    gem.setPositionY(kStartY);
    // The gem appears after the shaking, falls and turns for a second, rests for another and
    // vanishes. The leading :: selects the action, because the name alone would find the member
    // function show().
    gem.runAction(sequence(wait(kShakeSeconds), ::show(),
                           together(ease(Ease::Out, moveBy(kFallSeconds, {0, kEndY - kStartY}), 1),
                                    rotateBy(kFallSeconds, 150)),
                           wait(1), hide()));
    part<Skeleton>("Skeleton_draw").play("BY_LGCJ", Skeleton::Play::Once);
    // Leaves out the last second, in which the gem just lies there, so the reveal can go on while
    // it is still visible.
    return kShakeSeconds + kFallSeconds;
  }

  void showGifts() {
    // The cast gives null if no such view was opened, and then there is nothing to connect to.
    auto* giftView = dynamic_cast<ActiveDragonGiftView*>(
        hall().open("showActiveDragonGift", {{"gifts", currentInfo()["accumulateInfo"]}}));
    if (giftView) giftView->claimed.connect(this, [this] { reload(); });
  }

  // Kept when show() runs again and limited anew by chooseDrawCount().
  int64_t drawCount_ = 1;  // draws at once
};

}  // namespace

REGISTER_VIEW(ActiveDragonGiftView);
REGISTER_ACTIVITY(11, DragonTreasure, "龙宫宝藏");
