// What a player notices, a row a case: he is somewhere, something happens, and then he sees this,
// the server was asked that, and it sounded so. What merely stands on a screen, and what one button
// asks, is in test/approved/ already: see Approved.h.
//
//   {.at = "showVip",
//    .given = R"({"has": {"VIP": 3}})",
//    .steps = {"Button_left", "Button_get"},
//    .seen = {"Text_level 会员2特权", "Button_get 已领取"},
//    .sent = {"vip_award_get index=2"}},
//
// A row that fails says what it missed and what there was instead. Columns may be left out:
//
//   at      where he is:
//             "lobby", "showVip", "VipView"  the lobby, or a screen of it by its opener or its name
//             "activity 44"                  the page of that type
//             "room 1"                       a room of that zone, somebody quiet at another seat
//             "popup popupsetting {…}"       over a room of zone 1, with what its opener gives
//             "window popupDragonPalace 2"   a page of a zone's window, from 0, over its room
//   given   what the servers answer otherwise than peer/answers/ does, by request; "has" is
//           what he owns, "facts" are what their answers know:
//             {"mail_info": {"mails": []}, "has": {"VIP": 3}, "facts": {"firstCharge": 101}}
//   steps   "Button_get" is pressed, "4.5" are seconds, "EditBox 小明" is typed; "catch 110" and
//           "server MESSAGE {…}" are the servers' part, see peer/Commands.h. "sea 640 400" is a
//           finger on that place of a room, "sea 640 400 2" stays there for so many seconds. What
//           was won is closed on the way, unless the row waits for it: .opened = "CurrentAwardView"
//   seen    "Text_own 130"                 says so, it or something in it; * stands for anything.
//                                          Pictures say their file, check boxes "on"
//           "Panel_gift", "!Panel_gift"    is there, is not
//           "Button_get (off)", "… (grey)" can't be pressed, is drawn without colour
//           "Text_count@Image_needle x5"   of all that are called so, the one next to the needle
//                                          says that: where a wheel, a reel or a light rests
//   sent    a request with its whole record, "vip_award_get index=2", or its beginning,
//           "kvor_user_prop propType=1001002 …". All of that name have a place here, so that a
//           second one is a failure, and "kvor_bullet_create … x10" is ten of them;
//           "!vip_award_get" was never sent
//   opened  the window that lies over all others
//   played  effects by their names, music and sounds by their files: "bomb", "x.mp3", "!tide"
//   news    an activity has its red dot
//
// Each row is about something that a player would miss. Ask which mistake it catches, and try: put
// the mistake in, see the row fail, take it out. Where two fields of a record are alike, or a list
// has one item, a mix-up can't be seen: give it others. What a row expects comes from the rules or
// from the server's record, never from the table that the code reads, too.
#pragma once

#include "test/ActivityStage.h"

struct SeenRow {
  struct Place {
    Place(const char* name, const char* file = __builtin_FILE(), int line = __builtin_LINE())
        : name(name), file(file), line(line) {}

    std::string name;
    const char* file;  // where the row stands, for whoever reads that it fails
    int line;
  };
  using Words = std::vector<std::string>;

  Place at;
  const char* given = "";
  Words steps = {}, seen = {}, sent = {};
  std::string opened = "";
  Words played = {};
  bool news = false;
};
void PrintTo(const SeenRow& row, std::ostream* out);
std::string nameOfRow(const testing::TestParamInfo<SeenRow>& row);

// Hears and sees for a row, from when it is made.
class Witnessed {
 public:
  explicit Witnessed(GameServer& game);
  ~Witnessed() { game_.onAsked = nullptr; }

  // What the row waits for in vain, a line each, and what there was instead.
  std::string missing(const SeenRow& row) const;

 private:
  struct Ear : Object {};

  GameServer& game_;
  const Ref<Ear> ear_ = make<Ear>();
  std::vector<std::pair<std::string, Value>> sent_;
  std::vector<std::string> played_;
};

// A file of rows needs nothing else. It has 60 of them at most: of more the compiler doesn't tell
// the lines.
//   const SeenRow kRows[] = {…};
//   INSTANTIATE_TEST_SUITE_P(Lobby, SeenTable, testing::ValuesIn(kRows), nameOfRow);
class SeenTable : public ActivityStage, public testing::WithParamInterface<SeenRow> {
 protected:
  void SetUp() override;

  void give();
  void go(const std::string& at);
  std::string act(const std::string& step);  // "" or why not
  void hold(Vec2 place, double seconds);
  void closeWon();

 private:
  void enter(int zone);

  Value given_;
};
