// Prize draws on a board. A light runs to the won prize. If several draws are made together, each
// prize shows how often it was won.
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

class PrizeBoard : public RevealPage {
 protected:
  struct DrawConfig {
    const char *request, *timesField;  // the request and its field
    const char* prizesField;           // the field of the reply with the numbers of the prizes
    const char* tooFewText;
  };
  PrizeBoard(const ActivityRow& options, const DrawConfig& config)
      : RevealPage(options), config_(config) {}

  // A prize is {prize, growId, value}, where `prize` is its number. A way to draw is {times,
  // growId, value}, with its price. Tokens that exist only in the activity have no growId.
  void showBoard(const Value& prizes, const Value& drawKinds) {
    showPeriod("Text_time");
    lights_.clear();
    fillPanel(
        "Panel_prizes", "Panel_prize", prizes,
        [this](const Row& row, const Value& prize) {
          showItemExactly(row, prize);
          lights_.push_back({prize["prize"], &row.part("Image_flash")});
        },
        12);
    fillPanel("Panel_ways", "Panel_way", drawKinds, [this](const Row& row, const Value& drawKind) {
      showItemExactly(row, drawKind);
      row.setText("Button_get", "抽" + drawKind["times"].toText() + "次");
      row.click("Button_get", SoundCue::Open, [this, drawKind] { startDraw(drawKind); });
    });
  }
  Row cell(const Node& light) const { return {*light.getParent(), 0}; }
  const std::vector<LightRun::Light>& lights() const { return lights_; }

 private:
  virtual int64_t ownedAmount(const Value& drawKind) const = 0;
  // Shows what has changed, except for the prizes.
  virtual void showChanges(const Value& reply) = 0;
  virtual void reached(const Value& /*reply*/, size_t /*draw*/) {}

  void startDraw(const Value& drawKind) {
    if (ownedAmount(drawKind) < drawKind["value"].toInt()) return newTip(config_.tooFewText);
    askAndReveal(config_.request, {{config_.timesField, drawKind["times"]}},
                 {.play =
                      [this](const Value& reply) {
                        showChanges(reply);
                        return runLight(
                            *this, {.lights = lights_,
                                    .won = reply[config_.prizesField],
                                    .reached = [=, this](size_t draw) { markPrize(reply, draw); }});
                      },
                  .price = drawKind.has("growId") ? Value::list({drawKind}) : Value()});
  }

  void markPrize(const Value& reply, size_t draw) {
    const Value& wonPrizes = reply[config_.prizesField];
    const auto light = std::ranges::find(lights_, wonPrizes[draw], &LightRun::Light::prize);
    if (light == lights_.end()) return;  // the board has changed meanwhile
    const auto winCount =
        std::count(wonPrizes.begin(), wonPrizes.begin() + draw + 1, wonPrizes[draw]);
    const Row row = cell(*light->node);
    showWins(row.node, winCount);
    row.part("Text_count").setColor({252, 255, 0});
    reached(reply, draw);
  }

  const DrawConfig config_;
  std::vector<LightRun::Light> lights_;
};

// Draws for diamonds or tokens. After a certain number of draws the tenth prize is guaranteed.
class QFCJ : public PrizeBoard {
 public:
  QFCJ()
      : PrizeBoard(
            {"hall2/res/Activity/new/QFCJ/QFCJ.csb", "active_diamond_lottery_info", false, false},
            {"active_diamond_lottery", "lotteryCount", "lotteryIds", "活动道具不足"}) {}

 private:
  void show(const Value& info) override {
    Value prizes = Value::list(), drawKinds = Value::list();
    for (const Value& prize : info["awardInfo"])
      prizes.push({{"prize", prize["lotteryId"]},
                   {"growId", prize["awardItemId"]},
                   {"value", prize["awardItemNum"]}});
    for (const Value& cost : info["costInfo"])
      drawKinds.push({{"times", cost["lotteryCount"]},
                      {"growId", cost["costItemId"]},
                      {"value", cost["costItemNum"]}});
    showBoard(prizes, drawKinds);
    showGuarantee(info["lotteryBigAwardCount"]);
    bindCount(part<Label>("Text_own"), int(drawKinds[drawKinds.size() - 1]["growId"].toInt()),
              [](int64_t count) { return "活动道具：" + allDigits(count); });
    setEntryRedDot(false);
  }

