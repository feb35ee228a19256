/*
 * Shows a daily ranking from the stored reply to one request. addZoneRank() registers the handler
 * that stores the reply, and the page that reads it. todayEntries() and yesterdayEntries() bring
 * the two differently built lists into the same form, {rank, name, score, items}, so that show()
 * can fill the rows without knowing the source. The tabs only switch between them and redraw; they
 * request nothing.
 */
#include "module/kelpora/script/zones/ZoneRank.h"

#include "module/hall2/script/component/RankBoard.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

class RankPage : public ZonePage {
 public:
  explicit RankPage(const RankPageOptions& options)
      : ZonePage("kelpora/res/zones/Rank.csb", options.request), options_(options) {}

 private:
  void build() override {
    setTabs({"But_todayRank", "But_yesterdayRank"}, [this](size_t tab) {
      showsToday_ = tab == 0;
      refresh();
    });
    click("But_rankRule", SoundCue::Open, [this] { showZoneRules(options_.rulesKey); });
    setShown("But_gift", *options_.shopPopup);
    click("But_gift", SoundCue::Open, [this] { showPopup(options_.shopPopup); });
    if (options_.reloadMinutes) reloadLater();
  }

  // With 10 minutes, at 12:03:00 this waits 421 s, until one second after 12:10. It then schedules
  // itself again, since each delay runs only once.
  void reloadLater() {
    performWithDelay(
        [this] {
          reload();
          reloadLater();
        },
        secondsToNextInterval(options_.reloadMinutes) + 1);
  }

  bool showsBeforeReply() const override { return true; }  // shows the numbered places

  void show() override {
    const bool isLoaded = !storedReply().isNull();
    if (const Value& ownScore = storedReply()[options_.ownScoreField]) ownScore_ = ownScore.toInt();
    // Both texts stay empty until a reply is there, so that no score of 0 appears while loading.
    setText("Text_jiFen", isLoaded ? "今日积分：" + fullCountText(ownScore_) : "", 160);
    setText("Text_rankNum", isLoaded ? "我的排名：" + ownPlaceText(storedReply()["dayRanks"]) : "",
            160);
    const Value entries = showsToday_ ? todayEntries() : yesterdayEntries();
    setShown("Text_none", isLoaded && entries.empty());
    fillList("ListView_rank", "Panel_rankItem", entries, [this](Row row, const Value& entry) {
      constexpr int kMedalCount = 3;
      // If the number of places is fixed, yesterday's list is final and sorted.
      const bool isFinal = !showsToday_ && options_.placeCount,
                 hasMedal = isFinal && row.index < kMedalCount;
      // In a final list, the first three rows get the places 1 to 3 from their position. All other
      // rows use the rank in the entry.
      const int64_t place = hasMedal ? int64_t(row.index) + 1 : entry["rank"].toInt(),
                    score = entry["score"].toInt();
      showMedalOrPlace(row, place);
      row.setText("Text_name", entry["name"], 210);
      // A score of 0 is left empty, as for a vacant place, except in a final list, which shows it
      // as a number.
      row.setText("Text_score", score > 0 || isFinal ? fullCountText(score) : "", 170);
      row.fillPanel(
          "Panel_items", "Panel_item", entry["items"],
          [this](Row cell, const Value& item) { showItem(cell, item, options_.amountStyle); }, 6);
    });
  }

  // A fixed number comes first, then the last place with a reward, then 20. If the rewards end at
  // place 50, 50 places are shown.
  int64_t shownPlaceCount() const {
    constexpr int64_t kDefaultPlaceCount = 20;
    if (options_.placeCount) return options_.placeCount;
    const int64_t lastAwardPlace = lastPlaceWithAward(storedReply()["rankAwards"]);
    return lastAwardPlace > 0 ? lastAwardPlace : kDefaultPlaceCount;
  }

  // Before the first reply the name is empty, not vacant. A player without "nick" counts as vacant
  // only if the option is set and the channel shows nicknames.
  std::string nameOrVacant(const Value& entry) const {
    if (storedReply().isNull()) return "";
    const bool isVacant = !entry || (options_.showsUnnamedAsVacant && ChannelData::isNickShow() &&
                                     !entry.has("nick"));
    return isVacant ? "虚位待补" : displayedName(entry);
  }

  // Vacant places get an entry too, with a null score. The rewards depend on the place, so they
  // are shown even if nobody holds it.
  Value todayEntries() const {
    Value entries = Value::list();
    for (const auto& [place, player] : listPlaces(storedReply()["dayRanks"], shownPlaceCount()))
      entries.push({{"rank", place},
                    {"name", nameOrVacant(player)},
                    {"score", player ? player[options_.scoreField] : Value()},
                    {"items", itemsOf(awardForPlace(storedReply()["rankAwards"], place))}});
    return entries;
  }

  Value yesterdayEntries() const {
    Value entries = Value::list();
    for (const Value& entry : storedReply()["lastDayHistorys"])
      if (options_.placeCount || entry["rank"].toInt() <= shownPlaceCount())
        entries.push({{"rank", entry["rank"]},
                      {"name", displayedName(entry)},
                      {"score", entry[options_.scoreField]},
                      {"items", itemsOf(entry)}});
    return entries;
  }

  const RankPageOptions options_;
  bool showsToday_ = true;
  int64_t ownScore_ = 0;  // kept, because not every reply contains it
};

}  // namespace

bool addZoneRank(std::string_view windowKey, const ZoneTab& tab, const RankPageOptions& options) {
  Room::addHandlers({storeReply(options.request)});
  // The page is made later, so the lambda copies the options. Their texts are only pointers and
  // must stay valid, as literals do.
  return addZonePage(windowKey, tab, [options] { return Ref<ZonePage>(make<RankPage>(options)); });
}
