// Into a fishing room and out again, as the stand-in server rules it.
#include "module/game/controller/RoomEntry.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/room/Room.h"
#include "test/HallStage.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();
#else
static size_t __sanitizer_get_current_allocated_bytes() { return 0; }  // only that build counts
#endif

namespace {

class FishRoom : public HallStage {
 protected:
  void enter(int zone) {
    roomEntry().enter({Kelpora::kId, zone});
    const auto isSeated = [] {
      const Room* room = Room::current();
      return room && room->own() && room->own()->entered;
    };
    ASSERT_TRUE(until(isSeated, 30)) << visibleTree();
  }
  void leave() {
    roomEntry().leave();
    ASSERT_TRUE(until([] { return !Room::current(); }));
  }
};

TEST_F(FishRoom, FiftyVisitsLeaveNothingBehind) {
  peer->game.facts.set("guests", 0);
  size_t early = 0;
  for (int visit = 1; visit <= 50; ++visit) {
    enter(1 + visit % 2);
    pass(1);
    leave();
    const size_t now = __sanitizer_get_current_allocated_bytes();
    if (visit == 4) early = now;
    if (visit % 10 == 0) EXPECT_LT(now, early + 30'000) << "after " << visit << " visits";
  }
}

}  // namespace