  void showGuarantee(const Value& draws) {
    constexpr size_t kBigPrizeIndex = 9;
    if (lights().size() > kBigPrizeIndex)
      cell(*lights()[kBigPrizeIndex].node).setText("Text_tips", "再抽" + draws.toText() + "次必得");
  }

  int64_t ownedAmount(const Value& drawKind) const override {
    return data().player.grow(int(drawKind["growId"].toInt()));
  }
  // The number of draws until then decreases with each prize that the light reaches.
  void showChanges(const Value& reply) override {
    const Value previousCount = info()["lotteryBigAwardCount"];
    change([&](Value& info, const Value&) {
      if (const Value& newCounts = reply["lotteryBigAwardCounts"]; !newCounts.empty())
        info.set("lotteryBigAwardCount", newCounts[newCounts.size() - 1]);
    });
    showGuarantee(previousCount);
  }
  void reached(const Value& reply, size_t draw) override {
    showGuarantee(reply["lotteryBigAwardCounts"][draw]);
  }
};

// Draws for cards, which are rewards of tasks.
class CJKHD : public PrizeBoard {
 public:
  explicit CJKHD(const char* layout = "hall2/res/Activity/new/CJKHD/CJKHD.csb")
      : PrizeBoard({layout, "active_card_lottery_info"},
                   {"active_card_lottery_lottery", "times", "lotteryId", "您的抽奖卡不足"}) {}

 protected:
  void show(const Value& info) override {
    Value prizes = itemsOf(info), drawKinds = Value::list();
    for (size_t i = 0; i < prizes.size(); ++i) prizes.at(i).set("prize", i + 1);
    for (const int times : {1, 10})
      drawKinds.push({{"times", times}, {"img", "Items/card_king.png"}, {"value", times}});
    showBoard(prizes, drawKinds);
    setText("Text_own", "抽奖卡：" + info["cardCount"].toText("0"));
    if (info["cardCount"].toInt() == 0) setEntryRedDot(false);
    click("Button_help", SoundCue::Open, [this] { showRules(rules()); });
  }
  virtual std::vector<std::string> rules() const {
    return {" 抽奖卡可通过航海任务获得；",
            "可在背包中对炮台碎片进行合成，合成后会立即获得对应炮台；"};
  }

 private:
  int64_t ownedAmount(const Value&) const override { return info()["cardCount"].toInt(); }
  void showChanges(const Value& reply) override {
    change([&](Value& info, const Value&) { info.set("cardCount", reply["cardCount"]); });
  }
};

class NewerCJKHD : public CJKHD {
 public:
  NewerCJKHD() : CJKHD("hall2/res/NewerAct/CJKHD/CJKHD.csb") {}

 private:
  void show(const Value& info) override {
    CJKHD::show(info);
    const int showcaseId = int(info["showGrowId"].toInt());
    setShown("Panel_showcase", !itemIcon(showcaseId).empty());
    showItem(Row(part("Panel_showcase"), 0), {{"growId", showcaseId}});
  }
  std::vector<std::string> rules() const override {
    auto rules = CJKHD::rules();
    rules.push_back("可在背包中对翅膀碎片进行合成，合成后会立即获得对应翅膀；");
    return rules;
  }
};

}  // namespace

REGISTER_ACTIVITY(29, QFCJ, "钻石抽奖");
REGISTER_ACTIVITY(31, CJKHD, "幸运抽卡");
REGISTER_ACTIVITY(204, NewerCJKHD, "幸运抽卡");
