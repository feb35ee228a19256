// Sells some kinds of warheads for gold.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/CountSlider.h"
#include "module/hall2/script/kit.h"

namespace {

class SellBallView : public ViewBase {
 public:
  SellBallView() : ViewBase("hall2/res/Personal/SellBall.csb") {}

 protected:
  void onCreate() override {
    id_ = int(arguments()["itemId"].toInt());
    click("Button_sure", SoundCue::Open, [this] {
      if (amount_ < 1) return newTip("道具不足");
      claim(*this, "packbag_prop_exchange", {{"propId", id_}, {"num", amount_}});
    });
    observe(data().player.changed, [this](int id) {
      if (id == id_) data().player.grow(id_) > 0 ? refresh() : removeSelf();
    });
    refresh();
  }

 private:
  void refresh() {
    constexpr int kMaxAmount = 99;
    const int valueEach = id_ == Grow::TORPEDO_NEW_ID ? 2 : 8;  // 万 of gold
    const std::string name = itemName(id_);
    const int64_t ownedAmount = data().player.grow(id_);
    chooseCount(part("Panel_count"), int(std::min<int64_t>(ownedAmount, kMaxAmount)), ownedAmount,
                [=, this](int amount) {
                  amount_ = amount;
                  setText("Text_need", textf("是否分解%d个%s，可获得%d万金币", amount, name.c_str(),
                                             amount * valueEach));
                });
  }

  int id_ = 0, amount_ = 0;
};

}  // namespace

REGISTER_VIEW(SellBallView);
