// The leaderboards of activities: for catching bosses, or certain kinds of fish.
#include "engine/file/Files.h"
#include "module/hall2/script/component/RankBoard.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// One leaderboard for today and one for the whole activity. The server can close each of them.
class TwoBoards : public ActivityPage {
 protected:
  // `tabsHeight` is the height of the tab buttons. If they are hidden, the list uses that space.
  TwoBoards(const ActivityRow& options, const char* rulesName, float tabsHeight = 0)
      : ActivityPage(options), rulesName_(rulesName), tabsHeight_(tabsHeight) {}

  virtual void showBoard(bool isDay) = 0;

  void show(const Value& info) override {
    const bool hasDay = info["dayOnOff"].toBool(), hasPeriod = info["activityOnOff"].toBool();
    showPeriod("Text_time");
    setEntryRedDot(false);
    click("Button_help", SoundCue::Open,
          [this, limit = info["rankLimit"].toInt()] { showActivityRules(rulesName_, limit); });
    setShown("Panel_tabs", hasDay && hasPeriod);
    extendList(hasDay && hasPeriod ? 0 : tabsHeight_);
    if (!hasDay && !hasPeriod) return showPlaces(*this, Value::list());
    if (hasDay != hasPeriod) return showBoard(hasDay);
    setTabs(
        {"Button_day", "Button_period"},
        [this](size_t tab) {
          const bool isNewTab = std::exchange(tab_, tab) != tab;
          showBoard(tab == 0);
          if (isNewTab) part<ListView>("ListView_ranks").jumpToPercent(0);
        },
        tab_);
  }

 private:
  void extendList(float extraHeight) {
    if (extraHeight == extraHeight_) return;
    Node &list = part("ListView_ranks"), &top = part("Panel_top");
    const auto [width, height] = list.getContentSize();
    list.setContentSize({width, height + extraHeight - extraHeight_});
    list.setPositionY(list.getPositionY() + (extraHeight - extraHeight_) / 2);
    top.setPositionY(top.getPositionY() + extraHeight - extraHeight_);
    extraHeight_ = extraHeight;
  }

  const char* rulesName_;
  const float tabsHeight_;
  size_t tab_ = 0;
  float extraHeight_ = 0;
};

struct BossRank : TwoBoards {
  BossRank()
      : TwoBoards({"hall2/res/Activity/new/BossTakandRank/BossRank.csb", "active_boss_score_rank"},
                  "bossRank", 54) {}

  void showBoard(bool isDay) override {
    constexpr int64_t kPlaceCount = 10;
    const Value& score = info()[isDay ? "dayBossScore" : "activityBossScore"];
    const Value& players = info()[isDay ? "dayRanks" : "activityRanks"];
    setText("Text_place", isDay ? "日榜名次" : "期榜名次");
    setText("Text_points", "深海资源");
    if (score) setText("Text_myScore", (isDay ? "今日资源：" : "本期资源：") + score.toText());
    setText("Text_myRank", "我的名次：" + ownPlace(players));
    showPlaces(*this, placeRows(players, info()[isDay ? "dayRankAwards" : "activityRankAwards"],
                                kPlaceCount, info()["rankLimit"].toInt()));
  }
};

// The scores with warheads and super weapons.
struct NuclearScore : TwoBoards {
  NuclearScore()
      : TwoBoards({"hall2/res/Activity/NuclearScore.csb", "active_torpedo_score_rank"},
                  "nuclearScore") {
    constexpr double kReloadSeconds = 300;
    schedule([this] { refresh(); }, kReloadSeconds);
  }

  void show(const Value& info) override {
    TwoBoards::show(info);
    showBanner("Image_banner");
    showPeriod("Text_time", Period::Dots);
  }

  void showBoard(bool isDay) override {
    const Value &score = info()[isDay ? "dayTorpedoScore" : "activityTorpedoScore"],
                &players = info()[isDay ? "dayRanks" : "activityRanks"];
    Value places = placeRows(players);
    for (size_t i = 0; i < places.size(); ++i)
      places.at(i).set("items", firstFew(places[i]["items"], 2));
    if (score) setText("Text_myScore", (isDay ? "今日积分：" : "本期积分：") + score.toText());
    setText("Text_myRank", "我的名次：" + ownPlace(places));
    setText("Text_myReward", "我的奖励：" + ownReward(places), 300);
    showPlaces(*this, places);
  }

  static std::string ownReward(const Value& places) {
    std::string names;
    for (const Value& place : places)
      if (place["playerId"] == data().player.getPlayerId())
        for (const Value& item : place["items"])
          names += (names.empty() ? "" : " ") + itemName(int(item["growId"].toInt()));
    return names.empty() ? "无" : names;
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
    showPeriod("Text_time", Period::Dots);
    setEntryRedDot(false);
    click("Button_help", SoundCue::None, [this] { showFishRules(); });
    setTabs(
        {"Button_period", "Button_day", "Button_yesterday"},
        [this](size_t tab) {
          const bool isNewTab = std::exchange(tab_, tab) != tab;
          showBoard();
          if (isNewTab) part<ListView>("ListView_ranks").jumpToPercent(0);
        },
        tab_);
  }

  void showBoard() {
    const bool isYesterday = tab_ == 2;
    constexpr struct {
      const char *ranksField, *awardsField, *scoreField;
    } kBoards[] = {{"activityRanks", "activityRankAwards", "activityScore"},
                   {"dayRanks", "dayRankAwards", "dayScore"},
                   {"lastDayRankHistorys", "", ""}};
    const auto& [ranksField, awardsField, scoreField] = kBoards[tab_];
    const Value &ranks = info()[ranksField], &awards = isYesterday ? Value() : info()[awardsField];
    const Value places = placeRows(ranks, awards, lastPlaceWithAward(awards));
    showPlaces(*this, places);
    setShown("Text_nolist", places.empty());
    setShown("Text_myRank", !isYesterday);
    setShown("Text_myScore", !isYesterday);
    if (isYesterday) return;
    setText("Text_myRank", "我的名次：" + ownPlace(ranks));
    setText("Text_myScore", "我的积分：" + info()[scoreField].toText("0"));
  }

  // Some kinds of fish share a name.
  void showFishRules() const {
    const Value table = files().readJson("kelpora/res/kelporaconfig/fish.json");
    std::vector<std::string> names;
    std::string fishNames;
    for (const Value& kind : info()["openFishKinds"])
      for (const Value& fish : table)
        if (const std::string name = fish["chinesename"].toText();
            fish["id"] == kind && std::ranges::find(names, name) == names.end()) {
          fishNames += (names.empty() ? "" : "、") + name;
          names.push_back(name);
        }
    if (names.empty()) return;
    const bool isChosen = info()["activityType"] == 62, isSpecial = info()["activityType"] == 63;
    const std::string board = isChosen    ? "榜单为指定捕鱼榜，"
                              : isSpecial ? "榜单为特定捕鱼榜，"
                                          : "",
                      limit = info()["rankLimit"].toText("1000");
    playCue(SoundCue::Open);
    showRules({"活动期间玩家通过捕获" + fishNames + "获得积分。",
               "积分获取和炮倍有关，捕获炮倍越高则获取的平均积分越高。",
               board + "上榜门槛为" + limit + "分。",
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
