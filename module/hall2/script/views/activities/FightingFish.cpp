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
    rows.push({{"exchangeId", kAllPoints}});
    gold_ = info["fishPointExchangeGold"].toText("0");
    setText("Text_pointNum", info["fishPoint"].toText("0"));
    fillList("ListView_exchange", "Item", rows,
             [this](const Row& row, const Value& swap) { fill(row, swap); });
  }
  Signal<> exchanged;

 protected:
  void onCreate() override {
    closeByMask();
    showView(arguments());
  }

 private:
  static constexpr int kAllPoints = -1;

  void fill(const Row& row, const Value& swap) {
    const bool isAll = swap["exchangeId"] == kAllPoints;
    const Value &count = swap["alreadyExchangeCount"], &limit = swap["limitCount"];
    row.setShown("Panel_swap", !isAll);
    row.setText("Text_allExchange", isAll ? "每点决斗点可兑换" + gold_ + "金币" : "");
    if (!isAll) {
      row.setText("Text_cost", "决斗点 " + swap["cost"].toText());
      showUsual(Row(row.part("Panel_item"), 0), itemsOf(swap)[0]);
      row.setText("Text_limit", "兑换" + count.toText("0") + "/" + limit.toText("0") + "次");
    }
    const bool isOpen = isAll || count.toInt() < limit.toInt();
    claimButton(
        row.part<Button>("Image_btnEx"), isOpen ? AwardState::Claimable : AwardState::Claimed,
        [this, isAll, id = swap["exchangeId"]] {
          if (!isAll) return exchange(id);
          newDialog(*this, "将消耗所有的决斗点进行奖励兑换", [this] { exchange(kAllPoints); });
        },
        {.claimable = isAll ? "全部兑换" : "兑换", .claimed = "已兑换"});
  }
  void exchange(const Value& id) {
    claim(*this, "active_fight_fish_exchange", {{"exchangeId", id}},
          [this](const Value&) { exchanged(); });
  }

  std::string gold_;  // for each point, if all are exchanged
};

struct Rival {
  const char *figure, *name;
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
    tabs(
        {"Image_stadium1", "Image_stadium2", "Image_stadium3"},
        [this](size_t arena) { showArena(arena); }, arena_);
  }

  void showArena(size_t arena) {
    const Value& house = info()["houseInfo"][arena];
    Node& rival = part("Image_duelBg2");
    arena_ = arena;
    setText("Text_rivalName", kRivals[arena].name);
    if (Node* before = rival.findChild("fish")) before->removeFromParent();
    const std::string figure = kRivals[arena].figure;
    auto& fish = rival.addChild(
        make<Skeleton>("kelpora/res/img/kelpora/game/fish/spine/" + figure + "/" + figure), -1,
        "fish");
    fish.setScale(-1, 1);  // mirrored: the two face each other
    fish.play();
    setShown("Panel_start", house && !isPlaying());
    setText("Text_duelTips", "消耗" + house["point"].toText("0") + "决斗点参战");
    fillPanel("Panel_prizes", "Panel_item", itemsOf(house), showUsual, 4);
  }

  void duel() {
    askAndReveal(
        "active_fight_fish_lottery",
        {{"houseType", info()["houseInfo"][arena_]["houseType"]}, {"times", 1}},
        {.play = [this](const Value& reply) { return fight(reply["descId"][0].toInt()); },
         .now = [](Value& info, const Value& reply) { copyFields(info, reply, {"fishPoint"}); },
         .then =
             [this](const Value&) {
               setShown("Image_evaluate", false);
               setShown("Image_duelVs", true);
               show(info());
             },
         .holds = false});
  }

  // The two move apart and fight. Then the grade is shown.
  double fight(int64_t grade) {
    constexpr double kAway = 1, kClash = 2.5, kVerdict = 1;
    approach(-20);
    runAction(sequence(wait(kAway), call([this] { clash(); }), wait(kClash),
                       call([this, grade] { judge(grade); })));
    return kAway + kClash + kVerdict;
  }
  void approach(float way) {
    part("Image_duelBg").runAction(moveBy(0.3, {way, 0}));
    part("Image_duelBg2").runAction(moveBy(0.3, {-way, 0}));
  }
  void clash() {
    Node& ring = part("Panel_duelAni");
    approach(kClose);
    auto& fight = ring.addChild(make<Skeleton>("Activity/spine/douyuzhanzheng"));
    fight.setPosition(ring.getContentSize().width / 2, ring.getContentSize().height / 2 - 5);
    fight.on(Skeleton::Event::End, [&fight](const std::string&) { fight.removeFromParent(); });
    fight.play("douyuzhanzheng", Skeleton::Play::Once);
    setShown("Panel_duelAni", true);
    setShown("Image_alarm", true);
    setShown("Image_duelVs", false);
    std::vector<Ref<Action>> steps;
    for (int left = 4; left >= 0; --left) {
      steps.push_back(call([this, left] { setText("Text_countdown", left); }));
      steps.push_back(wait(0.5));
    }
    runAction(sequence(std::move(steps)));
  }
  void judge(int64_t grade) {
    constexpr const char* kGrades[] = {"S", "A", "B", "C", "D"};
    const bool isKnown = grade >= 1 && grade <= int64_t(std::size(kGrades));
    approach(20 - kClose);
    setShown("Panel_duelAni", false);
    setShown("Image_alarm", false);
    setText("Image_evaluate", isKnown ? std::string("评价 ") + kGrades[grade - 1] : "");
    part("Image_evaluate")
        .runAction(sequence(scaleTo(0, 2), ::show(), ease(Ease::BackOut, scaleTo(0.25, 1))));
  }

  static constexpr float kClose = 180;  // how far they approach for the fight

  size_t arena_ = 0;
};

}  // namespace

REGISTER_VIEW(FFExchangePoint);
REGISTER_ACTIVITY(23, FightingFish, "斗鱼战争");
