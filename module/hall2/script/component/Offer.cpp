#include "module/hall2/script/component/Offer.h"

#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/ViewBase.h"

void closeWhenBought(ViewBase& offer, const std::string& record, const std::string& field) {
  const auto current = [=] {
    const Value& all = data().player.getPlayer()[record];
    return field.empty() ? all : all[field];
  };
  data().player.changed.connect(&offer, [&offer, current, before = current()](int id) {
    if (id != 0 || current() == before) return;
    offer.closed = {};
    offer.removeSelf();
  });
}

void leadToShop(ViewBase& view) {
  hall().getView("ShopView") ? view.removeSelf() : hall().openInstead(view, "showShop");
}

void showMark(const Row& row, int64_t mark) {
  constexpr const char* kMarks[] = {"推荐", "最新", "热门", "限时"};
  const bool isKnown = mark > 0 && mark <= int64_t(std::size(kMarks));
  row.setShown("Panel_mark", isKnown);
  if (isKnown) row.setText("Text_mark", kMarks[mark - 1]);
}
