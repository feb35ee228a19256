// Offers for newcomers that are valid for a limited time, with a page each.
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

class LimitedOffers : public ActivityPage {
 protected:
  explicit LimitedOffers(const char* layout)
      : ActivityPage({layout, "active_newbie_limit_time_info"}) {}

 private:
  void show(const Value& info) override {
    const Value& offers = info["shopInfo"];
    auto& pageView = part<PageView>("PageView");
    const size_t currentPageIndex = pageView.currentIndex();
    bool isAnyAvailable = false;
    fillList("PageView", "Page_Item", offers, [&](const Row& row, const Value& offer) {
      row.setText("Text_info", offer["giftDesc"]);
      showGoods(row, offer, {"元购买"});
      isAnyAvailable = isAnyAvailable || !offer["alreadyBuy"].toBool();
    });
    pageView.turnTo(currentPageIndex, 0);  // stay on the page after a purchase
    setUpPageArrows(pageView, part("Button_left"), part("Button_right"));
    showExpiry("Text_tips", info["activeEndTime"].toInt());
    const bool isEntryNew = entry()["state"] == 1;
    setEntryRedDot(std::exchange(wasShown_, true) && (isAnyAvailable || isEntryNew));
  }

  bool wasShown_ = false;  // no red dot when the page has just been opened
};

struct XSTH : LimitedOffers {
  XSTH() : LimitedOffers("hall2/res/Activity/new/XSTH/XSTH.csb") {}
};
struct NewerXSTH : LimitedOffers {
  NewerXSTH() : LimitedOffers("hall2/res/NewerAct/XSTH/XSTH.csb") {}
};

}  // namespace

REGISTER_ACTIVITY(32, XSTH, "限时特惠");
REGISTER_ACTIVITY(205, NewerXSTH, "限时特惠");
