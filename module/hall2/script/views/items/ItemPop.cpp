// Describes an item, wherever it is shown. For a cannon or wings it also shows their effects.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Attributes.h"
#include "module/hall2/script/component/ItemAbout.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"

namespace {

class ItemPop : public ViewBase {
 public:
  ItemPop() : ViewBase("hall2/res/Personal/ItemsView1.csb") {}

 protected:
  void onCreate() override {
    closeBy("Button_sure");
    closeOnMaskTap(SoundCue::Close);
    const int itemId = int(arguments()["itemId"].toInt());
    const bool isWearable = arguments()["isWorn"].toBool();
    setShown("Panel_about", !isWearable);
    setShown("Panel_info", isWearable);
    setShown("Image_wearable", isWearable);
    isWearable ? showWearable(itemId) : showItemDescription(Row(part("Panel_about")), itemId);
    // 2 in the column "bottom" stands for an exchange. Conches are exchanged in their zone.
    const bool isExchangeable =
        data().csv.getItem(itemId)["bottom"] == 2 && itemId != Grow::KVOR_CONCH_ID;
    setShown("Button_duihuan", isExchangeable);
    if (!isExchangeable) return;
    part("Button_sure").setPositionX(420);
    click("Button_duihuan", SoundCue::Open, [] { hall().showAdJump("exchangeShop"); });
  }

 private:
  void showWearable(int itemId) {
    setText("Text_title", itemName(itemId));
    setPicture("Image_wearable", itemIconPath(itemId));
    if (data().csv.getKind(itemId) == ItemKind::Wing) {  // the texts also use the space for ratings
      part("ListView_texts").setContentSize({410, 290});
      part("ListView_texts").setPositionY(150);
    }
    showAttributes(Parts(part("Panel_info")), itemId);
  }
};

}  // namespace

REGISTER_VIEW(ItemPop);
