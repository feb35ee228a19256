// A gift for the launch of the game, which can't be claimed yet. The game doesn't open it yet.
#include "engine/node/Sprite.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

// The arguments are {item, count}. The default is one diamond.
class PublishNode : public ViewBase {
 public:
  PublishNode() : ViewBase("kelpora/res/shows/PublishNode.csb") {}

  void onCreate() override {
    const int itemId = int(arguments()["item"].toInt(Grow::DIAMOND));
    showItemIcon(part<Sprite>("Image_icon"), itemId);
    setText("Text_count", itemAmountText(itemId, arguments()["count"].toInt(1)));
    closeOnMaskTap();
    click("Button_get", [this] {
      newTip("不满足领奖条件！");
      removeSelf();
    });
  }
};
REGISTER_POPUP("publish", PublishNode);

}  // namespace
