// Duels between the player's shark and three rivals. They cost points, which come with packs.
#include "engine/anim/Skeleton.h"
#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

// Exchanges duel points for items or gold.
class FFExchangePoint : public ViewBase {
 public:
  FFExchangePoint() : ViewBase("hall2/res/Activity/new/DYZZ/ExchangePointLayer.csb") {}

  void showView(const Value& info) {
    Value rows = info["exchangeInfo"];
    if (rows.isNull()) rows = Value::list();
    rows.push({{"exchangeId", kAllPointsId}});
    goldPerPoint_ = info["fishPointExchangeGold"].toText("0");
    setText("Text_pointNum", info["fishPoint"].toText("0"));
    fillList("ListView_exchange", "Item", rows,
             [this](const Row& row, const Value& offer) { fillOffer(row, offer); });
  }
  Signal<> exchanged;

 protected:
  void onCreate() override {
    closeByMask();
    showView(arguments());
  }

 private:
  static constexpr int kAllPointsId = -1;

  void fillOffer(const Row& row, const Value& offer) {
    const bool isAll = offer["exchangeId"] == kAllPointsId;
    const Value &exchangeCount = offer["alreadyExchangeCount"], &limit = offer["limitCount"];
    row.setShown("Panel_swap", !isAll);
    row.setText("Text_allExchange", isAll ? "每点决斗点可兑换" + goldPerPoint_ + "金币" : "");
    if (!isAll) {
      row.setText("Text_cost", "决斗点 " + offer["cost"].toText());
      showItemExactly(Row(row.part("Panel_item"), 0), itemsOf(offer)[0]);
      row.setText("Text_limit",
                  "兑换" + exchangeCount.toText("0") + "/" + limit.toText("0") + "次");
    }
    const bool isAvailable = isAll || exchangeCount.toInt() < limit.toInt();
    setClaimButton(
        row.part<Button>("Image_btnEx"), isAvailable ? AwardState::Claimable : AwardState::Claimed,
        [this, isAll, id = offer["exchangeId"]] {
          if (!isAll) return exchange(id);
          newDialog(*this, "将消耗所有的决斗点进行奖励兑换", [this] { exchange(kAllPointsId); });
        },
        {.claimable = isAll ? "全部兑换" : "兑换", .claimed = "已兑换"});
  }
  void exchange(const Value& id) {
    claim(*this, "active_fight_fish_exchange", {{"exchangeId", id}},
          [this](const Value&) { exchanged(); });
  }

  std::string goldPerPoint_;  // if all are exchanged
};

struct Rival {
  const char *skeleton, *name;
};
constexpr Rival kRivals[] = {{"dianman", "电鳗"}, {"qiyu", "旗鱼"}, {"dashayu", "大鲨鱼"}};

class FightingFish : public RevealPage {
 public:
  FightingFish() : RevealPage({"hall2/res/Activity/new/DYZZ/DYZZ.csb", "active_fight_fish_info"}) {}

 private:
  void show(const Value& info) override {
    showPeriod("Text_activeTime", Period::MonthDay, "");
    setEntryRedDot(false);
    setText("Text_fightingPoint", info["fishPoint"].toText("0"));
    click("Image_exchangePoint", SoundCue::Open, [this] {
      auto* popup = dynamic_cast<FFExchangePoint*>(hall().open("showDuelExchange", this->info()));
      if (popup) observe(popup->exchanged, [this] { refresh(); });
    });
    click("Image_startDuel", SoundCue::Open, [this] { duel(); });
    if (auto* popup = hall().getView<FFExchangePoint>("FFExchangePoint")) popup->showView(info);
    fillPanel(
        "Panel_packs", "Panel_pack", firstFew(info["shopInfo"], 3),
        [](const Row& row, const Value& pack) {
          row.setText("Text_buyGold", amountText(pack["growValue"][0].toInt()) + "金币", 160);
          row.setText("Text_sendPoint", "赠送" + pack["fishPoint"].toText() + "决斗点");
          showGoods(row, pack, {"元购买"});
        },
        12);
    setShown("Panel_arenas", !isPlaying());
    setTabs(
        {"Image_stadium1", "Image_stadium2", "Image_stadium3"},
        [this](size_t arena) { showArena(arena); }, arena_);
  }

