// Prize draws on a board. A light runs to the won prize. If several draws are made together, each
// prize shows how often it was won.
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

// Runs prize draws on a board of cells, each with a light. A derived page turns its record into
// the common form and calls showBoard(), which fills the cells and collects their lights in
// lights_. A click on a draw option goes to startDraw(), which checks the currency and sends the
// request. On the reply, applyReply() updates the record, the light starts to run, and markPrize()
// is called for each prize it reaches. The derived pages supply the currency, the change of the
// record and, if needed, a reaction to each prize.
class PrizeBoardPage : public RevealPage {
 protected:
  // Holds bare pointers, so the texts must outlive the page. The string literals that the derived
  // classes pass do.
  struct DrawConfig {
    const char *request, *drawCountField;  // the request and its field
    const char* wonPrizesField;            // the field of the reply with the numbers of the prizes
    const char* notEnoughText;
  };
  PrizeBoardPage(const ActivityPageOptions& options, const DrawConfig& config)
      : RevealPage(options), config_(config) {}

  // A prize is {prize, growId, value}, where `prize` is its number. A draw option is {times,
  // growId, value}, with its price. Tokens that exist only in the activity have no growId.
  void showBoard(const Value& prizes, const Value& drawOptions) {
    showPeriod("Text_time");
    // The entries point to nodes of the cells and are collected again below. Without this, each
    // redraw would add a second set to the old one.
    lights_.clear();
    fillPanel(
        "Panel_prizes", "Panel_prize", prizes,
        [this](const Row& row, const Value& prize) {
          showItemWithUsualAmount(row, prize);
          lights_.push_back({prize["prize"], &row.part("Image_flash")});
        },
        12);
    fillPanel(
        "Panel_ways", "Panel_way", drawOptions, [this](const Row& row, const Value& drawOption) {
          showItemWithUsualAmount(row, drawOption);
          row.setText("Button_get", "抽" + drawOption["times"].toText() + "次");
          row.click("Button_get", SoundCue::Open, [this, drawOption] { startDraw(drawOption); });
        });
  }
  // Relies on the light being a direct child of its cell.
  Row cellWithLight(const Node& light) const { return Row(*light.getParent()); }
  const std::vector<LightRun::Light>& lights() const { return lights_; }

 private:
  // The result is compared with the option's `value`, which is the price of all its draws
  // together, not of one.
  virtual int64_t ownedCurrencyFor(const Value& drawOption) const = 0;
  // Called before the animation. Changes the record, but doesn't show the prizes yet.
  virtual void applyReply(const Value& reply) = 0;
  // drawIndex counts from 0 in the order of the reply's prize list. By default nothing more
  // happens.
  virtual void onPrizeReached(const Value& /*reply*/, size_t /*drawIndex*/) {}

  // A player with too little gets the hint and no request is sent.
  void startDraw(const Value& drawOption) {
    if (ownedCurrencyFor(drawOption) < drawOption["value"].toInt())
      return newTip(config_.notEnoughText);
    // The price is passed on only if the option has a growId. For tokens of the activity it is
    // null, and the derived page updates their count in applyReply().
    requestAndReveal(config_.request, {{config_.drawCountField, drawOption["times"]}},
                     {.playAndGetSeconds =
                          [this](const Value& reply) {
                            applyReply(reply);
                            return runLight(*this, {.lights = lights_,
                                                    .wonPrizeIds = reply[config_.wonPrizesField],
                                                    .onPrizeLit = [=, this](size_t drawIndex) {
                                                      // The light arrives after the outer function has
                                                      // returned, so this handler works on its own copy of
                                                      // the reply.
                                                      markPrize(reply, drawIndex);
                                                    }});
                          },
                      .price = drawOption.has("growId") ? Value::list({drawOption}) : Value()});
  }

  void markPrize(const Value& reply, size_t drawIndex) {
    const Value& wonPrizes = reply[config_.wonPrizesField];
    const auto light = std::ranges::find(lights_, wonPrizes[drawIndex], &LightRun::Light::prizeId);
    if (light == lights_.end()) return;  // the board has changed meanwhile
    // Counts the wins up to and including this draw. For the prizes 4, 7, 4, 4 the cell of prize 4
    // shows 1, then 2 at index 2 and 3 at index 3.
    const auto winCount =
        std::count(wonPrizes.begin(), wonPrizes.begin() + drawIndex + 1, wonPrizes[drawIndex]);
    const Row row = cellWithLight(*light->node);
    showWinCount(row.node, winCount);
    row.part("Text_count").setColor({252, 255, 0});
    onPrizeReached(reply, drawIndex);
  }

  const DrawConfig config_;
  std::vector<LightRun::Light> lights_;
};

// Draws for diamonds or tokens. After a certain number of draws the tenth prize is guaranteed.
class QFCJ : public PrizeBoardPage {
 public:
  QFCJ()
      : PrizeBoardPage(
            {"hall2/res/Activity/new/QFCJ/QFCJ.csb", "active_diamond_lottery_info", false, false},
            {"active_diamond_lottery", "lotteryCount", "lotteryIds", "活动道具不足"}) {}

