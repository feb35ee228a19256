// The welcome for a new player: a bag of gifts, an explanation of coupons, and then the guide to
// his first shot.
#include "module/game/def/Grow.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/component/YuanMark.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/wins/Winnings.h"

namespace {

// The entries hold a growId and no amount, which is why the rows made from them go through
// showItemWithoutCount.
Value itemList(std::initializer_list<int> ids) {
  Value items = Value::list();
  for (const int id : ids) items.push({{"growId", id}});
  return items;
}

// showItem has to run first, because the lines after it replace the count and the name in the same
// row. An item without a "name" keeps the text that the row already has.
void showItemWithoutCount(const Row& row, const Value& item) {
  showItem(row, item);
  row.setText("Text_count", "");
  if (item.has("name")) row.setText("Text_name", item["name"]);
}

// Whether the server allows real goods to be shown as prizes for coupons.
bool showsRealGoods() { return data().switches.isOn("btnRealThingShow"); }

// Shows the gift that the server has announced. Closing it only sends the claim; the items are
// handed out when the server's reply arrives at the handler below.
class PopupStartReward : public ViewBase {
 public:
  PopupStartReward() : ViewBase("kelpora/res/guides/StartReward.csb") {}

 private:
  void onCreate() override {
    // Ids and amounts come from the server's notice, which the handler below passes on as the
    // popup's arguments.
    const Value items = itemsOf(arguments()["awardGrowId"], arguments()["awardGrowCnt"]);
    fillPanel("Panel_items", "Panel_item", items, [](const Row& row, const Value& item) {
      showItem(row, item);
      createYuanMark(row.node, item);
    });
    fillPanel(
        "Panel_exchange", "Panel_prop",
        showsRealGoods() ? itemList({1001, 1002, 1003}) : itemList({1001013, 1001015, 1001012}),
        showItemWithoutCount);
    click("Button_receive", SoundCue::Reward, [this] { claimGift(); });

    soundManager().playOpeningSound(*this, "public/res/audio/qh_gift.mp3");
    constexpr double kShowDelay = 0.3, kPopInSeconds = 1.2;
    Node& panel = part("Panel_view");
    // At scale 0 the panel can't be seen during the wait of 0.3 s; then it springs to full size
    // within 1.2 s.
    panel.setScale(0);
    // The mask reacts only after the sequence, about 1.5 s after opening, so an early tap beside
    // the panel doesn't claim the gift.
    panel.runAction(sequence(wait(kShowDelay), ease(Ease::ElasticOut, scaleTo(kPopInSeconds, 1)),
                             call([this] { click("Panel_mask", [this] { claimGift(); }); })));
  }
  // The popup closes without waiting for the reply. If the claim fails, the reply handler returns
  // early, and neither items nor guide appear.
  void claimGift() {
    cmd("fish_new_player_gift_bag_award");
    removeSelf();
  }
};
// It stays when the player comes back from another app.
REGISTER_POPUP("StartReward", PopupStartReward, PopupKind::ClosedByButtonsOnly);

// Explains coupons. Its button starts the first guide.
class PopupFirstShowCharge : public ViewBase {
 public:
  PopupFirstShowCharge() : ViewBase("kelpora/res/guides/FirstCharge.csb") {}

  // Overridden so that the sound belongs to the closing itself, not just to the button.
  void removeSelf() override {
    soundManager().playEffect("public/res/audio/guide_shot.mp3");
    ViewBase::removeSelf();
  }

 private:
  void onCreate() override {
    constexpr int kPhoneCreditId = 1021;
    const Value prize = showsRealGoods() ? Value{{"growId", kPhoneCreditId}, {"name", "话费券"}}
                                         : Value{{"growId", Grow::GOLD}, {"name", "金币"}};
    fillPanel("Panel_items", "Panel_item",
              Value::list({{{"growId", Grow::COUPON}, {"name", "奖券"}},
                           prize,
                           {{"growId", Grow::TORPEDO_GOLD_ID}, {"name", "弹头"}}}),
              showItemWithoutCount);
    click("Button_getJJ", SoundCue::Open, [this] {
      // The step is copied before removeSelf, since the popup and its arguments may be gone
      // afterwards.
      const int guideStep = int(arguments()["guide"].toInt());
      removeSelf();
      showGuide(guideStep);
    });
  }
};
// Only the back key closes it otherwise, since its button starts the first guide.
REGISTER_POPUP("popupFirstCharge", PopupFirstShowCharge, PopupKind::OnlyBackKey);

const bool areHandlersAdded = Room::addHandlers({
    {"fish_new_player_gift_bag_info",
     [](Room& room, const Value& notice) {
       // A count of 0 means that the guide isn't yet recorded as finished. The reply to this
       // command sets it to 1, so later notices don't send it again.
       if (room.ownSeat() && !room.ownSeat()->itemCount(Grow::KVOR_NEW_GUIDE_STATE_ID))
         cmd("fish_new_guide_finish");
       if (room.zone.showsStartReward) showPopup("StartReward", notice);
     }},
    {"fish_new_guide_finish",
     [](Room& room, const Value& reply) {
       // After a failed reply the count stays 0, and the next gift notice sends the command once
       // more.
       if (reply["result"].toBool() && room.ownSeat())
         room.ownSeat()->setItemCount(Grow::KVOR_NEW_GUIDE_STATE_ID, 1);
     }},
    {"fish_new_player_gift_bag_award",
     [](Room& room, SeatRecord& seat, const Value& reply) {
       // Replies for other seats are ignored, because the items and the guide concern the player
       // himself.
       if (!seat.isSelf || !reply["result"].toBool()) return;
       giveAndShowItems(room, itemsOf(reply["awardGrowId"], reply["awardGrowCnt"]), [] {
         // One product band goes straight to the guide. The others see the coupon popup first and
         // hand it the same step as "guide", which its button then starts.
         if (data().channelData.get_product_band() == "vuvevi")
           showGuide(KelporaDef::First_Enter);
         else
           showPopup("popupFirstCharge", {{"guide", int(KelporaDef::First_Enter)}});
       });
     }},
});

}  // namespace
