// The scroll of nine thunders: the player draws prizes for edicts, or combines edicts to a jade.
#include <array>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/gods/YaoChi.h"

namespace {

constexpr const char *kScroll = "dispatch_info", *kDraw = "dispatch_award",
                     *kCompound = "nine_thunder_jade_compound", *kTooFew = "您的九雷诏令不足！";

const bool handlers = Room::addHandlers({storeReply(kScroll)});

Value edicts(int64_t count) { return priceIn(Grow::Nine_Thunder_Edict, count); }

class Scroll : public ZonePage {
 public:
  Scroll() : ZonePage("kelpora/res/zones/gods/Scroll.csb", kScroll) {}

 private:
  static constexpr int kCells = 10;
  static constexpr std::pair<const char*, int> kDraws[] = {{"chou1", 1}, {"chou2", 5}};

  Value priceOf(int times) const { return edicts(info()["lotteryConsume"].toInt() * times); }
  Row cell(int index) const { return {part("cell" + std::to_string(index + 1)), size_t(index)}; }

  void build() override {
    for (const auto& [name, times] : kDraws)
      click("But_" + std::string(name), SoundCue::Open, [this, times] {
        trade({.request = kDraw,
               .record = {{"times", times}},
               .price = priceOf(times),
               .tooFew = kTooFew},
              [this](const Value& reply, const Over& over) { drawLots(reply["showId"], over); });
      });
    click("But_heCheng", SoundCue::Open, [this] {
      trade({.request = kCompound, .price = edicts(info()["compound"].toInt()), .tooFew = kTooFew});
    });
  }

  void show() override {
    showCounts(*this, "Panel_edicts", "Panel_count", {Grow::Nine_Thunder_Edict});
    for (const auto& [name, times] : kDraws) showCost("Text_" + std::string(name), priceOf(times));
    showCost("Text_compound", edicts(info()["compound"].toInt()));
    setShown("Skeleton_compound", canCompound());
    const Value items = itemsOf(info());
    for (int i = 0; i < kCells; ++i) {
      const bool isFilled = size_t(i) < items.size();
      cell(i).node.setVisible(isFilled);
      if (isFilled) showItem(cell(i), items[i]);
    }
  }

  void showCost(std::string_view label, const Value& price) {
    showPrice(*this, label, "消耗x" + price[0]["value"].toText(), price);
  }

  // --- The animation of a draw ---

  void drawLots(const Value& cells, const Over& over) {
    part("Node_light").stopAllActions();  // an earlier one that took too long
    drawn_.clear();
    hits_.fill(0);
    lit_ = -1;
    showLights();
    for (const Value& cell : cells) {
      if (cell.toInt() < 1 || cell.toInt() > kCells) return over();
      drawn_.push_back(int(cell.toInt()) - 1);
    }
    drawn_.empty() ? over() : run(0, over);
  }

  // The light runs round five times, more and more slowly, and on to the first cell that was drawn.
  void run(int step, const Over& over) {
    constexpr int kRound = kCells, kLast = 5 * kRound;
    lit_ = step % kCells;
    showLights();
    if (step > kLast && lit_ == drawn_[0]) return hit(0, over);
    const double pause = step < 2 * kRound   ? 0.05
                         : step < 4 * kRound ? 0.08
                         : step < kLast      ? 0.1
                                             : 0.2;
    part("Node_light").performWithDelay([=, this] { run(step + 1, over); }, pause);
  }

  // The other drawn cells light up one by one.
  void hit(size_t draw, const Over& over) {
    constexpr double kSeen = 0.5;
    ++hits_[drawn_[draw]];
    showLights();
    const bool isLast = draw + 1 == drawn_.size();
    part("Node_light")
        .performWithDelay([=, this] { isLast ? over() : hit(draw + 1, over); }, kSeen);
  }

  void showLights() {
    for (int i = 0; i < kCells; ++i) {
      cell(i).setChosen(i == lit_ || hits_[i]);
      const bool isCounted = hits_[i] && drawn_.size() > 1;
      cell(i).setText("Text_times", isCounted ? "x" + std::to_string(hits_[i]) : "");
    }
  }

  std::vector<int> drawn_;  // cells, in the order of the draws
  std::array<int, kCells> hits_{};
  int lit_ = -1;
};
const bool scroll = addZonePage<Scroll>("popupYaoChiShenDi", {2, "九雷秘卷", canCompound});

}  // namespace

bool canCompound() {
  const Value& price = data().zones.get(kScroll)["compound"];
  return !price.isNull() && canAfford(edicts(price.toInt()));
}
