// A prize wheel that can be used for several draws at once, and a leaderboard.
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RankBoard.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

// Entry i belongs to the button numbered i + 1. The buttons count from 1 because 0 stands for the
// button on the wheel.
constexpr int kDrawCounts[] = {1, 3, 10};

// drawPrizes() sends a draw, playWheel() turns the wheel and marks the prizes, and showScore()
// brings the totals up to date at the end. The leaderboard is a second panel in the same layout,
// with its own request.
struct DeepSeaTreasure : RevealPage {
  DeepSeaTreasure()
      : RevealPage(
            {.layout = "hall2/res/Activity/DeepSeaTreasure.csb",
             .request = "active_deep_sea_snatch",
             .fieldsKeptIfMissing = {"continueMoney", "currScore", "currRank", "awardStrs"}}) {}

  void show(const Value& info) override {
    // While a draw is revealed, new cells would disturb the turning wheel, and the new score would
    // appear before the prizes.
    if (!isAnimating()) {
      fillWheel(*this, "Panel_wheel", info["awardStrs"], [](const Row& cell, const Value& award) {
        showItemWithUsualAmount(cell, parseAwardItems(award.toText())[0]);
      });
      showScore();
    }
    const auto dateText = [this](const char* field) {
      // The entry holds milliseconds, the formatter gets seconds.
      return VQTimeUtil::formatDateTimesString(entry()[field].toInt() / 1000,
                                               VQTimeUtil::MONTH_DAY_HOUR_MIN);
    };
    setText("Text_time", dateText("starttime") + "至" + dateText("endtime"));
    setText("Text_money", info["continueMoney"].toText("0"));
    showDrawsLeft();
    // The number of draws is read at the click, so it is current. No sound is given here, because
    // drawPrizes() plays one after its own check.
    click("Button_start", SoundCue::None, [this] { drawPrizes(drawsLeft(), 0); });
    click("Button_rank", SoundCue::Open, [this] { setLeaderboardShown(true); });
    click("Button_back", SoundCue::Close, [this] {
      setLeaderboardShown(false);
      reload();
    });
  }

  int64_t drawsLeft() const { return currentInfo()["lotteryCount"].toInt(); }

  void showScore() const {
    setText("Text_score", currentInfo()["currScore"].toText("0"));
    if (currentInfo()["currRank"].toInt() > 0) setText("Text_rank", currentInfo()["currRank"]);
  }

  void showDrawsLeft() {
    setText("Text_left", drawsLeft());
    setEntryRedDot(drawsLeft() > 0);
    for (size_t i = 0; i < std::size(kDrawCounts); ++i) {
      const std::string buttonName = "Button_draw" + std::to_string(i + 1);
      const int drawCount = kDrawCounts[i];
      // With 5 draws left, the buttons for 1 and 3 can be used and the one for 10 is grey. Grey
      // takes precedence over the blue of the last used button.
      const bool hasEnoughDraws = drawCount <= drawsLeft();
      auto& button = part<Button>(buttonName);
      setButtonColor(button, !hasEnoughDraws              ? ButtonColor::Gray
                             : i + 1 == lastButtonNumber_ ? ButtonColor::Blue
                                                          : ButtonColor::Green);
      button.setEnabled(hasEnoughDraws);
      click(buttonName, SoundCue::None, [this, drawCount, i] { drawPrizes(drawCount, i + 1); });
    }
  }

  // --- Draws: one of the buttons, or all remaining draws with the button on the wheel ---
  void drawPrizes(int64_t drawCount, size_t buttonNumber) {
    // During a reveal the count may already be 0 because of the running draw. The tip would be
    // misleading then, so the call goes on to requestAndReveal().
    if (drawCount <= 0 && !isAnimating()) return newTip("您的抽奖次数不足");
    playCue(SoundCue::Open);
    requestAndReveal("active_deep_sea_snatch_lottery", {{"times", drawCount}},
                     {.playAndGetSeconds = [this](const Value& reply) { return playWheel(reply); },
                      .applyChange =
                          [this, buttonNumber](Value& info, const Value& reply) {
                            // playWheel() chooses its way of marking by this number, so it must be
                            // set before the wheel plays. Setting it with the reply also keeps a
                            // mere click from changing it.
                            lastButtonNumber_ = buttonNumber;
                            // The score is stored now, but its label changes in onEnded.
                            copyFields(info, reply, {"lotteryCount", "currScore", "currRank"});
                          },
                      .onEnded = [this](const Value&) { showScore(); }});
  }

