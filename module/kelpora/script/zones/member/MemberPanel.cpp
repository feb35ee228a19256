// VIP players can spend a limited time a day in their room. The panel shows the time that is left.
// A message announces the last half minute, then the player leaves the room.
#include "engine/core/Text.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/hud/ExitNotice.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/public/script/utils/Amounts.h"

namespace {

int64_t secondsLeft() { return OfferData::getCouponZoneLeftTime() / 1000; }

const bool isPanelAdded = addZonePanel(
    "Node_coupon",
    {.getText = [] { return secondsLeft() > 0 ? timeText(secondsLeft()) : std::string(); }});

// Counts the time that was used today. The server sends the exact value only from time to time.
class MemberTime : public Node {
 public:
  explicit MemberTime(Room&) {
    schedule([this] { countUsedSecond(); }, 1);
    data().player.changed.connect(this, [this](int growId) {
      if (growId == Grow::COUPON_ZONE_TIME_ID || growId == Grow::VIP) updateNotice();
    });
  }

 private:
  void countUsedSecond() {
    constexpr int kRetrySeconds = 30;  // if the player is still in the room
    // This item counts milliseconds.
    data().player.addGrow(Grow::COUPON_ZONE_TIME_ID, 1000);
    overtimeSeconds_ = secondsLeft() > 0 ? 0 : overtimeSeconds_ + 1;
    if (overtimeSeconds_ % kRetrySeconds == 1) roomEntry().leave();
  }

  void updateNotice() {
    constexpr int64_t kNoticeSeconds = 30;
    notice_.setText(secondsLeft() > kNoticeSeconds
                        ? ""
                        : textf("您今天的会员场时间已不足，将在%d秒后自动退出",
                                int(std::max<int64_t>(secondsLeft(), 0))));
  }

  ExitNotice notice_;
  int overtimeSeconds_ = 0;  // since the time was up
};
REGISTER_ROOM_PART(MemberTime, RoomLayer::Front,
                   [](const Zone& zone) { return zone.hudPanel == "Node_coupon"; });

}  // namespace
