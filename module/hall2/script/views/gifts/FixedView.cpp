// The timed gift: gold that players can claim twice a day.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/WelfareData.h"

namespace {

// Draws one claim button from the welfare store, again after each change that the store reports.
// Opening the window also asks the server for the gift's state, and a claim shows the gold named
// in the reply.
class FixedView : public ViewBase {
 public:
  FixedView() : ViewBase("hall2/res/welfare/FixedView.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap();
    observe(data().welfare.changed, [this] { refresh(); });
    loadFromServer(*this, "hall_dategift_seach");
    refresh();
  }

 private:
  void refresh() {
    const Value& gift = data().welfare.getFixed();
    // checkFixed() is asked first below, so this matters only when it is false. A true status with
    // open at 0 still counts as NotReached.
    const bool isClaimed = gift["open"].toInt() != 0 && gift["status"].toBool();
    setClaimButton(part<Button>("Button_Getregard"),
                   data().welfare.checkFixed() ? AwardState::Claimable
                   : isClaimed                 ? AwardState::Claimed
                                               : AwardState::NotReached,
                   [this] { claimGift(); }, {"未到时间"});
  }

  void claimGift() {
    askServer(*this, "hall_dategift_get", {}, {}, {}, [](const Value& reply) {
      // Without a positive amount, no item is shown.
      if (const Value& gold = reply["gold"]; gold.toInt() > 0)
        addAndShowItems(Value::list({{{"growId", Grow::GOLD}, {"value", gold}}}));
    });
  }
};

}  // namespace

REGISTER_VIEW(FixedView);
