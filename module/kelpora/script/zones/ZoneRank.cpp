#include "module/kelpora/script/zones/ZoneRank.h"

#include "module/hall2/script/component/RankBoard.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/kelpora/script/popup/PopupManager.h"

namespace {

class RankPage : public ZonePage {
 public:
  explicit RankPage(const ZoneRank& rank)
      : ZonePage("kelpora/res/zones/Rank.csb", rank.request), rank_(rank) {}

 private:
  void build() override {
    setTabs({"But_todayRank", "But_yesterdayRank"}, [this](size_t tab) {
      isToday_ = tab == 0;
      refresh();
    });
    click("But_rankRule", SoundCue::Open, [this] { showZoneRules(rank_.rulesKey); });
    setShown("But_gift", *rank_.shopPopup);
    click("But_gift", SoundCue::Open, [this] { showPopup(rank_.shopPopup); });
    if (rank_.reloadMinutes) reloadLater();
  }

  void reloadLater() {
    performWithDelay(
        [this] {
          reload();
          reloadLater();
        },
        secondsToNext(rank_.reloadMinutes) + 1);
  }

  bool showsBeforeReply() const override { return true; }  // shows the numbered places

  void show() override {
    const bool isLoaded = !info().isNull();
    if (const Value& ownScore = info()[rank_.ownScoreField]) score_ = ownScore.toInt();
    setText("Text_jiFen", isLoaded ? "今日积分：" + allDigits(score_) : "", 160);
    setText("Text_rankNum", isLoaded ? "我的排名：" + ownPlace(info()["dayRanks"]) : "", 160);
    const Value entries = isToday_ ? todayEntries() : yesterdayEntries();
    setShown("Text_none", isLoaded && entries.empty());
    fillList("ListView_rank", "Panel_rankItem", entries, [this](Row row, const Value& entry) {
      constexpr int kMedals = 3;
      // If the number of places is fixed, yesterday's list is final and sorted.
      const bool isFinal = !isToday_ && rank_.placeCount, hasMedal = isFinal && row.index < kMedals;
      const int64_t place = hasMedal ? int64_t(row.index) + 1 : entry["rank"].toInt(),
                    score = entry["score"].toInt();
      showPlace(row, place);
      row.setText("Text_name", entry["name"], 210);
      row.setText("Text_score", score > 0 || isFinal ? allDigits(score) : "", 170);
      row.fillPanel(
          "Panel_items", "Panel_item", entry["items"],
          [this](Row cell, const Value& item) { showItem(cell, item, rank_.amountStyle); }, 6);
    });
  }

  int64_t places() const {
    constexpr int64_t kDefaultPlaces = 20;
    if (rank_.placeCount) return rank_.placeCount;
    const int64_t lastAwardPlace = lastPlaceWithAward(info()["rankAwards"]);
    return lastAwardPlace > 0 ? lastAwardPlace : kDefaultPlaces;
  }

  std::string holderName(const Value& entry) const {
    if (info().isNull()) return "";
    const bool isFree =
        !entry || (rank_.unnamedIsFree && ChannelData::isNickShow() && !entry.has("nick"));
    return isFree ? "虚位待补" : displayedName(entry);
  }

  Value todayEntries() const {
    Value entries = Value::list();
    for (const auto& [place, player] : listPlaces(info()["dayRanks"], places()))
      entries.push({{"rank", place},
                    {"name", holderName(player)},
                    {"score", player ? player[rank_.scoreField] : Value()},
                    {"items", itemsOf(awardOf(info()["rankAwards"], place))}});
    return entries;
  }

  Value yesterdayEntries() const {
    Value entries = Value::list();
    for (const Value& entry : info()["lastDayHistorys"])
      if (rank_.placeCount || entry["rank"].toInt() <= places())
        entries.push({{"rank", entry["rank"]},
                      {"name", displayedName(entry)},
                      {"score", entry[rank_.scoreField]},
                      {"items", itemsOf(entry)}});
    return entries;
  }

  const ZoneRank rank_;
  bool isToday_ = true;
  int64_t score_ = 0;  // kept, because not every reply contains it
};

}  // namespace

bool addZoneRank(std::string_view window, const ZoneTab& tab, const ZoneRank& rank) {
  Room::addHandlers({storeReply(rank.request)});
  return addZonePage(window, tab, [rank] { return Ref<ZonePage>(make<RankPage>(rank)); });
}