  void showArena(size_t arena) {
    const Value& arenaInfo = info()["houseInfo"][arena];
    Node& rival = part("Image_duelBg2");
    arena_ = arena;
    setText("Text_rivalName", kRivals[arena].name);
    if (Node* previousFish = rival.findChild("fish")) previousFish->removeFromParent();
    const std::string skeletonName = kRivals[arena].skeleton;
    auto& fish = rival.addChild(make<Skeleton>("kelpora/res/img/kelpora/game/fish/spine/" +
                                               skeletonName + "/" + skeletonName),
                                -1, "fish");
    fish.setScale(-1, 1);  // mirrored: the two face each other
    fish.play();
    setShown("Panel_start", arenaInfo && !isPlaying());
    setText("Text_duelTips", "消耗" + arenaInfo["point"].toText("0") + "决斗点参战");
    fillPanel("Panel_prizes", "Panel_item", itemsOf(arenaInfo), showItemExactly, 4);
  }

  void duel() {
    askAndReveal(
        "active_fight_fish_lottery",
        {{"houseType", info()["houseInfo"][arena_]["houseType"]}, {"times", 1}},
        {.play = [this](const Value& reply) { return playFight(reply["descId"][0].toInt()); },
         .change = [](Value& info, const Value& reply) { copyFields(info, reply, {"fishPoint"}); },
         .ended =
             [this](const Value&) {
               setShown("Image_evaluate", false);
               setShown("Image_duelVs", true);
               show(info());
             },
         .blocksTaps = false});
  }

  // The two move apart and fight. Then the grade is shown.
  double playFight(int64_t grade) {
    constexpr double kRetreatSeconds = 1, kClashSeconds = 2.5, kGradeSeconds = 1;
    approach(-20);
    runAction(sequence(wait(kRetreatSeconds), call([this] { playClash(); }), wait(kClashSeconds),
                       call([this, grade] { showGrade(grade); })));
    return kRetreatSeconds + kClashSeconds + kGradeSeconds;
  }
  void approach(float distance) {
    part("Image_duelBg").runAction(moveBy(0.3, {distance, 0}));
    part("Image_duelBg2").runAction(moveBy(0.3, {-distance, 0}));
  }
  void playClash() {
    Node& ring = part("Panel_duelAni");
    approach(kClashDistance);
    auto& animation = ring.addChild(make<Skeleton>("Activity/spine/douyuzhanzheng"));
    animation.setPosition(ring.getContentSize().width / 2, ring.getContentSize().height / 2 - 5);
    animation.on(Skeleton::Event::End,
                 [&animation](const std::string&) { animation.removeFromParent(); });
    animation.play("douyuzhanzheng", Skeleton::Play::Once);
    setShown("Panel_duelAni", true);
    setShown("Image_alarm", true);
    setShown("Image_duelVs", false);
    std::vector<Ref<Action>> steps;
    for (int count = 4; count >= 0; --count) {
      steps.push_back(call([this, count] { setText("Text_countdown", count); }));
      steps.push_back(wait(0.5));
    }
    runAction(sequence(std::move(steps)));
  }
  void showGrade(int64_t grade) {
    constexpr const char* kGrades[] = {"S", "A", "B", "C", "D"};
    const bool isKnown = grade >= 1 && grade <= int64_t(std::size(kGrades));
    approach(20 - kClashDistance);
    setShown("Panel_duelAni", false);
    setShown("Image_alarm", false);
    setText("Image_evaluate", isKnown ? std::string("评价 ") + kGrades[grade - 1] : "");
    part("Image_evaluate")
        .runAction(sequence(scaleTo(0, 2), ::show(), ease(Ease::BackOut, scaleTo(0.25, 1))));
  }

  static constexpr float kClashDistance = 180;  // how far they approach for the fight

  size_t arena_ = 0;
};

}  // namespace

REGISTER_VIEW(FFExchangePoint);
REGISTER_ACTIVITY(23, FightingFish, "斗鱼战争");
