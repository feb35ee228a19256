// A prize wheel that can be used for several draws at once, and a leaderboard.
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RankBoard.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

constexpr int kDrawCounts[] = {1, 3, 10};

struct DeepSeaTreasure : RevealPage {
  DeepSeaTreasure()
      : RevealPage({.layout = "hall2/res/Activity/DeepSeaTreasure.csb",
                    .request = "active_deep_sea_snatch",
                    .keptIfMissing = {"continueMoney", "currScore", "currRank", "awardStrs"}}) {}

  void show(const Value& info) override {
    if (!isPlaying()) {
      fillWheel(*this, "Panel_wheel", info["awardStrs"], [](const Row& cell, const Value& award) {
        showItemExactly(cell, awardItems(award.toText())[0]);
      });
      showScore();
    }
    const auto dateText = [this](const char* field) {
      return VQTimeUtil::formatDateTimesString(entry()[field].toInt() / 1000,
                                               VQTimeUtil::MONTH_DAY_HOUR_MIN);
    };
    setText("Text_time", dateText("starttime") + "至" + dateText("endtime"));
    setText("Text_money", info["continueMoney"].toText("0"));
    showDraws();
    click("Button_start", SoundCue::None, [this] { drawTimes(drawsLeft(), 0); });
    click("Button_rank", SoundCue::Open, [this] { showBoard(true); });
    click("Button_back", SoundCue::Close, [this] {
      showBoard(false);
      refresh();
    });
  }

  int64_t drawsLeft() const { return info()["lotteryCount"].toInt(); }

  void showScore() const {
    setText("Text_score", info()["currScore"].toText("0"));
    if (info()["currRank"].toInt() > 0) setText("Text_rank", info()["currRank"]);
  }

  void showDraws() {
    setText("Text_left", drawsLeft());
    setEntryRedDot(drawsLeft() > 0);
    for (size_t i = 0; i < std::size(kDrawCounts); ++i) {
      const std::string name = "Button_draw" + std::to_string(i + 1);
      const int count = kDrawCounts[i];
      const bool isEnough = count <= drawsLeft();
      auto& button = part<Button>(name);
      setButtonColor(button, !isEnough              ? ButtonColor::Gray
                             : i + 1 == lastButton_ ? ButtonColor::Blue
                                                    : ButtonColor::Green);
      button.setEnabled(isEnough);
      click(name, SoundCue::None, [this, count, i] { drawTimes(count, i + 1); });
    }
  }

  // --- Draws: one of the buttons, or all remaining draws with the button on the wheel ---
  void drawTimes(int64_t drawCount, size_t button) {
    if (drawCount <= 0 && !isPlaying()) return newTip("您的抽奖次数不足");
    playCue(SoundCue::Open);
    askAndReveal("active_deep_sea_snatch_lottery", {{"times", drawCount}},
                 {.play = [this](const Value& reply) { return playWheel(reply); },
                  .change =
                      [this, button](Value& info, const Value& reply) {
                        lastButton_ = button;
                        copyFields(info, reply, {"lotteryCount", "currScore", "currRank"});
                      },
                  .ended = [this](const Value&) { showScore(); }});
  }

  // The wheel turns to the first prize. Then all won prizes light up: together if the player used
  // the button on the wheel, otherwise one after the other.
  double playWheel(const Value& reply) {
    constexpr double kPrizeSeconds = 1, kGainSeconds = 1.5;
    const bool isOneByOne = lastButton_ > 0;
    Node& wheel = part("Panel_wheel");
    std::vector<Ref<Action>> actions;
    std::map<int64_t, int64_t> winCounts;  // how often each prize was won
    for (const Value& id : reply["lotteryId"]) {
      const int64_t prizeId = id.toInt(), winCount = ++winCounts[prizeId];
      actions.push_back(call([=, this] { markPrize(prizeId, winCount, isOneByOne); }));
      if (isOneByOne) actions.push_back(wait(kPrizeSeconds));
    }
    actions.push_back(call([this, reply] { showGain(reply); }));
    const Ref<Action> marks = sequence(std::move(actions));
    clearMarks();
    const Node* firstPrize = wheel.getChildByTag(int(reply["lotteryId"][0].toInt()));
    return turnWheel(wheel, firstPrize ? -firstPrize->getRotation() : 0,
                     [&wheel, marks] { wheel.runAction(marks); }) +
           (isOneByOne ? kPrizeSeconds * double(reply["lotteryId"].size()) : 0) + kGainSeconds;
  }

  void clearMarks() {
    lightPrize(part("Panel_wheel"), 0);
    for (const Node* cell : all("Panel_wheel/Panel_prize")) showWins(*cell, 0);
  }

  void markPrize(int64_t prizeId, int64_t winCount, bool blinks) {
    const Node* cell = part("Panel_wheel").getChildByTag(int(prizeId));
    if (!cell) return;
    Node& light = cell->child("Image_light");
    light.setVisible(true);
    light.stopAllActions();
    if (blinks) light.runAction(blink(1, 6));
    showWins(*cell, winCount);
  }

  void showGain(const Value& reply) {
    if (reply["lotteryScore"].toInt() <= 0) return;
    Node& gain = part("Text_gain");
    setText("Text_gain", "+" + reply["lotteryScore"].toText());
    gain.setOpacity(0);
    gain.setVisible(true);
    gain.runAction(sequence(fadeIn(0.2), moveBy(0.5, {0, 20}), fadeOut(0.5), moveBy(0, {0, -20})));
  }

  // --- The leaderboard. Once it was opened, it is reloaded every five minutes ---
  void showBoard(bool isShown) {
    setShown("Panel_view", !isShown);
    setShown("Panel_board", isShown);
    if (!isShown) return;
    if (!std::exchange(reloadsRanks_, true)) schedule([this] { requestRanks(); }, 300);
    requestRanks();
  }

  void requestRanks() {
    load(*this, "active_deep_sea_snatch_rank", {}, [this](const Value& board) {
      Value players = Value::list();
      for (const Value& record : board["ranks"]) {
        Value player = record;
        player.set("credits", record["score"]);
        players.push(player);
      }
      const int64_t ownRank = board["currRank"].toInt();
      setText("Text_myScore", "我的积分：" + board["currScore"].toText("0"));
      setText("Text_myRank", "我的名次：" + (ownRank > 0 ? std::to_string(ownRank) : "未上榜"));
      showPlaces(*this, placeRows(players));
    });
  }

  size_t lastButton_ = 1;  // the last used button; 0 for the one on the wheel
  bool reloadsRanks_ = false;
};

}  // namespace

REGISTER_ACTIVITY(18, DeepSeaTreasure, "深海夺宝");
