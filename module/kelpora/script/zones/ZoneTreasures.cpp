/*
 * Lets the player choose one of a zone's treasures and open it for score. addZoneTreasures()
 * registers the handlers that store the reply and the totals in it, the options, and the page with
 * its red dot. show() draws everything from the stored reply and chosenType_; a tap on a treasure
 * changes chosenType_ and redraws. openTreasure() pays for the chosen one and plays the effect on
 * its row, which show() has remembered in treasureRows_.
 */
#include "module/kelpora/script/zones/ZoneTreasures.h"

#include <map>

#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/utils/Effects.h"

namespace {

class TreasuresPage : public ZonePage {
 public:
  explicit TreasuresPage(const TreasurePageOptions& options)
      : ZonePage("kelpora/res/zones/Caves.csb", options.request), options_(options) {}

 private:
  void build() override {
    const std::string scoreName = itemName(options_.scoreId);
    bindCount(part<Label>("Text_myScore"), options_.scoreId,
              [scoreName](int64_t score) { return scoreName + "：" + fullCountText(score); });
    click("But_getAward", SoundCue::Open, [this] { openTreasure(); });
  }

  Value priceOf(const Value& treasure) const {
    return priceIn(options_.scoreId, treasure["needCostScore"].toInt());
  }
  // Types count from 1, so type 3 gives entries[2]. Type 0 becomes a huge index, so it gives ""
  // like a type after the end of the list.
  static const char* entryForType(const std::vector<const char*>& entries,
                                  const Value& treasureType) {
    const size_t index = size_t(treasureType.toInt() - 1);
    return index < entries.size() ? entries[index] : "";
  }
  // Returns a reference to a static null value if no treasure has the chosen type. The callers can
  // read fields from it without a check, and show() hides the button.
  const Value& chosenTreasure() const {
    static const Value kNone;
    for (const Value& treasure : storedReply()[options_.treasuresField])
      if (treasure[options_.typeField] == chosenType_) return treasure;
    return kNone;
  }

  Value prizeIds(const char* field) const {
    const Value& ids = chosenTreasure()[field];
    // The stored reply must not change, so a copy is sorted, by ascending id. Without the option,
    // the order of the server stays.
    std::vector<Value> orderedIds(ids.begin(), ids.end());
    if (options_.sortsPrizes)
      std::ranges::sort(orderedIds, {}, [](const Value& id) { return id.toInt(); });
    return orderedIds;
  }

  // The best treasure is the one with the highest type, not the highest cost. If the types 1, 2
  // and 3 cost 10, 50 and 200, a player with a score of 120 starts with type 2. If the player
  // can't afford any, type 1 is chosen.
  void chooseDefault() {
    chosenType_ = 1;
    if (!options_.preselectsBest) return;
    for (const Value& treasure : storedReply()[options_.treasuresField])
      if (canAfford(priceOf(treasure)))
        chosenType_ = std::max(chosenType_, treasure[options_.typeField].toInt());
  }

  void show() override {
    // 0 means that nothing is chosen yet. Afterwards the choice stays when the page is redrawn.
    if (!chosenType_) chooseDefault();
    // The rows are collected again on each redraw. Without this, openTreasure() would also go
    // through rows of earlier redraws.
    treasureRows_.clear();
    fillPanel(
        "Panel_caves", "Panel_cave", storedReply()[options_.treasuresField],
        [this](Row row, const Value& treasure) {
          treasureRows_.push_back(row);
          const Value& treasureType = treasure[options_.typeField];
          row.setText("Text_name", entryForType(options_.names, treasureType));
          if (const char* picture = entryForType(options_.pictures, treasureType); *picture)
            row.setPicture("Image_cave", picture);
          showPrice(row, "Text_cost", "消耗积分：" + treasure["needCostScore"].toText(),
                    priceOf(treasure));
          row.setChosen(treasureType == chosenType_);
          row.setShown("Skeleton_chosen", treasureType == chosenType_);
          // Captures the number, because the reference points into the stored reply, which a new
          // reply can replace before the tap.
          row.click(SoundCue::Open, [this, treasureType = treasureType.toInt()] {
            chosenType_ = treasureType;
            refresh();
          });
        },
        14);
    showPossiblePrizes(*this, "ListView_canGet", prizeIds("awardIds"));
    showPossiblePrizes(*this, "ListView_canGetE", prizeIds("extraAwardIds"));
    setShown("But_getAward", !chosenTreasure().isNull());
  }

  void openTreasure() {
    trade({.request = options_.openRequest,
           .requestFields = {{options_.typeField, chosenType_}},
           .price = priceOf(chosenTreasure()),
           .tooFewText = options_.tooFewText,
           .scoreId = options_.scoreId},
          [this](const Value& reply, const Done& done) {
            // The reply says which treasure was opened, and its row is found through the index in
            // the stored list. The effect gets `done` and calls it at its end; if no row matches,
            // it is called directly, so that the trade is finished in both cases.
            for (const Row& row : treasureRows_)
              if (storedReply()[options_.treasuresField][row.index][options_.typeField] ==
                  reply[options_.typeField])
                return void(showEffect("treasureOpens", row.part("Node_opening"), {}, done));
            done();
          });
  }

  const TreasurePageOptions options_;
  std::vector<Row> treasureRows_;
  int64_t chosenType_ = 0;
};

// Created on first use, so that windows can be added while globals are initialized.
std::map<std::string, TreasurePageOptions, std::less<>>& allOptions() {
  static std::map<std::string, TreasurePageOptions, std::less<>> optionsByWindow;
  return optionsByWindow;
}

}  // namespace

bool addZoneTreasures(std::string_view windowKey, ZoneTab tab, const TreasurePageOptions& options) {
  Room::addHandlers({storeReply(options.request), storeItemTotals(options.request)});
  allOptions().emplace(windowKey, options);
  // The lambda outlives this call, so it needs its own string instead of the view.
  tab.checkRedDot = [key = std::string(windowKey)] { return canOpenBestTreasure(key); };
  return addZonePage(windowKey, tab,
                     [options] { return Ref<ZonePage>(make<TreasuresPage>(options)); });
}

// Call this only for a window that was added with addZoneTreasures(), because the result of find()
// isn't checked.
bool canOpenBestTreasure(std::string_view windowKey) {
  const TreasurePageOptions& options = allOptions().find(windowKey)->second;
  return canAffordMostExpensive(data().zoneRecords.get(options.request)[options.treasuresField],
                                options.scoreId);
}