 private:
  void show(const Value& info) override {
    Value prizes = Value::list(), drawOptions = Value::list();
    // Maps the server's field names to those that showBoard() and startDraw() read.
    for (const Value& prize : info["awardInfo"])
      prizes.push({{"prize", prize["lotteryId"]},
                   {"growId", prize["awardItemId"]},
                   {"value", prize["awardItemNum"]}});
    for (const Value& cost : info["costInfo"])
      drawOptions.push({{"times", cost["lotteryCount"]},
                        {"growId", cost["costItemId"]},
                        {"value", cost["costItemNum"]}});
    // Has to come before showDrawsToBigPrize(), which finds its cell through the lights collected
    // here.
    showBoard(prizes, drawOptions);
    showDrawsToBigPrize(info["lotteryBigAwardCount"]);
    bindCount(part<Label>("Text_own"), int(drawOptions[drawOptions.size() - 1]["growId"].toInt()),
              [](int64_t count) { return "活动道具：" + fullCountText(count); });
    setEntryRedDot(false);
  }

  void showDrawsToBigPrize(const Value& drawsToBigPrize) {
    // Counted from 0, so this is the tenth cell. A board with fewer prizes shows no such text.
    constexpr size_t kBigPrizeIndex = 9;
    if (lights().size() > kBigPrizeIndex)
      cellWithLight(*lights()[kBigPrizeIndex].node)
          .setText("Text_tips", "再抽" + drawsToBigPrize.toText() + "次必得");
  }

  int64_t ownedCurrencyFor(const Value& drawOption) const override {
    return data().player.count(int(drawOption["growId"].toInt()));
  }
  // The number of draws until the guaranteed prize decreases with each prize that the light
  // reaches.
  void applyReply(const Value& reply) override {
    // A copy, not a reference, since the record's field is overwritten next.
    const Value previousDrawsToBigPrize = currentInfo()["lotteryBigAwardCount"];
    // The record gets the count after the last draw at once, but the label goes back to the old
    // one. With 4 before and the counts 3, 2, 1 in the reply, the record holds 1 while the label
    // shows 4, then 3, 2 and 1 as the light arrives. Without counts in the reply the record stays
    // as it is.
    changeRecord([&](Value& info, const Value&) {
      if (const Value& newCounts = reply["lotteryBigAwardCounts"]; !newCounts.empty())
        info.set("lotteryBigAwardCount", newCounts[newCounts.size() - 1]);
    });
    showDrawsToBigPrize(previousDrawsToBigPrize);
  }
  void onPrizeReached(const Value& reply, size_t drawIndex) override {
    // The reply has one count per draw, in the same order as the won prizes.
    showDrawsToBigPrize(reply["lotteryBigAwardCounts"][drawIndex]);
  }
};

// Draws for cards, which are rewards of tasks.
class CJKHD : public PrizeBoardPage {
 public:
  explicit CJKHD(const char* layout = "hall2/res/Activity/new/CJKHD/CJKHD.csb")
      : PrizeBoardPage({layout, "active_card_lottery_info"},
                       {"active_card_lottery_lottery", "times", "lotteryId", "您的抽奖卡不足"}) {}

 protected:
  void show(const Value& info) override {
    Value prizes = itemsOf(info), drawOptions = Value::list();
    // The items come without numbers, so their position counted from 1 serves as the number. The
    // reply's lotteryId has to use the same numbering, or markPrize() finds no light or the wrong
    // one.
    for (size_t i = 0; i < prizes.size(); ++i) prizes.at(i).set("prize", i + 1);
    // Each draw costs one card, so ten draws need ten. There is no growId, because cards are
    // counted in the record and not among the player's items.
    for (const int drawCount : {1, 10})
      drawOptions.push(
          {{"times", drawCount}, {"img", "Items/card_king.png"}, {"value", drawCount}});
    showBoard(prizes, drawOptions);
    setText("Text_own", "抽奖卡：" + info["cardCount"].toText("0"));
    // While cards are left, the red dot isn't touched here.
    if (info["cardCount"].toInt() == 0) setEntryRedDot(false);
    click("Button_help", SoundCue::Open, [this] { showRules(rules()); });
  }
  virtual std::vector<std::string> rules() const {
    return {" 抽奖卡可通过航海任务获得；",
            "可在背包中对炮台碎片进行合成，合成后会立即获得对应炮台；"};
  }

 private:
  // Both options are paid with the same cards, so the option doesn't matter.
  int64_t ownedCurrencyFor(const Value&) const override {
    return currentInfo()["cardCount"].toInt();
  }
  void applyReply(const Value& reply) override {
    // Takes the server's new total instead of subtracting the price.
    changeRecord([&](Value& info, const Value&) { info.set("cardCount", reply["cardCount"]); });
  }
};

class NewerCJKHD : public CJKHD {
 public:
  NewerCJKHD() : CJKHD("hall2/res/NewerAct/CJKHD/CJKHD.csb") {}

 private:
  void show(const Value& info) override {
    // The base fills the board and binds the help button. That button calls the virtual rules(),
    // so it shows the longer list below without being bound again.
    CJKHD::show(info);
    const int showcaseItemId = int(info["showGrowId"].toInt());
    // The panel is hidden if the item has no icon.
    setShown("Panel_showcase", !itemIconPath(showcaseItemId).empty());
    showItem(Row(part("Panel_showcase")), {{"growId", showcaseItemId}});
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
