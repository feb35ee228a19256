// The boxes that pirates drop: the captain's box, and the sealed one, which also needs an old key.
// The player can sell keys and sealed boxes, too.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

namespace {

// Handles two server replies, defines the boxes with what it takes to open them, and adds a window
// page where the player opens a box or sells items. build() requests the data and picks the first
// choice; show() then draws everything from data() and from chosenBox_, an index into kBoxes which
// the row of boxes, the rewards and the open button share. Opening and selling both go through
// trade() with a price: a list of records with a growId and a value, the same form that
// canAfford() checks.
constexpr const char *kSalesRequest = "archaeology_sell_info",
                     *kDropCountRequest = "fish_boss_box_drop";

// The drop count goes into the own seat as the count of an item. Without an own seat the reply has
// no effect.
const bool areHandlersAdded = Room::addHandlers({
    storeReply(kSalesRequest),
    {kDropCountRequest,
     [](Room& room, const Value& reply) {
       if (SeatRecord* ownSeat = room.ownSeat())
         ownSeat->setItemCount(Grow::KVOR_BOX_DROP_ID, reply["fishBoxDrop"].toInt());
     }},
});

struct Box {
  const char* rewardsKey;
  std::vector<int> neededItemIds;  // the box itself, and what it needs

  // One of each needed item. For the second box that is one Seal_Box and one Old_Key.
  Value price() const {
    Value items = Value::list();
    for (const int id : neededItemIds) items.push({{"growId", id}, {"value", 1}});
    return items;
  }
};
const Box kBoxes[] = {
    {"CaptainReward", {Grow::KVOR_BOSS_STL_BOX_ID}},
    {"FengYinBox", {Grow::Seal_Box, Grow::Old_Key}},
};

bool canOpen(const Box& box) { return canAfford(box.price()); }

std::string ownedText(int64_t growId) {
  return std::to_string(data().player.count(int(growId))) + "个";
}

class Boxes : public ZonePage {
 public:
  Boxes() : ZonePage("kelpora/res/zones/pirates/Boxes.csb") {}

 private:
  void build() override {
    loadFromServer(*this, kDropCountRequest);
    loadFromServer(*this, kSalesRequest);
    // The second box is chosen at the start only if it can be opened and the first can't. If
    // neither can be opened, the first stays chosen.
    if (!canOpen(kBoxes[0]) && canOpen(kBoxes[1])) chosenBox_ = 1;
    click("Button_open", SoundCue::Open, [this] {
      // Looked up at the tap, so that it is the box chosen by then. The request names only the box
      // itself, which is why it must come first in neededItemIds; a key appears only in the price.
      const Box& box = kBoxes[chosenBox_];
      trade({.request = "gift_bag_use",
             .requestFields = {{"bagId", box.neededItemIds[0]}, {"num", 1}},
             .price = box.price()});
    });
  }

  void show() override {
    showBoxes();
    const Box& box = kBoxes[chosenBox_];
    fillPanel("Panel_awards", "Panel_award", tables().zoneLists.rewards(box.rewardsKey), showReward,
              6);
    // A box that needs nothing but itself has no further cost to show.
    setShown("Panel_cost", box.neededItemIds.size() > 1);
    setEnabled("Button_open", canOpen(box));
    showSales();
  }

  void showBoxes() {
    static constexpr Color kOwnedColor{55, 248, 255}, kNotOwnedColor{255, 138, 106};
    // Only the number of values matters here, as the rows go by row.index. A third entry in kBoxes
    // needs a third value in this list.
    fillPanel("Panel_boxes", "Panel_box", Value::list({0, 1}), [this](Row row, const Value&) {
      const int id = kBoxes[row.index].neededItemIds[0];
      row.setPicture("Image_icon", itemIconPath(id));
      row.setText("Text_name", itemName(id));
      row.setText("Text_count", "持有：" + ownedText(id), 180);
      row.part<Label>("Text_count")
          .setTextColor(data().player.count(id) ? kOwnedColor : kNotOwnedColor);
      row.setChosen(row.index == chosenBox_);
      // The index is copied into the handler, because `row` is gone by the time of the tap.
      row.click(SoundCue::Open, [this, index = row.index] {
        chosenBox_ = index;
        refresh();
      });
    });
  }

  // Shows a possible reward with its highest count.
  static void showReward(const Row& row, Value item) {
    // These ids aren't items: each stands for a large number of fragments.
    constexpr int kFragmentIds[] = {Grow::LARGE_FRAGMENTS_ID, Grow::Two_FRAGMENTS_ID_1,
                                    Grow::Two_FRAGMENTS_ID_2};
    const int64_t id = item["growId"].toInt();
    const bool isFragment = std::ranges::count(kFragmentIds, id);
    // A fragment gets a fixed picture and a fixed text, since its value isn't shown as a count.
    if (isFragment) item.set("img", "Items/fragment.png");
    showItem(row, item);
    row.setText("Text_count",
                isFragment ? "大量碎片" : "最高" + itemAmountText(int(id), item["value"].toInt()),
                84);
  }

  void showSales() {
    // One reply holds both sides of each sale: sellId and sellNum tell what is given, the default
    // fields what is gained. The two lists belong together by position, and the rows are limited
    // by gains.size() because each row reads gains[row.index].
    const Value& sales = data().zoneRecords.get(kSalesRequest);
    const Value sellableItems = itemsOf(sales["sellId"], sales["sellNum"]), gains = itemsOf(sales);
    fillPanel(
        "Panel_sales", "Panel_sale", firstFew(sellableItems, gains.size()),
        [&](Row row, const Value& item) {
          const Value& gain = gains[row.index];
          const Value price = Value::list({item});
          showItemIcon(row.part<Sprite>("Image_icon"), int(item["growId"].toInt()));
          row.setText("Text_name",
                      itemName(int(item["growId"].toInt())) + "x" + item["value"].toText(), 150);
          row.setText(
              "Text_getName",
              "获得" + gain["value"].toText() + "个" + itemName(int(gain["growId"].toInt())), 190);
          row.setText("Text_count", "（持有" + ownedText(item["growId"].toInt()) + "）", 200);
          row.setEnabled("But_chuShou", canAfford(price));
          // `price` is a local of this row, so the handler keeps its own copy for the later tap.
          // The request carries only the item's id; the amount is in the price.
          row.click("But_chuShou", SoundCue::Open, [this, price] {
            trade({.request = "archaeology_sell",
                   .requestFields = {{"sellId", price[0]["growId"]}},
                   .price = price,
                   .tooFewText = "您的数量不足哦！"});
          });
        },
        16);
  }

  size_t chosenBox_ = 0;
};
// The condition looks at both boxes, whichever one is chosen on the page.
const bool isPageAdded = addZonePage<Boxes>(
    "SpecialPlay", {2, "奖励宝箱", [] { return std::ranges::any_of(kBoxes, canOpen); }});

}  // namespace
