// Special catches and the plays that reveal what they have won, against the stand-in room: however
// a play ends, nothing is held back, and what is on show is what the server has counted.
#include "module/game/controller/RoomEntry.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/room/Room.h"
#include "test/HallStage.h"

namespace {

// Has the server count a catch for a seat and waits until the client shows the same result.
// enter() must come first: it fills the seats and copies the player's item counts to the server,
// so that both sides start out equal. The tests then call catchKind() on the server, end the play
// in one of several ways, and compare gold through settles() and the other items through
// expectItemsAgree().
class SpecialCatches : public HallStage {
 protected:
  void enter(int guests) {
    peer->game.facts.set("guests", guests);
    roomEntry().enter({Kelpora::kId, 1});
    ASSERT_TRUE(until([] { return Room::current() && Room::current()->own(); }, 30));
    ASSERT_TRUE(until(
        [&] { return std::ranges::count(server().seats, true, &Seat::guest) == guests; }, 120));
    for (const int id : {Grow::KELPORA_GROW_ICE, Grow::DIAMOND, Grow::KELPORA_GROW_LOCK})
      server().purse(own())[id] = data().player.grow(id);
    pass(5);
  }
  using Seat = RoomServer::Seat;
  RoomServer& server() { return *peer->rooms.open(); }
  Seat& own() { return *server().played(); }

  // The reward lists that come at the end are closed as they come.
  bool settles(const Seat& seat, double seconds = 40) {
    return until(
        [&] {
          if (Node* list = view("CurrentAwardView")) list->removeFromParent();
          // The room is looked up at each check, so a room that is gone counts as not settled.
          Room* room = Room::current();
          const SeatRecord* shown = room ? room->seat(seat.number) : nullptr;
          // Both values have to match: shown() may stay behind the gold while a play is still
          // revealing the win.
          return shown && shown->purse.gold == server().gold(seat) &&
                 shown->purse.shown() == server().gold(seat);
        },
        seconds);
  }
  void expectItemsAgree(const std::string& when) {
    for (const auto& [id, count] : server().purse(own()))
      if (id != Grow::GOLD && data().player.grow(id) != count)
        ADD_FAILURE() << when << ": " << id << " is " << data().player.grow(id) << ", not "
                      << count;
  }
  static size_t fishInHoles() {
    const FishField& field = *Room::current()->part<FishField>();
    size_t fish = 0;
    for (const auto& child : field.getChildren())
      fish += dynamic_cast<const Fish*>(child.get()) != nullptr;
    // Fish that are children of the field but missing from all() are the ones in holes. The
    // difference is unsigned, so it holds only as long as each listed fish is also a child.
    return fish - field.all().size();
  }
};

struct Play {
  int kind;
  const char* popup;
};
const Play kPlays[] = {{100, "popupOctopusPlay"}};

TEST_F(SpecialCatches, TheirPlaysAreSettledOnceHoweverTheyEnd) {
  enter(0);
  const struct {
    const char* what;
    std::function<void(const Play&)> end;
  } ways[] = {
      {"runs out", [](const Play&) {}},
      {"back key",
       [&](const Play&) {
         director().keyReleased(Key::Back);
         pass(0.2);
       }},
      {"closed from outside", [](const Play&) { closeAllPopup(); }},
      {"a second catch", [&](const Play& play) { server().catchKind(own(), play.kind); }},
      {"looked away",
       [&](const Play&) {
         director().enterBackground();
         pass(1);
         director().enterForeground();
       }},
  };
  for (const Play& play : kPlays)
    for (const auto& way : ways) {
      const std::string when = std::string(play.popup) + ", " + way.what;
      ASSERT_TRUE(Room::current() && peer->rooms.open()) << when << visibleTree();
      const int64_t before = data().player.grow(Grow::GOLD);
      server().catchKind(own(), play.kind);
      ASSERT_TRUE(until([&] { return findPopup(play.popup); }, 20)) << when;
      // The server has counted the catch already, but the player must not see the new sum before
      // the play has revealed it.
      EXPECT_EQ(Room::current()->own()->purse.shown(), before) << when << ": told too early";
      pass(1);
      way.end(play);
      // The wait is long because a play that nobody ends has to run out by itself.
      EXPECT_TRUE(until([&] { return !findPopup(play.popup); }, 90)) << when;
      EXPECT_TRUE(settles(own())) << when << ": " << Room::current()->own()->purse.shown()
                                  << ", not " << server().gold(own());
      expectItemsAgree(when);
      EXPECT_EQ(takeErrors(), "") << when;
    }
}

TEST_F(SpecialCatches, PayWhoeverCatchesThem) {
  enter(1);
  const Seat& guest = *std::ranges::find(server().seats, true, &Seat::guest);
  // as_const gives both pointers the same type, which the braced list needs. The const_cast below
  // takes it back for catchKind().
  for (const int kind : {17, 32, 38, 40, 54, 55, 57, 58, 100})
    for (const Seat* seat : {&std::as_const(own()), &guest}) {
      server().catchKind(const_cast<Seat&>(*seat), kind);
      pass(1);
      EXPECT_TRUE(settles(*seat, 90)) << kind << " by seat " << seat->number;
      EXPECT_TRUE(until([] { return fishInHoles() == 0; }, 10)) << kind;
      EXPECT_EQ(takeErrors(), "") << kind;
    }
}

}  // namespace
