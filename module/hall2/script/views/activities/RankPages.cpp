// The leaderboards of activities: for catching bosses, or certain kinds of fish.
#include "engine/file/Files.h"
#include "module/hall2/script/component/RankBoard.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// One leaderboard for today and one for the whole activity. The server can close each of them.
class TwoBoards : public ActivityPage {
 protected:
  // `tabsHeight` is the height of the tab buttons. If they are hidden, the list uses that space.
  TwoBoards(const ActivityPageOptions& options, const char* rulesName, float tabsHeight = 0)
      : ActivityPage(options), rulesName_(rulesName), tabsHeight_(tabsHeight) {}

  // Draws today's board for true and that of the whole activity for false. show() calls it
  // directly if one board is open, otherwise through the tabs.
  virtual void showBoard(bool isDayBoard) = 0;

  // A board is also shown while no player is on it yet.
  bool isEmpty(const Value& info) const override {
    return !info["dayOnOff"].toBool() && !info["activityOnOff"].toBool();
  }

  void show(const Value& info) override {
    const bool hasDayBoard = info["dayOnOff"].toBool(),
               hasActivityBoard = info["activityOnOff"].toBool();
    showPeriod("Text_time");
    setEntryRedDot(false);
    // The minimum score is copied into the handler, as `info` is only borrowed for this call.
    click("Button_help", SoundCue::Open, [this, minRankScore = info["rankLimit"].toInt()] {
      showActivityRules(rulesName_, minRankScore);
    });
    setShown("Panel_tabs", hasDayBoard && hasActivityBoard);
    // With both boards open the tabs need their space. Otherwise the list grows by tabsHeight_,
    // which is 0 for a page that gave no height, so nothing moves there.
    setExtraListHeight(hasDayBoard && hasActivityBoard ? 0 : tabsHeight_);
    // Different flags mean that exactly one board is open, and hasDayBoard then tells which.
    if (hasDayBoard != hasActivityBoard) return showBoard(hasDayBoard);
    setTabs(
        {"Button_day", "Button_period"},
        [this](size_t tab) {
          // Stores the new tab and compares the old one with it. A redraw of the same tab
          // therefore doesn't send the player back to the top of the list.
          const bool hasTabChanged = std::exchange(tab_, tab) != tab;
          showBoard(tab == 0);
          if (hasTabChanged) part<ListView>("ListView_ranks").jumpToPercent(0);
        },
        tab_);
  }

 private:
  // Takes the total extra height, not a change, and applies only the difference to what is set
  // already, so repeated calls don't add up. From 0 to 54 the list gets 54 taller and its position
  // moves by 27, half of that, while the top panel moves up by the full 54. Going back to 0 undoes
  // all of it.
  void setExtraListHeight(float extraHeight) {
    if (extraHeight == extraHeight_) return;
    Node &list = part("ListView_ranks"), &topPanel = part("Panel_top");
    const auto [width, height] = list.getContentSize();
    list.setContentSize({width, height + extraHeight - extraHeight_});
    list.setPositionY(list.getPositionY() + (extraHeight - extraHeight_) / 2);
    topPanel.setPositionY(topPanel.getPositionY() + extraHeight - extraHeight_);
    extraHeight_ = extraHeight;
  }

  // Only the pointer is kept, so the name must outlive the page, as a string literal does.
  const char* rulesName_;
  const float tabsHeight_;
  // Outlives a redraw, so setTabs() gets the tab that the player was on. Tab 0 is today's board
  // here.
  size_t tab_ = 0;
  // The extra height now in effect. setExtraListHeight() has to keep it in step with the nodes.
  float extraHeight_ = 0;
};

struct BossRank : TwoBoards {
  BossRank()
      : TwoBoards({"hall2/res/Activity/new/BossTakandRank/BossRank.csb", "active_boss_score_rank"},
                  "bossRank", 54) {}

  // Both boards use the same nodes, and the flag selects the fields and the wording. Text added
  // for one board must be set for the other too, or it stays after a change of tab.
  void showBoard(bool isDayBoard) override {
    constexpr int64_t kMaxPlaces = 10;
    const Value& score = currentInfo()[isDayBoard ? "dayBossScore" : "activityBossScore"];
    const Value& players = currentInfo()[isDayBoard ? "dayRanks" : "activityRanks"];
    setText("Text_place", isDayBoard ? "日榜名次" : "期榜名次");
    setText("Text_points", "深海资源");
    // Without a score in the record the label keeps its text.
    if (score) setText("Text_myScore", (isDayBoard ? "今日资源：" : "本期资源：") + score.toText());
    setText("Text_myRank", "我的名次：" + ownPlaceText(players));
    showLeaderboard(
        *this,
        leaderboardRows(players, currentInfo()[isDayBoard ? "dayRankAwards" : "activityRankAwards"],
                        kMaxPlaces, currentInfo()["rankLimit"].toInt()));
  }
};

// The scores with warheads and super weapons.
struct NuclearScore : TwoBoards {
  NuclearScore()
      : TwoBoards({"hall2/res/Activity/NuclearScore.csb", "active_torpedo_score_rank"},
                  "nuclearScore") {
    constexpr double kReloadSeconds = 300;
    // Set up in the constructor, so there is one timer per page, however often show() runs.
    schedule([this] { reload(); }, kReloadSeconds);
  }

  void show(const Value& info) override {
    // Comes first, because it writes Text_time as well. The dotted dates below have to replace
    // that text.
    TwoBoards::show(info);
    showBanner("Image_banner");
    showPeriod("Text_time", PeriodFormat::DottedDates);
  }

