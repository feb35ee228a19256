// Roles and scenes for the card game. Players buy them here and use them in that game. Their
// pictures are in its package.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/sdk/VQSDK.h"

namespace {

// Lists the goods of the group given in the arguments, either scenes or roles, and decides for
// each row whether it can be used, bought or both. Use only sends the item's id to the game. The
// page itself changes when the player's counts do, through the observer.
class RolesPage : public ViewBase {
 public:
  RolesPage() : ViewBase("hall2/res/shop/RolesPage.csb") {}

 protected:
  void onCreate() override {
    observe(data().player.changed, [this](int growId) {
      // Ownership and the equipped item are read from counts, so changes of the player's record
      // are skipped here.
      if (growId != PlayerStore::kPlayerRecord) refresh();
    });
    refresh();
  }

 private:
  void refresh() {
    const int group = int(arguments()["group"].toInt());
    // The count under this id is not an amount but the id of the item in use, which is compared
    // with each itemId below.
    const int equippedId = int(data().player.count(
        group == GoodsGroup::CardGameScenes ? Grow::DDZ_SCENE : Grow::DDZ_ROLE));
    fillList("ListView_goods", "Panel_card", data().csv.getGameShopByGroupType(group),
             [=](const Row& row, const Value& goods) {
               const Value item = CsvData::getShopInfoGrowId(goods);
               const int itemId = int(item["growId"].toInt());
               const bool isOwned = ShopData::hasItem(itemId);
               row.setText("Text_name", goods["name"]);
               row.setPicture("Image_picture", group == GoodsGroup::CardGameScenes
                                                   ? textf("ddz_scene/%d.jpg", itemId)
                                                   : textf("ddz_p/%d-js.png", itemId));
               row.setText("Text_time", isOwned
                                            ? ShopData::getTimeString(itemId)
                                            : itemAmountText(itemId, item["growValue"].toInt()));
               row.setShown("Button_use", isOwned);
               // The item in use keeps its button, but disabled.
               row.setEnabled("Button_use", itemId != equippedId);
               row.click("Button_use", SoundCue::Open, [itemId] {
                 vqsdk().sendToGame("sendChangeRoleAndScene", {{"itemId", itemId}});
               });
               // Goods owned for a limited time can be bought again; only permanent ones lose the
               // buy button.
               row.setShown("Button_buy", ShopData::getItemLastTime(itemId) != ShopData::Permanent);
               setGoodsButton(row.part<Button>("Button_buy"), goods);
             });
  }
};

}  // namespace

REGISTER_VIEW(RolesPage);
