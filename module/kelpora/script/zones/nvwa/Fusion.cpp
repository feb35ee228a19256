// Makes a holy bead from five spirit beads. The game proposes which ones to use: always one of the
// kind that the player has most of.
#include "module/hall2/script/data/CsvData.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"

namespace {

constexpr const char* kTooFewText = "您的五灵珠数量不足！";

// Takes one bead at a time and looks for the largest count again after each. With counts 4, 3, 1,
// 1, 1 and five beads to pick, it takes three of the first kind and two of the second, which
// leaves one of each. The player must own at least `count` spirit beads, or the counts would drop
// below zero; the caller checks this first.
Value pickBeads(int64_t count) {
  auto remainingCounts = spiritBeadCounts();
  Value pickedBeads = Value::list();
  for (; count > 0; --count) {
    // If several kinds are equal, max_element() returns the first, so the order of kBeadIds
    // decides.
    const auto largestCount = std::ranges::max_element(remainingCounts);
    --*largestCount;
    pickedBeads.push(
        {{"growId", kBeadIds[size_t(largestCount - remainingCounts.begin())]}, {"value", 1}});
  }
  return mergeItems(pickedBeads);
}

class Fusion : public ZonePage {
 public:
  Fusion() : ZonePage("kelpora/res/zones/nvwa/Fusion.csb") {}

 private:
  static int64_t neededBeads(int times) { return 5 * times; }

  void build() override {
    click("Button_auto", SoundCue::Open, [this] {
      if (ownedSpiritBeadTotal() < neededBeads(times_)) return newTip(kTooFewText);
      pickedBeads_ = pickBeads(neededBeads(times_));
      refresh();
    });
    click("Button_heCheng", SoundCue::Open, [this] { fuse(); });
  }

  void show() override {
    showBeads(*this);
    fillPanel(
        "Panel_times", "Panel_beiShu", Value::list({1, 5, 10}),
        [this](Row row, const Value& times) {
          row.setText("Text_word", times.toText() + "倍");
          row.setChosen(times == times_);
          row.click(SoundCue::Open, [this, times = int(times.toInt())] { chooseTimes(times); });
        },
        16);
    fillPanel(
        "Panel_picked", "Panel_bead", beadIdList(kSpiritBeadKindCount),
        [this](Row row, const Value& growId) {
          const int id = int(growId.toInt());
          row.setPicture("Image_icon", itemIconPath(id));
          row.setText("Text_name", data().csv.getItem(id)["name"]);
          row.setText("Text_count", "x" + std::to_string(amountOf(pickedBeads_, id)));
        },
        14);
    // Only one of the two buttons is visible: the beads must be picked before they can be fused.
    setShown("Button_auto", pickedBeads_.empty());
    setShown("Button_heCheng", !pickedBeads_.empty());
  }

  void chooseTimes(int times) {
    if (ownedSpiritBeadTotal() < neededBeads(times)) return newTip(kTooFewText);
    times_ = times;
    // The old picks were made for another number of beads, so they are dropped and the player has
    // to pick again. A choice he can't afford returns earlier and leaves both fields as they were.
    pickedBeads_ = {};
    refresh();
  }

  void fuse() {
    // The request wants one text of "id,count;" pairs: three beads of id 11 and two of id 12
    // become "11,3;12,2;".
    std::string beadsText;
    for (const Value& item : pickedBeads_)
      beadsText += item["growId"].toText() + "," + item["value"].toText() + ";";
    trade({.request = "nuwa_spirit_compound",
           .requestFields = {{"consume", beadsText}},
           .price = pickedBeads_,
           .tooFewText = kTooFewText},
          [this](const Value&, const Done& done) {
            // Both fields are reset before done(), so whatever follows it no longer sees the spent
            // beads as picked.
            times_ = 1;
            pickedBeads_ = {};
            done();
          });
  }

  int times_ = 1;
  // Either empty or exactly neededBeads(times_) beads, so it has to change together with times_.
  Value pickedBeads_;
};
const bool isPageAdded =
    addZonePage<Fusion>("popupNvWaSecretSea", {.order = 4, .title = "圣灵合成", .guideStep = 408});

}  // namespace
