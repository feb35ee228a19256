// The player calls the ghost ship with green dragon balls. A golden ship costs more of them.
#include "engine/action/Actions.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

namespace {

enum ShipType { Plain, Golden };
constexpr std::pair<ShipType, const char*> kShips[] = {{Plain, "Panel_ship"},
                                                       {Golden, "Panel_goldenShip"}};

ShipType ship() { return data().player.grow(Grow::GHOST_SHIP_TYPE) == Golden ? Golden : Plain; }
int64_t balls() { return data().player.displayedCount(Grow::DRAGON_BALL_GREEN_ID); }
int64_t price() { return ship() == Golden ? 30 : 10; }
bool canCall() { return balls() >= price(); }
std::string progress() { return std::to_string(balls()) + "/" + std::to_string(price()); }
float filled() { return 100 * float(balls()) / float(price()); }

bool call() {
  const bool calls = canCall();
  calls ? void(cmd("fish_call_ghost_ship")) : newTip("赶快去渔场捕获幽灵船长获得绿龙珠吧!");
  return calls;
}

const bool panel =
    addZonePanel("Node_captain",
                 {.getText = progress,
                  .textItem = Grow::DRAGON_BALL_GREEN_ID,
                  .filled = filled,
                  .glows = [] { return canCall() || canOpenTreasures("SpecialPlay"); },
                  .button = {.text = "幽灵船", .isReady = canCall, .act = [](Room&) { call(); }}});

const bool handlers = Room::addHandlers({
    {"switch_ghost_ship_type",
     [](Room& room, const Value& reply) {
       if (SeatRecord* own = room.ownSeat())
         own->setItem(Grow::GHOST_SHIP_TYPE, reply["shipmasterId"].toInt());
     }},
    // The panel slides away while the player's ship is there.
    {"fish_call_ghost_ship",
     [](Room& room, SeatRecord& seat, const Value& call) {
       Node* panel = zonePanel(room);
       if (!seat.isSelf || !panel) return;
       constexpr float kAway = 180;
       panel->runAction(sequence(moveBy(0.1, {0, kAway}), wait(call["animTime"].toDouble() / 1000),
                                 moveBy(0.1, {0, -kAway})));
     }},
});

class Ship : public ZonePage {
 public:
  Ship() : ZonePage("kelpora/res/zones/pirates/Ship.csb") {}

 private:
  void build() override {
    for (const auto& [type, panel] : kShips)
      click(panel, SoundCue::Open, [this, type = type] {
        if (type != ship()) ask(*this, "switch_ghost_ship_type", {{"shipmasterId", int(type)}});
      });
    click("Button_rule", SoundCue::Open, [] { showZoneRules("CaptainGhostRule"); });
    click("But_open", SoundCue::Open, [this] {
      if (call()) window().removeSelf();
    });
  }

  void show() override {
    for (const auto& [type, panel] : kShips)
      setShown(std::string(panel) + "/Image_chosen", type == ship());
    showCounts(*this, "Panel_balls", "Panel_count", {Grow::DRAGON_BALL_GREEN_ID});
    part<LoadingBar>("LoadingBar").setPercent(filled());
    setText("Text_jindu", progress());
    part<Button>("But_open").setBright(canCall());
    setShown("Skeleton_ready", canCall());
  }
};
const bool page =
    addZonePage<Ship>("SpecialPlay", {1, "幽灵船", canCall, "", 202}) && closeByKey("SpecialPlay");

}  // namespace
