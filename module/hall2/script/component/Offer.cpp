#include "module/hall2/script/component/Offer.h"

#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/ViewBase.h"

void closeWhenBought(ViewBase& offer, const std::string& recordName, const std::string& fieldName) {
  const auto currentValue = [=] {
    const Value& record = data().player.getPlayer()[recordName];
    return fieldName.empty() ? record : record[fieldName];
  };
  data().player.changed.connect(&offer,
                                [&offer, currentValue, previous = currentValue()](int growId) {
                                  if (growId != 0 || currentValue() == previous) return;
                                  offer.closed = {};
                                  offer.removeSelf();
                                });
}

void leadToShop(ViewBase& view) {
  hall().getView("ShopView") ? view.removeSelf() : hall().openInstead(view, "showShop");
}

void showCornerLabel(const Row& row, int64_t mark) {
  constexpr const char* kMarks[] = {"推荐", "最新", "热门", "限时"};
  const bool isKnown = mark > 0 && mark <= int64_t(std::size(kMarks));
  row.setShown("Panel_mark", isKnown);
  if (isKnown) row.setText("Text_mark", kMarks[mark - 1]);
}
