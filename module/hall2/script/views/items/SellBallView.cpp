// Sells some kinds of warheads for gold.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/CountSlider.h"
#include "module/hall2/script/component/kit.h"

namespace {

class SellBallView : public ViewBase {
 public:
  SellBallView() : ViewBase("hall2/res/Personal/SellBall.csb") {}

 protected:
  void onCreate() override {
    itemId_ = int(arguments()["itemId"].toInt());
    // Sends the amount that the slider stored last. The window isn't closed here: the observer
    // below reacts once the count changes.
    click("Button_sure", SoundCue::Open, [this] {
      if (chosenAmount_ < 1) return newTip("道具不足");
      claim(*this, "packbag_prop_exchange", {{"propId", itemId_}, {"num", chosenAmount_}});
    });
    // After a sale the slider gets its new maximum, or the window closes if none are left.
    observe(data().player.changed, [this](int growId) {
      if (growId == itemId_) data().player.count(itemId_) > 0 ? refresh() : removeSelf();
    });
    refresh();
  }

 private:
  void refresh() {
    constexpr int kMaxAmount = 99;
    // Every id other than TORPEDO_NEW_ID counts as 8, so 3 warheads are announced as 6万 or 24万.
    const int valueInWan = itemId_ == Grow::TORPEDO_NEW_ID ? 2 : 8;  // 万 of gold
    const std::string name = itemName(itemId_);
    const int64_t ownedAmount = data().player.count(itemId_);
    // At most 99 can be sold at once, however many the player owns. The callback stores the amount
    // and keeps the announced gold in step with it.
    setUpCountSlider(part("Panel_count"), int(std::min<int64_t>(ownedAmount, kMaxAmount)),
                     ownedAmount, [=, this](int amount) {
                       chosenAmount_ = amount;
                       setText("Text_need", textf("是否分解%d个%s，可获得%d万金币", amount,
                                                  name.c_str(), amount * valueInWan));
                     });
  }

  int itemId_ = 0, chosenAmount_ = 0;
};

}  // namespace

REGISTER_VIEW(SellBallView);
