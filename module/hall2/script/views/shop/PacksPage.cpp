// Discount packs that the server has chosen for this player. The page is part of the shop, and also
// has a separate window.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Attributes.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ShopData.h"

namespace {

// Shows one kind of pack at a time, chosen by tab. The tab index is also the index into
// kPackKinds, whose serverType selects the packs in ShopData. firstKindIndex picks the tab to
// start with, and kindIndex_ remembers the current one, so that a change of the player's record
// redraws the same kind.
struct PackKind {
  const char *buttonName, *soldOutText;
  int serverType;
};
constexpr PackKind kPackKinds[] = {{"Button_group", "特惠礼包已售完~", 2},
                                   {"Button_sale", "组合礼包已售完~", 1},
                                   {"Button_upgrade", "直升礼包已售完~", 3}};

// Players with a low cannon level see the upgrade packs first.
size_t firstKindIndex() {
  constexpr int kLowCannonLevel = 1000;
  const bool hasLowCannonLevel = data().player.count(Grow::KVOR_GUN_LV) < kLowCannonLevel;
  const auto kindOrder =
      hasLowCannonLevel ? std::array<size_t, 3>{2, 0, 1} : std::array<size_t, 3>{0, 1, 2};
  // Takes the first kind in this order that still has packs. If all are sold out, the last in the
  // order is returned: 1 for a low cannon level, otherwise 2.
  for (const size_t index : kindOrder)
    if (!ShopData::getSpeialGifgData(kPackKinds[index].serverType).empty()) return index;
  return kindOrder.back();
}

class PacksPage : public ViewBase {
 public:
  PacksPage() : ViewBase("hall2/res/discount/PacksPage.csb") {}

 protected:
  void onCreate() override {
    // These names must stay in the order of kPackKinds, because the callback uses the tab's index
    // there.
    setTabs(
        {"Button_group", "Button_sale", "Button_upgrade"},
        [this](size_t index) { showPacks(kPackKinds[kindIndex_ = index]); }, firstKindIndex());
    observe(data().player.changed, [this](int growId) {
      if (growId == PlayerStore::kPlayerRecord) showPacks(kPackKinds[kindIndex_]);
    });
  }

 private:
  void showPacks(const PackKind& kind) {
    const Value packs = ShopData::getSpeialGifgData(kind.serverType);
    setShown("Text_none", packs.empty());
    // Also shown when there are no packs, together with Text_none.
    setShown("Panel_treasures", packs.size() <= 1);
    setText("Text_none", std::string(kind.soldOutText) + "\n可购买其他礼包哦！");
    fillList("ListView_packs", "Panel_pack", packs, fillPack);
    setUpScrollArrows(part<ListView>("ListView_packs"), part("Button_left"), part("Button_right"));
  }

  // The main item comes first, then the additional ones.
  static void fillPack(const Row& row, const Value& pack) {
    Value ids = Value::list(), counts = Value::list();
    // A pack without a main item has no positive growId; its list then starts with the additional
    // items.
    if (pack["growId"].toInt() > 0) {
      ids.push(pack["growId"]);
      counts.push(pack["growValue"]);
    }
    for (const Value& item : itemsOf(pack["awardGrowId"], pack["awardGrowValue"])) {
      ids.push(item["growId"]);
      counts.push(item["value"]);
    }
    // Builds the parallel lists that showGoods gets: main item 7 with additional items 8 and 9
    // becomes growId {7, 8, 9}, with the counts in the same order.
    showGoods(row, {{"shopId", pack["shopId"]}, {"growId", ids}, {"growValue", counts}});
    row.setText("Text_grade", attributesOf(int(pack["growId"].toInt())).grade);
    row.setText("Text_limit", "限购" + pack["count"].toText() + "次");
    row.setText("Text_old", "原价:" + yuanText(pack["originalPrice"].toInt()));
  }

  size_t kindIndex_ = 0;
};

}  // namespace

REGISTER_VIEW(PacksPage);
