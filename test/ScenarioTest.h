// Tests as table rows. A row says where the player is and what they do. Then it lists what has to
// happen: what is visible, which requests are sent, which effects and sounds are played.
//
//   ./check ActivityPacks    runs the rows of ActivityPacksTable.cpp
//   ./check activity_44      runs the rows for the activity with this type
//   ./check ScenarioTest     runs all rows
//
// Don't add a row for the static texts of a screen or for the request of a single button: the files
// in test/approved/ cover those, see Approved.h.
//
//   {.at = "showVip",
//    .given = R"({"has": {"VIP": 3}})",
//    .steps = {"Button_left", "Button_get"},
//    .seen = {"Text_level 会员2特权", "Button_get 已领取"},
//    .sent = {"vip_award_get index=2"}},
//
// A failing row prints what was missing and what was there instead. All columns but "at" are
// optional:
//
//   at      where the player is:
//             "lobby", "showVip", "VipView"  the lobby, or a screen by its window or view name
//             "activity 44"                  the page of the activity with this type
//             "room 1"                       a room of zone 1 with another player, who is idle
//             "popup popupsetting {…}"       a popup over a room of zone 1, with parameters
//             "window popupDragonPalace 2"   a page of a zone's window, counted from 0
//   given   fields to change in the replies of the test server, by request. "has" sets the player's
//           items, "facts" sets values that the replies in peer/answers/ use:
//             {"mail_info": {"mails": []}, "has": {"VIP": 3}, "facts": {"firstCharge": 101}}
//   steps   "Button_get"                   presses a button
//           "4.5"                          waits 4.5 s
//           "EditBox 小明"                 types a text
//           "sea 640 400", "sea 640 400 2" touches a point of the room, or holds it for 2 s
//           "catch 110", "server MSG {…}"  commands for the test server, see peer/Commands.h
//           Windows that show won prizes are closed automatically, unless the row expects one:
//           .opened = "CurrentAwardView"
//   seen    "Text_own 130"                 the node or one of its children has this text. * stands
//                                          for any characters. The text of a picture is its file
//                                          name, that of a checked check box is "on"
//           "Panel_gift", "!Panel_gift"    the node is visible, or isn't
//           "Button_get (off)", "… (grey)" it can't be pressed, or is drawn in grey
//           "Text_count@Image_needle x5"   if several nodes have this name: the text of the
//                                          one next to Image_needle. For wheels and reels
//   sent    "vip_award_get index=2"        this request was sent, with exactly this record
//           "kvor_user_prop propType=1 …"  the same, but the record may have more fields
//           "kvor_bullet_create … x10"     it was sent ten times
//           "!vip_award_get"               it wasn't sent
//           If a row names a request, it has to list all requests with this name.
//   opened  the topmost window
//   played  the names of effects, and the files of music and sounds: "bomb", "x.mp3", "!tide"
//   hasRedDot
//           whether the activity has a red dot. Without this column, it must have none
//
// A row should catch a mistake that a player would notice. To check that it does, put the mistake
// into the code and see the row fail.
//
// Use different values for similar fields, and lists with several items: otherwise the row can't
// notice that two of them are mixed up. Take the expected values from the rules of the game or from
// the server's record, not from the table that the tested code reads.
#pragma once

#include "test/ActivityFixture.h"

struct Scenario {
  struct Place {
    Place(const char* name, const char* file = __builtin_FILE(), int line = __builtin_LINE())
        : name(name), file(file), line(line) {}

    std::string name;
    const char* file;  // the place of the row in the source, for the failure message
    int line;
  };
  using Lines = std::vector<std::string>;

  Place at;
  const char* given = "";
  Lines steps = {}, seen = {}, sent = {};
  std::string opened = "";
  Lines played = {};
  bool hasRedDot = false;
};
void PrintTo(const Scenario& row, std::ostream* out);
std::string nameOfRow(const testing::TestParamInfo<Scenario>& row);

// Records requests, effects and sounds from its creation on, and compares them with a row.
class EventRecorder {
 public:
  explicit EventRecorder(GameServer& game);
  ~EventRecorder() { game_.onRequest = nullptr; }

  // What the row expects but didn't happen, one per line, with what was there instead. "" if all is
  // right.
  std::string findFailures(const Scenario& row) const;

 private:
  struct Listener : Object {};

  GameServer& game_;
  const Ref<Listener> listener_ = make<Listener>();
  std::vector<std::pair<std::string, Value>> sentRequests_;
  std::vector<std::string> playedNames_;
};

// To add a file with rows, write only this. Put at most 60 rows into one array: with more, the
// compiler doesn't pass on the line numbers of the rows.
//   const Scenario kRows[] = {…};
//   INSTANTIATE_TEST_SUITE_P(Lobby, ScenarioTest, testing::ValuesIn(kRows), nameOfRow);
class ScenarioTest : public ActivityFixture, public testing::WithParamInterface<Scenario> {
 protected:
  void SetUp() override;

  void applyGiven();
  void goTo(const std::string& place);
  std::string performStep(const std::string& step);  // returns "" or an error message
  void holdTouch(Vec2 position, double seconds);
  void closePrizeWindows();

 private:
  void enterZone(int zone);

  Value given_;
};