  // The wheel turns to the first prize. Then all won prizes light up: together if the player used
  // the button on the wheel, otherwise one after the other.
  double playWheel(const Value& reply) {
    constexpr double kSecondsPerPrize = 1, kScoreGainSeconds = 1.5;
    const bool marksOneByOne = lastButtonNumber_ > 0;
    Node& wheel = part("Panel_wheel");
    std::vector<Ref<Action>> actions;
    std::map<int64_t, int64_t> winCounts;  // how often each prize was won
    for (const Value& drawnId : reply["lotteryId"]) {
      // Each mark carries the count up to that draw. For the ids 4, 7, 4 the marks are 4 with 1, 7
      // with 1 and 4 with 2, so a repeated prize counts up on screen.
      const int64_t prizeId = drawnId.toInt(), winCount = ++winCounts[prizeId];
      // Captures copies, since the actions run after this function has returned and its locals are
      // gone.
      actions.push_back(call([=, this] { markPrize(prizeId, winCount, marksOneByOne); }));
      if (marksOneByOne) actions.push_back(wait(kSecondsPerPrize));
    }
    actions.push_back(call([this, reply] { showScoreGain(reply); }));
    const Ref<Action> markAction = sequence(std::move(actions));
    // markPrize() only switches lights on, so the marks of the previous draw have to go before the
    // wheel turns.
    clearMarks();
    // The cells are tagged with their prize ids. Turning the wheel by the negative rotation of a
    // cell brings that cell upright: one at 90 degrees needs -90. If there is no such cell, the
    // target is 0.
    const Node* firstPrizeCell = wheel.getChildByTag(int(reply["lotteryId"][0].toInt()));
    // Adds up the turn, the marks and the score gain. Three draws by a lower button take the turn
    // plus 3 + 1.5 seconds; by the wheel's own button, the turn plus 1.5. The sum must match the
    // waits in the sequence above, or the reveal would end too early or too late.
    return turnWheel(wheel, firstPrizeCell ? -firstPrizeCell->getRotation() : 0,
                     [&wheel, markAction] { wheel.runAction(markAction); }) +
           (marksOneByOne ? kSecondsPerPrize * double(reply["lotteryId"].size()) : 0) +
           kScoreGainSeconds;
  }

  void clearMarks() {
    lightPrize(part("Panel_wheel"), 0);
    for (const Node* cell : findAll("Panel_wheel/Panel_prize")) showWinCount(*cell, 0);
  }

  void markPrize(int64_t prizeId, int64_t winCount, bool blinks) {
    const Node* cell = part("Panel_wheel").getChildByTag(int(prizeId));
    // An id without a cell is passed over, and the marks after it still run.
    if (!cell) return;
    Node& light = cell->child("Image_light");
    light.setVisible(true);
    // A prize won twice may still be blinking from the first time, and two blinks on one light
    // would disturb each other.
    light.stopAllActions();
    if (blinks) light.runAction(blink(1, 6));
    showWinCount(*cell, winCount);
  }

  void showScoreGain(const Value& reply) {
    if (reply["lotteryScore"].toInt() <= 0) return;
    Node& gainLabel = part("Text_gain");
    setText("Text_gain", "+" + reply["lotteryScore"].toText());
    gainLabel.setOpacity(0);
    gainLabel.setVisible(true);
    // The label rises by 20 while it is visible. The last move takes it back at once, unseen, so
    // that the next gain starts from the same height.
    gainLabel.runAction(
        sequence(fadeIn(0.2), moveBy(0.5, {0, 20}), fadeOut(0.5), moveBy(0, {0, -20})));
  }

  // --- The leaderboard. Once it was opened, it is reloaded every five minutes ---
  void setLeaderboardShown(bool isShown) {
    setShown("Panel_view", !isShown);
    setShown("Panel_board", isShown);
    if (!isShown) return;
    // The flag lets the timer start just once. Without it, each opening of the leaderboard would
    // add another one.
    if (!std::exchange(reloadsRanks_, true)) schedule([this] { requestRanks(); }, 300);
    requestRanks();
  }

  void requestRanks() {
    loadFromServer(*this, "active_deep_sea_snatch_rank", {}, [this](const Value& board) {
      Value players = Value::list();
      for (const Value& record : board["ranks"]) {
        Value player = record;
        // The rows are built from "credits", while the reply calls the field "score". The record
        // is copied because the reply cannot be changed.
        player.set("credits", record["score"]);
        players.push(player);
      }
      const int64_t ownRank = board["currRank"].toInt();
      setText("Text_myScore", "我的积分：" + board["currScore"].toText("0"));
      // A rank of 0 or less means that the player is not on the board.
      setText("Text_myRank", "我的名次：" + (ownRank > 0 ? std::to_string(ownRank) : "未上榜"));
      showLeaderboard(*this, leaderboardRows(players));
    });
  }

  size_t lastButtonNumber_ = 1;  // the last used button; 0 for the one on the wheel
  bool reloadsRanks_ = false;
};

}  // namespace

REGISTER_ACTIVITY(18, DeepSeaTreasure, "深海夺宝");
