// Roles and scenes for the card game. Players buy them here and use them in that game. Their
// pictures are in its package.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"
#include "module/sdk/VQSDK.h"

namespace {

class RolesPage : public ViewBase {
 public:
  RolesPage() : ViewBase("hall2/res/shop/RolesPage.csb") {}

 protected:
  void onCreate() override {
    observe(data().player.changed, [this](int id) {
      if (id != 0) refresh();
    });
    refresh();
  }

 private:
  void refresh() {
    const int group = int(arguments()["group"].toInt());
    const int equippedId =
        int(data().player.grow(group == GoodsGroup::CardScenes ? Grow::DDZ_SCENE : Grow::DDZ_ROLE));
    fillList("ListView_goods", "Panel_card", data().csv.getGameShopByGroupType(group),
             [=](const Row& row, const Value& goods) {
               const Value item = CsvData::getShopInfoGrowId(goods);
               const int id = int(item["growId"].toInt());
               const bool isOwned = ShopData::hasItem(id);
               row.setText("Text_name", goods["name"]);
               row.setPicture("Image_picture", group == GoodsGroup::CardScenes
                                                   ? textf("ddz_scene/%d.jpg", id)
                                                   : textf("ddz_p/%d-js.png", id));
               row.setText("Text_time", isOwned ? ShopData::getTimeString(id)
                                                : itemAmount(id, item["growValue"].toInt()));
               row.setShown("Button_use", isOwned);
               row.setEnabled("Button_use", id != equippedId);
               row.click("Button_use", SoundCue::Open,
                         [id] { vqsdk().sendToGame("sendChangeRoleAndScene", {{"itemId", id}}); });
               row.setShown("Button_buy", ShopData::getItemLastTime(id) != ShopData::Permanent);
               setGoodsButton(row.part<Button>("Button_buy"), goods);
             });
  }
};

}  // namespace

REGISTER_VIEW(RolesPage);
