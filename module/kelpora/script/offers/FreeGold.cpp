// The button for free gold. It folds out the reward for staying online, the voyage's tasks and the
// events. It also shows the time until the next reward, and a red dot if there is something to
// claim.
#include <algorithm>

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/offers/Offers.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/component/RedDot.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// Read from the player's record at each use, so a new record takes effect at once. The callers
// treat a curProgress of 0 as no reward.
const Value& onlineReward() { return data().player.getPlayer()["online_Progress"]; }

class FreeGold : public PartsNode {
 public:
  explicit FreeGold(Room& room) : room_(room) {
    // The row and the button share this parent, so refresh() can hide both by hiding it.
    Node& buttonArea = addHudLayout(*this, Side::Left).addChild(make<Node>());
    room.part<HudEdges>()->placeAtEdge(buttonArea, {Side::Left, 1});
    buttonArea.addChild(make<Node>(), 0, "row").setVisible(false);
    createHudButton(buttonArea, {.name = "Panel_freegold",
                                 .picture = "gameUI/freeGold.png",
                                 .text = "免费金币",
                                 .open = ignoreDoubleTap([this] { toggle(); })});
    if (room.zone.hasNewcomerExtras) addSpeechBubble(buttonArea);
    // Offers is another part of the room. It is looked up after this delay, so the constructor
    // itself doesn't need it to exist yet.
    performWithDelay(
        [this, &room] {
          room.part<Offers>()->changed.connect(this, [this] { refresh(); });
          refresh();
        },
        0.1);
    redManager().changed.connect(this, [this](std::string_view) { refresh(); });
    data().player.changed.connect(this, [this](int growId) {
      if (growId == PlayerStore::kPlayerRecord) refresh();
    });
    // The lambda keeps the visibility of the previous frame and refreshes only when it differs, as
    // the button shows the time only while the row is closed.
    scheduleUpdate([this, wasRowOpen = false](double) mutable {  // the row also closes by itself
      const bool isRowOpen = part("row").isVisible();
      if (std::exchange(wasRowOpen, isRowOpen) != isRowOpen) refresh();
    });
    if (data().switches.isOn("btnSeaTask")) cmd("sea_task_info");
  }

 private:
  // New players see this speech bubble again and again.
  static void addSpeechBubble(Node& buttonArea) {
    Node& bubble = buttonArea.addChild(make<Sprite>("gameUI/picV450_gameUI_qiPao.png"));
    bubble.setAnchorPoint({0, 0});
    bubble.setPosition(8, 34);
    bubble.setScale(0);
    // One round takes 12.7 seconds: the bubble grows past its size and settles within 0.6, stays
    // for 2, shrinks in 0.1 and is gone for 10.
    bubble.runAction(repeatForever(sequence(scaleTo(0.3, 1.1f), scaleTo(0.2, 0.9f), scaleTo(0.1, 1),
                                            wait(2), scaleTo(0.1, 0), wait(10))));
  }

  std::vector<HudButton> buttons() const {
    // Collected anew at each call, so the row and the red dot follow the current offers. The
    // registered buttons come first, then the events.
    std::vector<HudButton> buttons = hudButtons(HudButton::FreeGold, room_.zone);
    std::ranges::copy(room_.part<Offers>()->eventButtons(), std::back_inserter(buttons));
    return buttons;
  }

  void toggle() {
    constexpr float kFirstX = 96, kButtonStep = 92, kIconScale = 0.9f;
    Node& row = part("row");
    // The row is filled only when it is about to open. When it closes, its icons stay in place
    // until the next opening.
    if (!row.isVisible()) {
      row.removeAllChildren();
      Vec2 position{kFirstX, 0};
      // The icon of the online reward takes the first place at x 96 and moves the buttons on to
      // 188, 280 and so on. Without it they start at 96.
      if (onlineReward()["curProgress"].toInt()) {
        Node& icon = row.addChild(make<Node>());
        icon.setScale(kIconScale);
        // The shift is 43.2 each way, so the point (48, 48) inside the scaled icon falls on its
        // place in the row.
        icon.setPosition(position - Vec2{48, 48} * kIconScale);
        hall().open("showOnlineIcon", {}, &icon);
        position.x += kButtonStep;
      }
      for (const HudButton& button : buttons()) {
        addToRow(row, button, position);
        position.x += kButtonStep;
      }
    }
    toggleRow(row);
  }

  void refresh() {
    // An end time of 0 stands for no reward. It must not count as a time that has passed, so
    // isClaimable checks it first.
    const int64_t endTime =
        onlineReward()["curProgress"].toInt() ? onlineReward()["endTime"].toInt() : 0;
    const bool isClaimable = endTime && endTime <= VQTimeUtil::getCurrentServerTime();
    Node& button = part("Panel_freegold");
    // In the open row, an icon shows the time.
    const bool showsTime = !isClaimable && !part("row").isVisible();
    // When the time is up, refresh() runs again, finds the reward claimable and shows the red dot
    // instead of the time.
    showTimeLeft(button, showsTime ? endTime : 0, [this] { refresh(); }, false);
    const auto rowButtons = buttons();
    setRedDot(button, isClaimable || std::ranges::any_of(rowButtons, &HudButton::hasRedDot));
    // With neither a reward nor buttons the row would be empty, so the whole area disappears.
    button.getParent()->setVisible(onlineReward()["curProgress"].toInt() || !rowButtons.empty());
  }

  Room& room_;
};
REGISTER_ROOM_PART(FreeGold, RoomLayer::Hud);

// buttons() gets this entry through its group. The feature is the same switch that decides in the
// constructor whether the tasks are requested.
const bool isVoyageButtonAdded =
    registerHudButton({.name = "Button_hangHaiRenWu",
                       .picture = "gameUI/voyage.png",
                       .text = "航海任务",
                       .open = [] { showPopup("popupMaritimeMission", true); },
                       .group = HudButton::FreeGold,
                       .feature = "btnSeaTask"});

}  // namespace
