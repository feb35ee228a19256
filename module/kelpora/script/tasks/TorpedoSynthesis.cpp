// Combines fragments into warheads, at most as many as the player has fragments for.
#include "module/hall2/script/component/CountSlider.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/kit.h"
#include "module/hall2/script/utils/Fragments.h"
#include "module/kelpora/script/popup/PopupManager.h"

namespace {

// The popup works on a single kind of fragment, which its argument names. refresh() derives the
// texts, the slider and the button from the fragments owned, and compose() sends the chosen
// number.
class PopupDebrisSynthesis : public ViewBase {
 public:
  PopupDebrisSynthesis() : ViewBase("kelpora/res/tasks/Synthesis.csb") {}

 private:
  void onCreate() override {
    fragment_ = int(arguments().toInt());
    torpedo_ = productOf(fragment_);
    price_ = data().csv.getItem(fragment_)["spprice1"].toInt();
    if (torpedo_) {
      show("Panel_fragment", fragment_);
      show("Panel_torpedo", torpedo_);
    }
    // The signal carries the id of the item that changed, so changes of other items don't reset
    // the slider.
    observe(data().player.changed, [this](int id) {
      if (id == fragment_) refresh();
    });
    click("But_change", SoundCue::Open, [this] { compose(); });
    refresh();
  }
  void show(std::string_view cell, int growId) {
    const Row row(part(cell), 0);
    showItem(row, {{"growId", growId}});
    row.setText("Text_count", "");
  }

  void refresh() {
    const int64_t ownedFragments = data().player.grow(fragment_);
    // With 25 fragments at a price of 10 the maximum is 2. A price of 0 gives 0 and avoids the
    // division.
    const int previousMax = std::exchange(maxCount_, price_ > 0 ? int(ownedFragments / price_) : 0);
    // Keeps the chosen number when the player catches more fragments.
    const int firstCount = maxCount_ < previousMax ? 1 : std::max(count_, 1);
    setText("Text_owned", "拥有碎片：" + std::to_string(ownedFragments));
    const auto showCount = [this](int count) {
      count_ = count;
      // At a count of 0 the price of one is shown, so that the player sees what is needed.
      setText("Text_needNum", "需要碎片：" + std::to_string(price_ * std::max(count, 1)));
    };
    chooseCount(part("Panel_count"), maxCount_, maxCount_, showCount, firstCount);
    part("But_change").setGrey(!maxCount_);  // a tap still shows where to get more
    part<Button>("But_change").setEnabled(price_ > 0);
  }

  void compose() {
    // From here on at least one can be paid for.
    if (!maxCount_) return newTip("碎片数量不足，捕获碎片鱼可获得大量碎片！");
    claim(*this, "fish_torpedo_compose", {{"torpedoId", torpedo_}, {"num", count_}});
  }

  int fragment_ = 0, torpedo_ = 0, maxCount_ = 0, count_ = 0;
  int64_t price_ = 0;
};
REGISTER_POPUP("popupDebrisSynthesis", PopupDebrisSynthesis);

}  // namespace
