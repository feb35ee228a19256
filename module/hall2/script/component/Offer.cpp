/*
 * Closes a window once its offer is bought, leads another window to the shop and labels goods. To
 * notice a purchase, the code keeps a snapshot of the player's value and compares it at later
 * change signals. So closeWhenBought() must be called before the purchase changes that value.
 */
#include "module/hall2/script/component/Offer.h"

#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/ViewBase.h"

void closeWhenBought(ViewBase& offerWindow, const std::string& recordName,
                     const std::string& fieldName) {
  // Captures copies of both names, because the caller's strings may be gone when the signal comes.
  const auto currentValue = [=] {
    const Value& record = data().player.getPlayer()[recordName];
    return fieldName.empty() ? record : record[fieldName];
  };
  data().player.changed.connect(
      &offerWindow, [&offerWindow, currentValue, previousValue = currentValue()](int growId) {
        if (growId != PlayerStore::kPlayerRecord || currentValue() == previousValue) return;
        offerWindow.onClose = {};  // so that no other window follows
        offerWindow.removeSelf();
      });
}

void openShopInstead(ViewBase& view) {
  hall().getView("ShopView") ? view.removeSelf() : hall().openInstead(view, "showShop");
}

void showCornerLabel(const Row& row, int64_t labelNumber) {
  constexpr const char* kLabelTexts[] = {"推荐", "最新", "热门", "限时"};
  // Number 1 shows the first text and 4 the last; 0 and 5 hide the panel.
  const bool hasLabel = labelNumber > 0 && labelNumber <= int64_t(std::size(kLabelTexts));
  row.setShown("Panel_mark", hasLabel);
  if (hasLabel) row.setText("Text_mark", kLabelTexts[labelNumber - 1]);
}
