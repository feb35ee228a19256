// The card with a player's data. A tap on his avatar opens it next to his gun.
#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"

namespace {

// One card, hidden at first, is reused for whichever seat was tapped, so show() must overwrite
// each text that depends on the player.
class PlayerCard : public PartsNode {
 public:
  explicit PlayerCard(Room& room) : room_(room) {
    addChild(loadLayout("kelpora/res/guns/PlayerCard.csb"));
    setVisible(false);
    click("Panel_mask", [this] { setVisible(false); });
    room.part<Guns>()->avatarTapped.connect(this,
                                            [this](const SeatRecord& player) { show(player); });
    room.playerLeft.connect(this, [this](int seatNumber) {
      // The card stays open when someone else leaves. The number is kept after closing, but hiding
      // a hidden card changes nothing.
      if (seatNumber == seatNumber_) setVisible(false);
    });
  }

 private:
  void show(const SeatRecord& player) {
    room_.part<GunMenu>()->close();
    seatNumber_ = player.seatNumber;
    setText("Text_name", "昵称：" + player.nickName);
    setText("Text_level", "等级：" + std::to_string(player.playerLevel));
    setText("Text_id", "ID : " + std::to_string(player.userId));
    // The coupon count comes from the data of the local player, not from the seat record, so it
    // would be wrong on another player's card. The empty text removes what an earlier card has
    // shown.
    const bool showsCoupons = player.isSelf && data().switches.isOn("CouponYuan");
    setText("Text_coupon",
            showsCoupons ? "奖券 : " + yuanBalanceText(data().player.count(Grow::COUPON)) : "");
    part("Panel_card").setPosition(room_.fieldView.inFrontOf(player.seatNumber, 230));
    setVisible(true);
  }

  Room& room_;
  int seatNumber_ = -1;
};
REGISTER_ROOM_PART(PlayerCard, RoomLayer::Front);  // over the scores next to the guns

}  // namespace
