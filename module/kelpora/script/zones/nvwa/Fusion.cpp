// Makes a holy bead from five small ones. The game proposes which ones to use: always one of the
// kind that the player has most of.
#include "module/hall2/script/data/CsvData.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"

namespace {

constexpr const char* kTooFew = "您的五灵珠数量不足！";

Value pick(int64_t beads) {
  auto left = smallBeads();
  Value picked = Value::list();
  for (; beads > 0; --beads) {
    const auto most = std::ranges::max_element(left);
    --*most;
    picked.push({{"growId", kBeads[size_t(most - left.begin())]}, {"value", 1}});
  }
  return mergeItems(picked);
}

class Fusion : public ZonePage {
 public:
  Fusion() : ZonePage("kelpora/res/zones/nvwa/Fusion.csb") {}

 private:
  static int64_t needed(int times) { return 5 * times; }

  void build() override {
    click("Button_auto", SoundCue::Open, [this] {
      if (allSmallBeads() < needed(times_)) return newTip(kTooFew);
      picked_ = pick(needed(times_));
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
          row.click(SoundCue::Open, [this, times = int(times.toInt())] { choose(times); });
        },
        16);
    fillPanel(
        "Panel_picked", "Panel_bead", beadIds(kSmallBeads),
        [this](Row row, const Value& growId) {
          const int id = int(growId.toInt());
          row.setPicture("Image_icon", itemIcon(id));
          row.setText("Text_name", data().csv.getItem(id)["name"]);
          row.setText("Text_count", "x" + std::to_string(countOf(picked_, id)));
        },
        14);
    setShown("Button_auto", picked_.empty());
    setShown("Button_heCheng", !picked_.empty());
  }

  void choose(int times) {
    if (allSmallBeads() < needed(times)) return newTip(kTooFew);
    times_ = times;
    picked_ = {};
    refresh();
  }

  void fuse() {
    std::string consume;
    for (const Value& heap : picked_)
      consume += heap["growId"].toText() + "," + heap["value"].toText() + ";";
    trade({.request = "nuwa_spirit_compound",
           .record = {{"consume", consume}},
           .price = picked_,
           .tooFew = kTooFew},
          [this](const Value&, const Over& over) {
            times_ = 1;
            picked_ = {};
            over();
          });
  }

  int times_ = 1;
  Value picked_;
};
const bool fusion = addZonePage<Fusion>("popupNvWaSecretSea", {4, "圣灵合成", nullptr, "", 408});

}  // namespace
