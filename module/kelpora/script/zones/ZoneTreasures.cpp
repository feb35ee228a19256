#include "module/kelpora/script/zones/ZoneTreasures.h"

#include <map>

#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/effects/Effects.h"

namespace {

class CavesPage : public ZonePage {
 public:
  explicit CavesPage(const ZoneTreasures& caves)
      : ZonePage("kelpora/res/zones/Caves.csb", caves.request), caves_(caves) {}

 private:
  void build() override {
    const std::string name = itemName(caves_.score);
    bindCount(part<Label>("Text_myScore"), caves_.score,
              [name](int64_t score) { return name + "：" + allDigits(score); });
    click("But_getAward", SoundCue::Open, [this] { open(); });
  }

  Value priceOf(const Value& cave) const {
    return priceIn(caves_.score, cave["needCostScore"].toInt());
  }
  static const char* nth(const std::vector<const char*>& texts, const Value& type) {
    const size_t index = size_t(type.toInt() - 1);
    return index < texts.size() ? texts[index] : "";
  }
  const Value& chosen() const {
    static const Value kNone;
    for (const Value& cave : info()[caves_.list])
      if (cave[caves_.type] == chosen_) return cave;
    return kNone;
  }

  Value held(const char* list) const {
    const Value& ids = chosen()[list];
    std::vector<Value> sorted(ids.begin(), ids.end());
    if (caves_.sorts) std::ranges::sort(sorted, {}, [](const Value& id) { return id.toInt(); });
    return sorted;
  }

  void choose() {
    chosen_ = 1;
    if (!caves_.startsAtBest) return;
    for (const Value& cave : info()[caves_.list])
      if (canAfford(priceOf(cave))) chosen_ = std::max(chosen_, cave[caves_.type].toInt());
  }

  void show() override {
    if (!chosen_) choose();
    places_.clear();
    fillPanel(
        "Panel_caves", "Panel_cave", info()[caves_.list],
        [this](Row row, const Value& cave) {
          places_.push_back(row);
          const Value& type = cave[caves_.type];
          row.setText("Text_name", nth(caves_.names, type));
          if (const char* picture = nth(caves_.pictures, type); *picture)
            row.setPicture("Image_cave", picture);
          showPrice(row, "Text_cost", "消耗积分：" + cave["needCostScore"].toText(), priceOf(cave));
          row.setChosen(type == chosen_);
          row.click(SoundCue::Open, [this, type = type.toInt()] {
            chosen_ = type;
            refresh();
          });
        },
        14);
    showChances(*this, "ListView_canGet", held("awardIds"));
    showChances(*this, "ListView_canGetE", held("extraAwardIds"));
    setShown("But_getAward", !chosen().isNull());
  }

  void open() {
    trade({.request = caves_.open,
           .record = {{caves_.type, chosen_}},
           .price = priceOf(chosen()),
           .tooFew = caves_.tooFew,
           .score = caves_.score},
          [this](const Value& reply, const Over& over) {
            for (const Row& place : places_)
              if (info()[caves_.list][place.index][caves_.type] == reply[caves_.type])
                return void(showEffect("treasureOpens", place.part("Node_opening"), {}, over));
            over();
          });
  }

  const ZoneTreasures caves_;
  std::vector<Row> places_;
  int64_t chosen_ = 0;
};

std::map<std::string, ZoneTreasures, std::less<>>& allCaves() {
  static std::map<std::string, ZoneTreasures, std::less<>> all;
  return all;
}

}  // namespace

bool addZoneTreasures(std::string_view window, ZoneTab tab, const ZoneTreasures& caves) {
  Room::addHandlers({storeReply(caves.request), storeItemTotals(caves.request)});
  allCaves().emplace(window, caves);
  tab.hasRedDot = [key = std::string(window)] { return canOpenTreasures(key); };
  return addZonePage(window, tab, [caves] { return Ref<ZonePage>(make<CavesPage>(caves)); });
}

bool canOpenTreasures(std::string_view window) {
  const ZoneTreasures& caves = allCaves().find(window)->second;
  return reachesDearest(data().zones.get(caves.request)[caves.list], caves.score);
}
