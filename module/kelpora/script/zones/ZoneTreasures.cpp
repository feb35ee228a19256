#include "module/kelpora/script/zones/ZoneTreasures.h"

#include <map>

#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/effects/Effects.h"

namespace {

class CavesPage : public ZonePage {
 public:
  explicit CavesPage(const ZoneTreasures& treasures)
      : ZonePage("kelpora/res/zones/Caves.csb", treasures.request), treasures_(treasures) {}

 private:
  void build() override {
    const std::string name = itemName(treasures_.score);
    bindCount(part<Label>("Text_myScore"), treasures_.score,
              [name](int64_t score) { return name + "：" + allDigits(score); });
    click("But_getAward", SoundCue::Open, [this] { openChosen(); });
  }

  Value priceOf(const Value& treasure) const {
    return priceIn(treasures_.score, treasure["needCostScore"].toInt());
  }
  static const char* textOf(const std::vector<const char*>& texts, const Value& type) {
    const size_t index = size_t(type.toInt() - 1);
    return index < texts.size() ? texts[index] : "";
  }
  const Value& chosenTreasure() const {
    static const Value kNone;
    for (const Value& treasure : info()[treasures_.listField])
      if (treasure[treasures_.typeField] == chosenType_) return treasure;
    return kNone;
  }

  Value prizeIds(const char* field) const {
    const Value& ids = chosenTreasure()[field];
    std::vector<Value> sorted(ids.begin(), ids.end());
    if (treasures_.sortsPrizes)
      std::ranges::sort(sorted, {}, [](const Value& id) { return id.toInt(); });
    return sorted;
  }

  void chooseDefault() {
    chosenType_ = 1;
    if (!treasures_.startsAtBest) return;
    for (const Value& treasure : info()[treasures_.listField])
      if (canAfford(priceOf(treasure)))
        chosenType_ = std::max(chosenType_, treasure[treasures_.typeField].toInt());
  }

  void show() override {
    if (!chosenType_) chooseDefault();
    rows_.clear();
    fillPanel(
        "Panel_caves", "Panel_cave", info()[treasures_.listField],
        [this](Row row, const Value& treasure) {
          rows_.push_back(row);
          const Value& type = treasure[treasures_.typeField];
          row.setText("Text_name", textOf(treasures_.names, type));
          if (const char* picture = textOf(treasures_.pictures, type); *picture)
            row.setPicture("Image_cave", picture);
          showPrice(row, "Text_cost", "消耗积分：" + treasure["needCostScore"].toText(),
                    priceOf(treasure));
          row.setChosen(type == chosenType_);
          row.click(SoundCue::Open, [this, type = type.toInt()] {
            chosenType_ = type;
            refresh();
          });
        },
        14);
    showChances(*this, "ListView_canGet", prizeIds("awardIds"));
    showChances(*this, "ListView_canGetE", prizeIds("extraAwardIds"));
    setShown("But_getAward", !chosenTreasure().isNull());
  }

  void openChosen() {
    trade({.request = treasures_.openRequest,
           .record = {{treasures_.typeField, chosenType_}},
           .price = priceOf(chosenTreasure()),
           .tooFew = treasures_.tooFew,
           .score = treasures_.score},
          [this](const Value& reply, const Done& done) {
            for (const Row& row : rows_)
              if (info()[treasures_.listField][row.index][treasures_.typeField] ==
                  reply[treasures_.typeField])
                return void(showEffect("treasureOpens", row.part("Node_opening"), {}, done));
            done();
          });
  }

  const ZoneTreasures treasures_;
  std::vector<Row> rows_;
  int64_t chosenType_ = 0;
};

std::map<std::string, ZoneTreasures, std::less<>>& allTreasures() {
  static std::map<std::string, ZoneTreasures, std::less<>> treasuresByWindow;
  return treasuresByWindow;
}

}  // namespace

bool addZoneTreasures(std::string_view window, ZoneTab tab, const ZoneTreasures& treasures) {
  Room::addHandlers({storeReply(treasures.request), storeItemTotals(treasures.request)});
  allTreasures().emplace(window, treasures);
  tab.hasRedDot = [key = std::string(window)] { return canOpenTreasures(key); };
  return addZonePage(window, tab,
                     [treasures] { return Ref<ZonePage>(make<CavesPage>(treasures)); });
}

bool canOpenTreasures(std::string_view window) {
  const ZoneTreasures& treasures = allTreasures().find(window)->second;
  return reachesDearest(data().zones.get(treasures.request)[treasures.listField], treasures.score);
}