  void showBoard(bool isDayBoard) override {
    const Value &score = currentInfo()[isDayBoard ? "dayTorpedoScore" : "activityTorpedoScore"],
                &players = currentInfo()[isDayBoard ? "dayRanks" : "activityRanks"];
    Value rankRows = leaderboardRows(players);
    // Cuts the items before both uses of the rows, so the text for the player's own reward names
    // the same items, at most two, as the list shows.
    for (size_t i = 0; i < rankRows.size(); ++i)
      rankRows.at(i).set("items", firstFew(rankRows[i]["items"], 2));
    if (score) setText("Text_myScore", (isDayBoard ? "今日积分：" : "本期积分：") + score.toText());
    setText("Text_myRank", "我的名次：" + ownPlaceText(rankRows));
    setText("Text_myReward", "我的奖励：" + ownRewardText(rankRows), 300);
    showLeaderboard(*this, rankRows);
  }

  // Joins the item names in the player's own row with spaces. If he isn't on the board, or his row
  // has no items, the result is "无".
  static std::string ownRewardText(const Value& rankRows) {
    std::string itemNames;
    for (const Value& row : rankRows)
      if (row["playerId"] == data().player.getPlayerId())
        for (const Value& item : row["items"])
          itemNames += (itemNames.empty() ? "" : " ") + itemName(int(item["growId"].toInt()));
    return itemNames.empty() ? "无" : itemNames;
  }
};

// The leaderboards of the whole activity, of today and of yesterday.
class CustomRank : public ActivityPage {
 public:
  CustomRank()
      : ActivityPage(
            {"hall2/res/Activity/new/CustomRank/customRankLayer.csb", "active_custom_rank"}) {}

 private:
  void show(const Value&) override {
    showPeriod("Text_time", PeriodFormat::DottedDates);
    setEntryRedDot(false);
    click("Button_help", SoundCue::None, [this] { showFishRules(); });
    // The order must match kBoards in showBoard(), which is indexed with the tab. Unlike in
    // TwoBoards, the whole activity comes first.
    setTabs(
        {"Button_period", "Button_day", "Button_yesterday"},
        [this](size_t tab) {
          const bool hasTabChanged = std::exchange(tab_, tab) != tab;
          showBoard();
          if (hasTabChanged) part<ListView>("ListView_ranks").jumpToPercent(0);
        },
        tab_);
  }

  void showBoard() {
    const bool isYesterday = tab_ == 2;
    // One row per tab: the whole activity, today and yesterday. Yesterday has only ranks, so its
    // other fields are empty and must not be looked up.
    constexpr struct {
      const char *ranksField, *awardsField, *scoreField;
    } kBoards[] = {{"activityRanks", "activityRankAwards", "activityScore"},
                   {"dayRanks", "dayRankAwards", "dayScore"},
                   {"lastDayRankHistorys", "", ""}};
    const auto& [ranksField, awardsField, scoreField] = kBoards[tab_];
    // For yesterday `awards` is an empty value. The conditional makes a temporary, which the const
    // reference keeps alive until the end of the method.
    const Value &ranks = currentInfo()[ranksField],
                &awards = isYesterday ? Value() : currentInfo()[awardsField];
    const Value rankRows = leaderboardRows(ranks, awards, lastPlaceWithAward(awards));
    showLeaderboard(*this, rankRows);
    // Set for each tab, because the labels are shared: once yesterday has hidden them, the other
    // tabs must bring them back.
    setShown("Text_myRank", !isYesterday);
    setShown("Text_myScore", !isYesterday);
    if (isYesterday) return;
    setText("Text_myRank", "我的名次：" + ownPlaceText(ranks));
    setText("Text_myScore", "我的积分：" + currentInfo()[scoreField].toText("0"));
  }

  // Some kinds of fish share a name.
  void showFishRules() const {
    const Value fishTable = files().readJson("kelpora/res/kelporaconfig/fish.json");
    std::vector<std::string> listedNames;
    std::string fishNamesText;
    // Looks up each open kind in the whole table, so the names follow the order of openFishKinds.
    // If the kinds 3 and 8 have the same name, it is listed once.
    for (const Value& fishKind : currentInfo()["openFishKinds"])
      for (const Value& fish : fishTable)
        if (const std::string name = fish["chinesename"].toText();
            fish["id"] == fishKind && std::ranges::find(listedNames, name) == listedNames.end()) {
          fishNamesText += (listedNames.empty() ? "" : "、") + name;
          listedNames.push_back(name);
        }
    // Without a single name there is no dialog and no sound. That is why the help button is silent
    // and the sound is played further down.
    if (listedNames.empty()) return;
    // The class is registered for the activities 62 and 63, and the type in the record tells which
    // one is open. Another type simply gets no sentence about the board.
    const bool isForChosenFish = currentInfo()["activityType"] == 62,
               isForSpecialFish = currentInfo()["activityType"] == 63;
    const std::string boardText = isForChosenFish    ? "榜单为指定捕鱼榜，"
                                  : isForSpecialFish ? "榜单为特定捕鱼榜，"
                                                     : "",
                      minScoreText = currentInfo()["rankLimit"].toText("1000");
    playCue(SoundCue::Open);
    showRules({"活动期间玩家通过捕获" + fishNamesText + "获得积分。",
               "积分获取和炮倍有关，捕获炮倍越高则获取的平均积分越高。",
               boardText + "上榜门槛为" + minScoreText + "分。",
               "榜单分为日榜和期榜，日榜奖励会在每日0:"
               "00通过邮件发放，期榜奖励会在活动结束后通过邮件发放。"});
  }

  size_t tab_ = 0;
};

}  // namespace

REGISTER_ACTIVITY(17, NuclearScore, "核弹积分榜");
REGISTER_ACTIVITY(49, BossRank, "深海排行");
REGISTER_ACTIVITY(62, CustomRank, "捕鱼榜");
REGISTER_ACTIVITY(63, CustomRank, "特定捕鱼榜");
