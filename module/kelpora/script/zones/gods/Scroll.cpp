// The scroll of nine thunders: the player draws prizes for edicts, or combines edicts to a jade.
#include <array>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/gods/YaoChi.h"

namespace {

// The stored dispatch_info gives both prices and the items in the cells. The reply to a draw names
// the drawn cells in showId; animateDraw checks them, moveLight runs the light to the first, and
// showDrawnCell counts them one by one until it calls done. These steps share drawnCells_,
// drawCounts_ and litCell_, which showLights turns into lit cells and numbers. Their delays all
// run on Node_light, so stopping its actions halts a running animation.
constexpr const char *kScrollRequest = "dispatch_info", *kDrawRequest = "dispatch_award",
                     *kCompoundRequest = "nine_thunder_jade_compound",
                     *kTooFewText = "您的九雷诏令不足！";

const bool areHandlersAdded = Room::addHandlers({storeReply(kScrollRequest)});

Value edictPrice(int64_t count) { return priceIn(Grow::Nine_Thunder_Edict, count); }

class Scroll : public ZonePage {
 public:
  Scroll() : ZonePage("kelpora/res/zones/gods/Scroll.csb", kScrollRequest) {}

 private:
  static constexpr int kCellCount = 10;
  static constexpr std::pair<const char*, int> kDrawButtons[] = {{"chou1", 1}, {"chou2", 5}};

  Value drawPrice(int times) const {
    // lotteryConsume is the price of one draw: at 3 edicts, the button for five costs 15.
    return edictPrice(storedReply()["lotteryConsume"].toInt() * times);
  }
  Row cell(int index) const { return Row(part("cell" + std::to_string(index + 1)), size_t(index)); }

  void build() override {
    for (const auto& [name, times] : kDrawButtons)
      click("But_" + std::string(name), SoundCue::Open, [this, times] {
        trade({.request = kDrawRequest,
               .requestFields = {{"times", times}},
               .price = drawPrice(times),
               .tooFewText = kTooFewText},
              [this](const Value& reply, const Done& done) { animateDraw(reply["showId"], done); });
      });
    click("But_heCheng", SoundCue::Open, [this] {
      trade({.request = kCompoundRequest,
             .price = edictPrice(storedReply()["compound"].toInt()),
             .tooFewText = kTooFewText});
    });
  }

  void show() override {
    showOwnedCounts(*this, "Panel_edicts", "Panel_count", {Grow::Nine_Thunder_Edict});
    for (const auto& [name, times] : kDrawButtons)
      showCost("Text_" + std::string(name), drawPrice(times));
    showCost("Text_compound", edictPrice(storedReply()["compound"].toInt()));
    setShown("Skeleton_compound", canCombineEdicts());
    const Value items = itemsOf(storedReply());
    // Cells without an item are hidden, and items after the tenth aren't shown.
    for (int i = 0; i < kCellCount; ++i) {
      const bool isFilled = size_t(i) < items.size();
      cell(i).node.setVisible(isFilled);
      if (isFilled) showItem(cell(i), items[i]);
    }
  }

  void showCost(std::string_view label, const Value& price) {
    showPrice(*this, label, "消耗x" + price[0]["value"].toText(), price);
  }

  // --- The animation of a draw ---

  void animateDraw(const Value& cellNumbers, const Done& done) {
    part("Node_light").stopAllActions();  // an earlier one that took too long
    // The shared state is reset before the new numbers are read, so marks of the last draw go out
    // even if this one ends early.
    drawnCells_.clear();
    drawCounts_.fill(0);
    litCell_ = -1;
    showLights();
    for (const Value& cellNumber : cellNumbers) {
      // The server counts cells from 1, the members from 0. A number outside 1 to 10 ends the draw
      // here, before it could index drawCounts_.
      if (cellNumber.toInt() < 1 || cellNumber.toInt() > kCellCount) return done();
      drawnCells_.push_back(int(cellNumber.toInt()) - 1);
    }
    // moveLight reads the first drawn cell, so an empty list must not reach it.
    drawnCells_.empty() ? done() : moveLight(0, done);
  }

  // The light runs round five times, more and more slowly, and on to the first cell that was drawn.
  void moveLight(int step, const Done& done) {
    constexpr int kRoundSteps = kCellCount, kMinSteps = 5 * kRoundSteps;
    litCell_ = step % kCellCount;
    showLights();
    // Step 50 completes the five rounds on cell 0 but doesn't stop yet. Cell 3 is reached at step
    // 53, cell 0 only at step 60.
    if (step > kMinSteps && litCell_ == drawnCells_[0]) return showDrawnCell(0, done);
    // Two rounds at 0.05 seconds a step, two at 0.08, one at 0.1, then 0.2: the light reaches cell
    // 3 after 4.2 seconds.
    const double stepSeconds = step < 2 * kRoundSteps   ? 0.05
                               : step < 4 * kRoundSteps ? 0.08
                               : step < kMinSteps       ? 0.1
                                                        : 0.2;
    part("Node_light").performWithDelay([=, this] { moveLight(step + 1, done); }, stepSeconds);
  }

  // The other drawn cells light up one by one.
  void showDrawnCell(size_t drawIndex, const Done& done) {
    constexpr double kDrawSeconds = 0.5;
    // A cell that was drawn twice is counted at each of its turns, so its number grows to x2.
    ++drawCounts_[drawnCells_[drawIndex]];
    showLights();
    // The last cell also waits its half second before done, so five draws take 2.5 seconds here.
    const bool isLast = drawIndex + 1 == drawnCells_.size();
    part("Node_light")
        .performWithDelay([=, this] { isLast ? done() : showDrawnCell(drawIndex + 1, done); },
                          kDrawSeconds);
  }

  void showLights() {
    for (int i = 0; i < kCellCount; ++i) {
      cell(i).setChosen(i == litCell_ || drawCounts_[i]);
      // A single draw shows no number. With several, even a cell drawn once gets x1.
      const bool showsCount = drawCounts_[i] && drawnCells_.size() > 1;
      cell(i).setText("Text_times", showsCount ? "x" + std::to_string(drawCounts_[i]) : "");
    }
  }

  std::vector<int> drawnCells_;  // cells, in the order of the draws
  std::array<int, kCellCount> drawCounts_{};
  // -1 matches no cell, so none is lit by it.
  int litCell_ = -1;
};
const bool isPageAdded =
    addZonePage<Scroll>("popupYaoChiShenDi", {2, "九雷秘卷", canCombineEdicts});

}  // namespace

bool canCombineEdicts() {
  const Value& price = data().zoneRecords.get(kScrollRequest)["compound"];
  // Until a price is stored, edicts don't count as enough.
  return !price.isNull() && canAfford(edictPrice(price.toInt()));
}
