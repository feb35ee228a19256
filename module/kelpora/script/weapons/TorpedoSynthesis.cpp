// Combines fragments into torpedoes, also called warheads: at most as many as the player has
// fragments for.
#include "module/hall2/script/component/CountSlider.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Fragments.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Opened with the id of a fragment as its argument. The matching torpedo and the price come from
// the tables, and refresh works out the rest whenever the number of owned fragments changes.
class PopupDebrisSynthesis : public ViewBase {
 public:
  PopupDebrisSynthesis() : ViewBase("kelpora/res/tasks/Synthesis.csb") {}

 private:
  void onCreate() override {
    fragmentId_ = int(arguments().toInt());
    torpedoId_ = combinedItemId(fragmentId_);
    fragmentsPerTorpedo_ = data().csv.getItem(fragmentId_)["spprice1"].toInt();
    // Without a matching torpedo both cells are left as they are.
    if (torpedoId_) {
      showCell("Panel_fragment", fragmentId_);
      showCell("Panel_torpedo", torpedoId_);
    }
    observe(data().player.changed, [this](int growId) {
      if (growId == fragmentId_) refresh();
    });
    click("But_change", SoundCue::Open, [this] { combineFragments(); });
    refresh();
  }
  void showCell(std::string_view cellName, int growId) {
    const Row row(part(cellName));
    showItem(row, {{"growId", growId}});
    row.setText("Text_count", "");
  }

  void refresh() {
    const int64_t ownedFragments = data().player.count(fragmentId_);
    // The division rounds down: 25 fragments at 10 per torpedo give 2. A price of 0 gives 0
    // instead of a division by zero. If the maximum falls, as after a synthesis, the choice goes
    // back to 1, because the old number might be too high.
    const int previousMaxCount =
        std::exchange(maxTorpedoCount_,
                      fragmentsPerTorpedo_ > 0 ? int(ownedFragments / fragmentsPerTorpedo_) : 0);
    // Keeps the chosen number when the player catches more fragments.
    const int initialCount =
        maxTorpedoCount_ < previousMaxCount ? 1 : std::max(chosenTorpedoCount_, 1);
    setText("Text_owned", "拥有碎片：" + std::to_string(ownedFragments));
    // With nothing to choose, the price of one torpedo is shown instead of 0.
    const auto showCount = [this](int count) {
      chosenTorpedoCount_ = count;
      setText("Text_needNum",
              "需要碎片：" + std::to_string(fragmentsPerTorpedo_ * std::max(count, 1)));
    };
    setUpCountSlider(part("Panel_count"), maxTorpedoCount_, maxTorpedoCount_, showCount,
                     initialCount);
    part("But_change").setGrey(!maxTorpedoCount_);  // a tap still shows where to get more
    part<Button>("But_change").setEnabled(fragmentsPerTorpedo_ > 0);
  }

  void combineFragments() {
    // The grey button still takes taps, so this case is normal.
    if (!maxTorpedoCount_) return newTip("碎片数量不足，捕获碎片鱼可获得大量碎片！");
    // The counts aren't changed here. They follow when the player's data changes.
    claim(*this, "fish_torpedo_compose", {{"torpedoId", torpedoId_}, {"num", chosenTorpedoCount_}});
  }

  int fragmentId_ = 0, torpedoId_ = 0, maxTorpedoCount_ = 0, chosenTorpedoCount_ = 0;
  int64_t fragmentsPerTorpedo_ = 0;
};
REGISTER_POPUP("popupDebrisSynthesis", PopupDebrisSynthesis);

}  // namespace
