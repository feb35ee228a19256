// Keeps the room's clock with the server's, and notices when its answers stay away.
#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/draw/Sprite.h"
#include "module/game/controller/KeepAlive.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/sdk/pb/Cmd.h"

namespace {

class RoomSteps : public Node {
 public:
  explicit RoomSteps(Room& room) : room_(room) {
    setPosition(640, 130);
    ask();
    // The state is lost that came before the room was there.
    performWithDelay(
        [this] {
          if (room_.awaitsState()) cmd("kvor_sync");
        },
        kSoon);
    schedule([this] { askAgain(); }, kEvery);
  }

  void hear(const Value& time) {
    // After a long silence the oldest question may be the one that this answers.
    const double asked = std::min(std::exchange(asked_, 0), pbManager().askedAt());
    removeAllChildren();
    room_.clock.sync(time, steadySeconds() - asked);
    if (early_ == kEarly) return;
    ++early_;  // the first questions follow one another at once, until the clock is right
    ask();
  }

 private:
  static constexpr int kEarly = 5;
  static constexpr double kSoon = 1, kEvery = 4, kPoor = 6;

  void ask() {
    const double now = steadySeconds();
    if (!asked_) asked_ = now;
    if (now - asked_ > kPoor && getChildren().empty()) addChild(make<Sprite>("game/netPoor.png"));
    cmd("kvor_cur_strp");
  }
  // Until the server has told what the room is like, it is asked for that, too; and then for the
  // player's seat, should it have cleared that away with his lost line. Without either the player
  // can do nothing here, so he does not wait for ever.
  void askAgain() {
    constexpr int kMost = 4;
    const bool isSeated = room_.ownSeat() && room_.ownSeat()->entered;
    int& times = room_.roomData.timesAsked;
    if (!keepAlive().isLogin() || (isSeated && !room_.awaitsState()))
      times = 0;
    else if (times++ == kMost)
      return roomEntry().leaveNow(RoomEntry::kBusy);
    else if (room_.awaitsState())
      cmd("kvor_sync");
    else
      room_.askForSeat();
    ask();
  }

  Room& room_;
  double asked_ = 0;  // when the first request went out that has no answer yet; 0: none
  int early_ = 0;
};

REGISTER_ROOM_PART(RoomSteps, RoomLayer::Front);

const bool steps = Room::addHandlers({
    {"kvor_cur_strp",
     [](Room& room, const Value& reply) {
       room.part<RoomSteps>()->hear(reply["curStep"]);
       if (reply.has("couponZoneTime"))
         data().player.setGrow(Grow::COUPON_ZONE_TIME_ID, reply["couponZoneTime"].toInt());
     }},
    // The device was away, the room went on. What it is like now the server tells when asked.
    {"forground",
     [](Room& room, const Value&) {
       room.clear();
       cmd("kvor_cur_strp");
       cmd("kvor_sync");
     }},
});

}  // namespace
