// A prize wheel that can be used for several draws at once, and a leaderboard.
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RankBoard.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

constexpr int kDraws[] = {1, 3, 10};

struct DeepSeaTreasure : RevealPage {
  DeepSeaTreasure()
      : RevealPage({.layout = "hall2/res/Activity/DeepSeaTreasure.csb",
                    .request = "active_deep_sea_snatch",
                    .keptIfMissing = {"continueMoney", "currScore", "currRank", "awardStrs"}}) {}

  void show(const Value& info) override {
    if (!isPlaying()) {
      fillWheel(*this, "Panel_wheel", info["awardStrs"], [](const Row& cell, const Value& award) {
        showUsual(cell, awardItems(award.toText())[0]);
      });
      showScore();
    }
    const auto time = [this](const char* field) {
      return VQTimeUtil::formatDateTimesString(entry()[field].toInt() / 1000,
                                               VQTimeUtil::MONTH_DAY_HOUR_MIN);
    };
    setText("Text_time", time("starttime") + "至" + time("endtime"));
    setText("Text_money", info["continueMoney"].toText("0"));
    showDraws();
    click("Button_start", SoundCue::None, [this] { drawTimes(left(), 0); });
    click("Button_rank", SoundCue::Open, [this] { showBoard(true); });
    click("Button_back", SoundCue::Close, [this] {
      showBoard(false);
      refresh();
    });
  }

  int64_t left() const { return info()["lotteryCount"].toInt(); }

  void showScore() const {
    setText("Text_score", info()["currScore"].toText("0"));
    if (info()["currRank"].toInt() > 0) setText("Text_rank", info()["currRank"]);
  }

  void showDraws() {
    setText("Text_left", left());
    setEntryRedDot(left() > 0);
    for (size_t i = 0; i < std::size(kDraws); ++i) {
      const std::string name = "Button_draw" + std::to_string(i + 1);
      const int count = kDraws[i];
      const bool isEnough = count <= left();
      auto& button = part<Button>(name);
      setButtonColor(button, !isEnough        ? ButtonColor::Gray
                             : i + 1 == last_ ? ButtonColor::Blue
                                              : ButtonColor::Green);
      button.setEnabled(isEnough);
      click(name, SoundCue::None, [this, count, i] { drawTimes(count, i + 1); });
    }
  }

  // --- Draws: one of the buttons, or all remaining draws with the button on the wheel ---
  void drawTimes(int64_t times, size_t button) {
    if (times <= 0 && !isPlaying()) return newTip("您的抽奖次数不足");
    playCue(SoundCue::Open);
    askAndReveal("active_deep_sea_snatch_lottery", {{"times", times}},
                 {.play = [this](const Value& reply) { return turn(reply); },
                  .now =
                      [this, button](Value& info, const Value& reply) {
                        last_ = button;
                        copyFields(info, reply, {"lotteryCount", "currScore", "currRank"});
                      },
                  .then = [this](const Value&) { showScore(); }});
  }

  // The wheel turns to the first prize. Then all won prizes light up: together if the player used
  // the button on the wheel, otherwise one after the other.
  double turn(const Value& reply) {
    constexpr double kEach = 1, kGain = 1.5;
    const bool isSlow = last_ > 0;
    Node& wheel = part("Panel_wheel");
    std::vector<Ref<Action>> steps;
    std::map<int64_t, int64_t> hits;  // how often each prize was won
    for (const Value& id : reply["lotteryId"]) {
      const int64_t prize = id.toInt(), times = ++hits[prize];
      steps.push_back(call([=, this] { mark(prize, times, isSlow); }));
      if (isSlow) steps.push_back(wait(kEach));
    }
    steps.push_back(call([this, reply] { showGain(reply); }));
    const Ref<Action> marks = sequence(std::move(steps));
    clearMarks();
    const Node* first = wheel.getChildByTag(int(reply["lotteryId"][0].toInt()));
    return turnWheel(wheel, first ? -first->getRotation() : 0,
                     [&wheel, marks] { wheel.runAction(marks); }) +
           (isSlow ? kEach * double(reply["lotteryId"].size()) : 0) + kGain;
  }

  void clearMarks() {
    lightPrize(part("Panel_wheel"), 0);
    for (const Node* cell : all("Panel_wheel/Panel_prize")) showWins(*cell, 0);
  }

  void mark(int64_t prize, int64_t times, bool blinks) {
    const Node* cell = part("Panel_wheel").getChildByTag(int(prize));
    if (!cell) return;
    Node& light = cell->child("Image_light");
    light.setVisible(true);
    light.stopAllActions();
    if (blinks) light.runAction(blink(1, 6));
    showWins(*cell, times);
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
  void showBoard(bool on) {
    setShown("Panel_view", !on);
    setShown("Panel_board", on);
    if (!on) return;
    if (!std::exchange(reloadsRanks_, true)) schedule([this] { askRanks(); }, 300);
    askRanks();
  }

  void askRanks() {
    load(*this, "active_deep_sea_snatch_rank", {}, [this](const Value& board) {
      Value players = Value::list();
      for (const Value& one : board["ranks"]) {
        Value player = one;
        player.set("credits", one["score"]);
        players.push(player);
      }
      const int64_t own = board["currRank"].toInt();
      setText("Text_myScore", "我的积分：" + board["currScore"].toText("0"));
      setText("Text_myRank", "我的名次：" + (own > 0 ? std::to_string(own) : "未上榜"));
      showPlaces(*this, placesOf(players));
    });
  }

  size_t last_ = 1;  // the last used button; 0 for the one on the wheel
  bool reloadsRanks_ = false;
};

}  // namespace

REGISTER_ACTIVITY(18, DeepSeaTreasure, "深海夺宝");
