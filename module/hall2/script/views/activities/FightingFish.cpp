// Duels between the player's shark and three rivals. They cost points, which come with packs.
#include "engine/layout/Skeleton.h"
#include "module/hall2/script/component/HeldBackPrizes.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

// Exchanges duel points for items or gold.
class FFExchangePoint : public ViewBase {
 public:
  FFExchangePoint() : ViewBase("hall2/res/Activity/new/DYZZ/ExchangePointLayer.csb") {}

  // Called when the popup is created, and again by the page when new data arrives while it is
  // open.
  void showView(const Value& info) {
    Value offers = info["exchangeInfo"];
    // Without this, a record with no offers would leave no list to which the row for all points
    // can be added.
    if (offers.isNull()) offers = Value::list();
    // This row is not from the record. It has nothing but its id, so fillOffer() must not read a
    // cost, limit or item from it.
    offers.push({{"exchangeId", kAllPointsOfferId}});
    // Must be set before the list is filled, because fillOffer() uses it.
    goldPerPoint_ = info["fishPointExchangeGold"].toText("0");
    setText("Text_pointNum", info["fishPoint"].toText("0"));
    fillList("ListView_exchange", "Item", offers,
             [this](const Row& row, const Value& offer) { fillOffer(row, offer); });
  }
  // Raised after an exchange. The page listens to it and reloads, which also refreshes this popup.
  Signal<> exchanged;

 protected:
  void onCreate() override {
    closeOnMaskTap();
    showView(arguments());
  }

 private:
  static constexpr int kAllPointsOfferId = -1;

  void fillOffer(const Row& row, const Value& offer) {
    const bool isForAllPoints = offer["exchangeId"] == kAllPointsOfferId;
    const Value &exchangeCount = offer["alreadyExchangeCount"], &limit = offer["limitCount"];
    row.setShown("Panel_swap", !isForAllPoints);
    row.setText("Text_allExchange",
                isForAllPoints ? "每点决斗点可兑换" + goldPerPoint_ + "金币" : "");
    if (!isForAllPoints) {
      row.setText("Text_cost", "决斗点 " + offer["cost"].toText());
      showItemWithUsualAmount(Row(row.part("Panel_item")), itemsOf(offer)[0]);
      row.setText("Text_limit",
                  "兑换" + exchangeCount.toText("0") + "/" + limit.toText("0") + "次");
    }
    // With a limit of 3, an offer exchanged twice is still available, and after the third time it
    // counts as claimed. Exchanging all points has no limit.
    const bool isAvailable = isForAllPoints || exchangeCount.toInt() < limit.toInt();
    setClaimButton(row.part<Button>("Image_btnEx"),
                   isAvailable ? AwardState::Claimable : AwardState::Claimed,
                   [this, isForAllPoints, id = offer["exchangeId"]] {
                     // A single offer is exchanged at once. Spending all points is confirmed
                     // first.
                     if (!isForAllPoints) return exchange(id);
                     newDialog(*this, "将消耗所有的决斗点进行奖励兑换",
                               [this] { exchange(kAllPointsOfferId); });
                   },
                   {.claimable = isForAllPoints ? "全部兑换" : "兑换", .claimed = "已兑换"});
  }
  void exchange(const Value& offerId) {
    claim(*this, "active_fight_fish_exchange", {{"exchangeId", offerId}},
          [this](const Value&) { exchanged(); });
  }

  std::string goldPerPoint_;  // if all are exchanged
};

// The skeleton name is used both as folder and as file name, the other one is shown to the player.
struct Rival {
  const char *skeleton, *name;
};
// The order must match the three tabs and houseInfo, since one index is used for all of them.
constexpr Rival kRivals[] = {{"dianman", "电鳗"}, {"qiyu", "旗鱼"}, {"dashayu", "大鲨鱼"}};

// duel() sends the request and playFight() runs the scene on a timer. At the end the page is shown
// again from the record, which by then has the new number of points.
class FightingFish : public RevealPage {
 public:
  FightingFish() : RevealPage({"hall2/res/Activity/new/DYZZ/DYZZ.csb", "active_fight_fish_info"}) {}

 private:
  void show(const Value& info) override {
    showPeriod("Text_activeTime", PeriodFormat::MonthDay, "");
    setEntryRedDot(false);
    setText("Text_fightingPoint", info["fishPoint"].toText("0"));
    click("Image_exchangePoint", SoundCue::Open, [this] {
      auto* popup = dynamic_cast<FFExchangePoint*>(hall().open("showDuelExchange", currentInfo()));
      if (popup) observe(popup->exchanged, [this] { reload(); });
    });
    click("Image_startDuel", SoundCue::Open, [this] { duel(); });
    // An open popup gets the new data too, for instance after the reload that follows an exchange.
    if (auto* popup = hall().getView<FFExchangePoint>("FFExchangePoint")) popup->showView(info);
    fillPanel(
        "Panel_packs", "Panel_pack", firstFew(info["shopInfo"], 3),
        [](const Row& row, const Value& pack) {
          row.setText("Text_buyGold", amountText(pack["growValue"][0].toInt()) + "金币", 160);
          row.setText("Text_sendPoint", "赠送" + pack["fishPoint"].toText() + "决斗点");
          showGoods(row, pack, {"元购买"});
        },
        12);
    // Taps are not blocked during a fight, so a refresh in the middle of one must not bring the
    // arenas back.
    setShown("Panel_arenas", !isAnimating());
    // Passing the stored index keeps the chosen arena when the page is refreshed.
    setTabs(
        {"Image_stadium1", "Image_stadium2", "Image_stadium3"},
        [this](size_t arenaIndex) { showArena(arenaIndex); }, arenaIndex_);
  }

