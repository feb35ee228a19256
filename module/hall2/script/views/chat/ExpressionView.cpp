// The things that the player can throw at another one. It is part of the view about that player,
// which closes after a throw. Arguments: {toPlayerId, background}.
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/node/Actions.h"
#include "engine/ui/Control.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ChatLine.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// Fills a grid from the "expression" table and sends the tapped item to the chosen player with
// chat_face. The time of the last throw is in the shared chat data, so the wait goes on after this
// view is closed. throwItem sets that time, and showCooldown reads it when the grid is filled, to
// block the rows until the wait is over.
class ExpressionView : public ViewBase {
 public:
  ExpressionView() : ViewBase("hall2/res/talk/LayerExpression.csb") {}

 protected:
  void onCreate() override {
    loadChatPictures();
    Value items = Value::list();
    for (const auto& [id, item] : data().csv.table("expression")) items.push(item);
    fillGrid("ScrollView_exp", "Panel_2", items, [this](Row row, const Value& item) {
      const int neededVipLevel = int(item["vla"].toInt());
      if (arguments().has("background"))
        row.setPicture("Image_bg", arguments()["background"].toText());
      row.setPicture("Image_icon", item["icon"].toText() + ".png");
      row.setShown("Image_member", neededVipLevel > 0);
      if (neededVipLevel > 0) row.setPicture("Image_member", get_vip_img(neededVipLevel));
      row.click("Image_bg", [this, item] { throwItem(item); });
      showCooldown(row);
    });
  }

 private:
  void throwItem(const Value& item) {
    const auto& player = data().player;
    auto& chat = data().chat;
    const int64_t targetId = arguments()["toPlayerId"].toInt();
    // Missing VIP level, oneself as the target and missing gold return early, so the view stays
    // open. A throw that comes too soon doesn't return: it shows its tip and then closes the view
    // like a successful one.
    if (player.getMemberInfo().level < item["vla"].toInt()) return newTip("你还未拥有此特权");
    if (targetId == player.getPlayerId()) return newTip("不能对自己发送魔法表情哦~");
    // getGoldUseZoneId() is the price of a throw in this room.
    if (ChatData::getGoldUseZoneId() > player.count(Grow::GOLD)) return warnOfMissingGold();
    if (steadySeconds() - chat.itemThrownAt > ChatData::kMinRepeatSeconds) {
      cmd("chat_face", {{"faceId", item["id"]}, {"toPlayerId", targetId}, {"color", 0}});
      chat.itemThrownAt = steadySeconds();
    } else {
      newTip("您说话太快了，请休息下在发送");
    }
    performWithDelay([this] { playerView().removeSelf(); }, 0.05);
  }
  // The search begins at the parent because this view is a ViewBase too and would find itself.
  ViewBase& playerView() {
    for (Node* node = getParent(); node; node = node->getParent())
      if (auto* view = dynamic_cast<ViewBase*>(node)) return *view;
    return *this;
  }

  // Shows how long the player can't throw anything.
  static void showCooldown(const Row& row) {
    // If kMinRepeatSeconds were 10 and the last throw 4 seconds ago, 6 seconds would be left and
    // the clock would start at 60 percent.
    const double secondsLeft =
        ChatData::kMinRepeatSeconds - (steadySeconds() - data().chat.itemThrownAt);
    auto& cooldownClock = row.part<RadialProgress>("Radial_cd");
    cooldownClock.setVisible(secondsLeft > 0);
    if (secondsLeft <= 0) return;
    // Image_bg receives the tap that throws, so the row is blocked until the end of the sequence
    // below enables it again.
    row.part("Image_bg").setTouchEnabled(false);
    cooldownClock.setPercent(float(std::floor(secondsLeft * 100 / ChatData::kMinRepeatSeconds)));
    cooldownClock.runAction(sequence(progressTo(secondsLeft, 0), hide(),
                                     call([row] { row.part("Image_bg").setTouchEnabled(true); })));
  }
};

}  // namespace

REGISTER_VIEW(ExpressionView);
