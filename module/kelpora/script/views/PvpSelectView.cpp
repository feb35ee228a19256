// The arena: two races, each with its hours and what a new start costs, and the question that comes
// before them.
#include "engine/scene/Director.h"
#include "engine/ui/Button.h"
#include "module/game/controller/RoomEntry.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/popup/Prompt.h"
#include "module/kelpora/script/utils/ZoneEntry.h"
#include "module/kelpora/script/views/SelectView.h"
#include "module/public/script/utils/Amounts.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// What differs between the two races, so that the code below serves both. `race` points to a
// member of FishRooms, and match() looks it up on every call, so it gives the current record.
struct Race {
  int zone;
  FishRace FishRooms::*race;
  const char *popup, *info, *restart;
  const char *state, *cost, *coin;  // as the server's record calls them, and what is paid
  int figure;                       // a kind of fish

  const Value& match() const { return (data().fishRooms.*race).matchInfo; }
};
// These live as long as the program, which lets the handlers below keep references to them.
constexpr Race kRaces[] = {{5, &FishRooms::goldRace, "popupGoldCoinRace", "fish_match_info",
                            "fish_match_restart", "matchState", "spendDiamond", "钻石", 53},
                           {9, &FishRooms::scoreRace, "popupPointRace", "fish_score_zone_info",
                            "fish_score_zone_restart", "state", "spendGold", "金币", 35}};

// The order gives the values 0, 1 and 2 that are compared with the state in the server's record.
enum State { Free, Running, Over };

// What a tap leads to; "" while the race can't be taken part in.
std::string offer(const Race& race) {
  const Value& match = race.match();
  if (!match.has(race.state)) return "";
  switch (match[race.state].toInt()) {
    case Free:
      return "免费挑战";
    case Running:
      return "继续挑战";
    case Over:
      if (match.has(race.cost))
        return "重新挑战 " + amountText(match[race.cost].toInt(), kAward) + race.coin;
  }
  // Also reached if the race is over but the record names no cost: without a price, no new start
  // is offered.
  return "";
}

void takePart(const Race& race) {
  const auto enter = [zone = race.zone] { roomEntry().enter({Kelpora::kId, zone}); };
  // The state is read again when the player confirms, so it counts as it is then and not as it was
  // when the question appeared. Only a race that is over needs a new start, which must be granted
  // before the room is entered.
  if (race.match()[race.state].toInt() != Over) return enter();
  // The running scene is the owner of the request, because the popup has already closed when this
  // is called.
  ask(*director().getRunningScene(), race.restart, {}, [enter](const Value&) { enter(); });
}

// The value itself has no use. Its initialisation adds the two popups without a call from the
// view.
const bool prompts = [] {
  for (const Race& race : kRaces)
    addPrompt(race.popup, [&race](const Value&) {
      // Built anew from the race's current record when the prompt is made, so the hours and the
      // cost aren't fixed when the popup is added.
      const std::string words = offer(race), hours = race.match()["startTime"].toText();
      const std::string head = tables().zones[race.zone].name + "\n开放时间：" + hours + "\n";
      // Nothing to take part in: there is no action, and just one button, which closes the window.
      if (words.empty()) return Prompt{head + "尚未在报名时间", {}, false, true};
      return Prompt{head + words + "，现在参加吗？", [&race] { takePart(race); }, true, true};
    });
  return true;
}();

class PvpSelectView : public SelectView {
 public:
  PvpSelectView() : SelectView("pvpSelect/LayerPvpSelect.csb") {}

 private:
  void onCreate() override {
    showTop();
    // The two values are indexes into kRaces, so each row gets its race by its place.
    fillPanel("Panel_content", "Panel_race", Value::list({0, 1}),
              [this](Row row, const Value& index) { fill(row, kRaces[index.toInt()]); });
    observe(data().fishRooms.changed, [this] { refresh(); });
    refresh();
    pollZones();
    askAtMarks(5, 1, [] {
      cmd("fish_match_info", {{"gameId", Kelpora::kId}});
      cmd("fish_score_zone_info");
    });
  }

  void fill(const Row& row, const Race& race) {
    const std::string zone = std::to_string(race.zone);
    row.setPicture("Image_race", "pvpSelect/card_" + zone + ".png");
    row.setPicture("Image_title", "pvpSelect/title_" + zone + ".png");
    showFish(row.part("Node_figure"), race.figure, {170, 170});
    for (const char* button : {"Image_race", "But_challenge"})
      row.click(button, Cue::Open, [this, &race] {
        whereAllowed(*this, race.zone, [&race] { showPopup(race.popup); });
      });
    // refresh() pairs `rows_[i]` with `kRaces[i]`, so the rows must be added in the order of the
    // races.
    rows_.push_back(row);
  }

  void refresh() {
    for (size_t i = 0; i < rows_.size(); ++i) {
      const Race& race = kRaces[i];
      const FishRooms& rooms = data().fishRooms;
      const auto power = rooms.getClassicRoomMinPower(race.zone),
                 vip = rooms.getClassicRoomMinVip(race.zone);
      const std::string words = offer(race);
      std::string limits = power ? "炮倍≥" + std::to_string(*power) : "";
      // With a cannon level of 100 and a VIP level of 2 this gives "炮倍≥100    vip≥2". A VIP level
      // of 0 or an unknown one adds nothing.
      if (vip.value_or(0) > 0) limits += "    vip≥" + std::to_string(*vip);
      rows_[i].setText("Text_pao", limits);
      rows_[i].setText("Text_time", race.match()["startTime"]);
      rows_[i].setText("But_challenge", words);
      // An empty offer means that the race can't be joined now, so its button disappears until a
      // later change brings one.
      rows_[i].setShown("But_challenge", !words.empty());
    }
  }

  std::vector<Parts> rows_;
};

}  // namespace

REGISTER_VIEW(PvpSelectView);