  void showArena(size_t arenaIndex) {
    const Value& arenaInfo = currentInfo()["houseInfo"][arenaIndex];
    Node& rivalPanel = part("Image_duelBg2");
    arenaIndex_ = arenaIndex;
    setText("Text_rivalName", kRivals[arenaIndex].name);
    // This runs on each change of tab, so the old fish must go first or both would be visible.
    if (Node* previousFish = rivalPanel.findChild("fish")) previousFish->removeFromParent();
    const std::string skeletonName = kRivals[arenaIndex].skeleton;
    auto& fish = rivalPanel.addChild(make<Skeleton>("kelpora/res/img/kelpora/game/fish/spine/" +
                                                    skeletonName + "/" + skeletonName),
                                     -1, "fish");
    fish.setScale(-1, 1);  // mirrored: the two face each other
    fish.play();
    // Without data for this arena there is nothing to start, so the panel stays hidden.
    setShown("Panel_start", arenaInfo && !isAnimating());
    setText("Text_duelTips", "消耗" + arenaInfo["point"].toText("0") + "决斗点参战");
    fillPanel("Panel_prizes", "Panel_item", itemsOf(arenaInfo), showItemWithUsualAmount, 4);
  }

  void duel() {
    requestAndReveal(
        "active_fight_fish_lottery",
        {{"houseType", currentInfo()["houseInfo"][arenaIndex_]["houseType"]}, {"times", 1}},
        {.playAndGetSeconds =
             [this](const Value& reply) { return playFight(reply["descId"][0].toInt()); },
         .applyChange = [](Value& info,
                           const Value& reply) { copyFields(info, reply, {"fishPoint"}); },
         .onEnded =
             [this](const Value&) {
               // Puts back what the fight changed: showGrade() left the grade visible, and
               // playClash() hid the "VS" picture.
               setShown("Image_evaluate", false);
               setShown("Image_duelVs", true);
               show(currentInfo());
             },
         .blocksTaps = false});
  }

  // The two move apart and fight. Then the grade is shown.
  double playFight(int64_t grade) {
    // The returned sum, 1 + 2.5 + 1 = 4.5 seconds, has to cover the whole sequence, including the
    // time in which the grade can be read.
    constexpr double kRetreatSeconds = 1, kClashSeconds = 2.5, kGradeSeconds = 1;
    approach(-20);
    runAction(sequence(wait(kRetreatSeconds), call([this] { playClash(); }), wait(kClashSeconds),
                       call([this, grade] { showGrade(grade); })));
    return kRetreatSeconds + kClashSeconds + kGradeSeconds;
  }
  // A positive distance brings the two together, a negative one moves them apart. The moves are
  // relative, so those of one fight must add up to zero: -20 + 180 - 160 = 0. Otherwise the panels
  // would drift with each duel.
  void approach(float distance) {
    part("Image_duelBg").runAction(moveBy(0.3, {distance, 0}));
    part("Image_duelBg2").runAction(moveBy(0.3, {-distance, 0}));
  }
  void playClash() {
    Node& fightPanel = part("Panel_duelAni");
    approach(kClashDistance);
    auto& animation = fightPanel.addChild(make<Skeleton>("Activity/spine/douyuzhanzheng"));
    animation.setPosition(fightPanel.getContentSize().width / 2,
                          fightPanel.getContentSize().height / 2 - 5);
    animation.on(Skeleton::Event::End,
                 [&animation](const std::string&) { animation.removeFromParent(); });
    animation.play("douyuzhanzheng", Skeleton::Play::Once);
    setShown("Panel_duelAni", true);
    setShown("Image_alarm", true);
    setShown("Image_duelVs", false);
    std::vector<Ref<Action>> countdownActions;
    // Five numbers of half a second take 2.5 seconds, the same as kClashSeconds. If one changes,
    // the other must follow, or the countdown no longer ends with the fight.
    for (int count = 4; count >= 0; --count) {
      countdownActions.push_back(call([this, count] { setText("Text_countdown", count); }));
      countdownActions.push_back(wait(0.5));
    }
    runAction(sequence(std::move(countdownActions)));
  }
  void showGrade(int64_t grade) {
    constexpr const char* kGrades[] = {"S", "A", "B", "C", "D"};
    // Grades count from 1: 1 is S, 3 is B and 5 is D. For other values the label stays empty and
    // no index goes out of range.
    const bool isKnownGrade = grade >= 1 && grade <= int64_t(std::size(kGrades));
    // Goes back by 160, which is the approach of 180 less the retreat of 20 at the beginning.
    approach(20 - kClashDistance);
    setShown("Panel_duelAni", false);
    setShown("Image_alarm", false);
    setText("Image_evaluate", isKnownGrade ? std::string("评价 ") + kGrades[grade - 1] : "");
    // The label is doubled in size before it becomes visible, so it is seen shrinking into place.
    part("Image_evaluate")
        .runAction(sequence(scaleTo(0, 2), ::show(), ease(Ease::BackOut, scaleTo(0.25, 1))));
  }

  static constexpr float kClashDistance = 180;  // how far they approach for the fight

  // Used by duel() to find the houseType, so it must follow the visible tab.
  size_t arenaIndex_ = 0;
};

}  // namespace

REGISTER_VIEW(FFExchangePoint);
REGISTER_ACTIVITY(23, FightingFish, "斗鱼战争");
