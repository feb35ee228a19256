// Shows which items players get in the zone for new players, and how many coupons and diamonds the
// player has got there.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Shows a fixed list of items and two totals from the player data. Opening the window requests the
// current totals. The handler below writes the reply into the player data, and that change redraws
// the window.
class PopupNewWelfare : public ViewBase {
 public:
  PopupNewWelfare() : ViewBase("kelpora/res/tasks/NewWelfare.csb") {}

 private:
  void onCreate() override {
    Value items = Value::list();
    for (const int id : {Grow::COUPON, Grow::DIAMOND, Grow::KELPORA_GROW_LOCK,
                         Grow::KELPORA_GROW_ICE, Grow::KELPORA_GROW_FURY})
      items.push({{"growId", id}});
    fillPanel("Panel_items", "Panel_item", items, [](const Row& row, const Value& item) {
      showItem(row, item);
      // Clears the count that showItem() may have set, because the list only tells which items can
      // be had.
      row.setText("Text_count", "");
    });
    observe(data().player.changed, [this](int) { refresh(); });
    // Shows the stored totals until the reply arrives.
    refresh();
    cmd("fish_diamond_coupon_drop");
  }
  void refresh() {
    setText("Text_lottery", std::to_string(data().player.count(Grow::NEW_FIELD_COUPON_DROP_ID)));
    setText("Text_diamond", std::to_string(data().player.count(Grow::NEW_FIELD_DIAMOND_DROP_ID)));
  }
};
REGISTER_POPUP("NewWelfare", PopupNewWelfare);

// Never touches the window itself, so a reply that comes after closing only updates the player
// data.
const bool areHandlersAdded = Room::addHandlers(
    {{"fish_diamond_coupon_drop", [](Room&, const Value& reply) {
        data().player.setGrow(Grow::NEW_FIELD_DIAMOND_DROP_ID, reply["diamondDrop"].toInt());
        data().player.setGrow(Grow::NEW_FIELD_COUPON_DROP_ID, reply["couponDrop"].toInt());
      }}});

}  // namespace
