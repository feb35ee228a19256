// The player calls the ghost ship with green dragon balls. A golden ship costs more of them.
#include "engine/node/Actions.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

namespace {

// Lets the player choose a plain or golden ghost ship and call it for green dragon balls, from a
// panel in the room or from a page of the window. These values are sent to the server as
// shipmasterId and compared with the count of GHOST_SHIP_TYPE, so Plain must stay 0 and Golden 1.
// shipType() decides the price, and the panel and the page both use the same small functions for
// the text, the percentage and the check, so they can't disagree.
enum ShipType { Plain, Golden };
constexpr std::pair<ShipType, const char*> kShipPanels[] = {{Plain, "Panel_ship"},
                                                            {Golden, "Panel_goldenShip"}};

// Every count other than 1 means a plain ship, also the 0 of a player without an entry.
ShipType shipType() {
  return data().player.count(Grow::GHOST_SHIP_TYPE) == Golden ? Golden : Plain;
}
int64_t ownedBalls() { return data().player.displayedCount(Grow::DRAGON_BALL_GREEN_ID); }
int64_t shipPrice() { return shipType() == Golden ? 30 : 10; }
bool canCallShip() { return ownedBalls() >= shipPrice(); }
std::string ballsText() { return std::to_string(ownedBalls()) + "/" + std::to_string(shipPrice()); }
// 15 balls for a golden ship give 50. The result isn't capped: 45 balls give 150. The price is 10
// or 30, so there is no division by zero.
float filledPercent() { return 100 * float(ownedBalls()) / float(shipPrice()); }

// Returns whether the request was sent, not whether the ship has come. With too few balls it shows
// a tip instead.
bool callShip() {
  const bool canCall = canCallShip();
  if (canCall)
    cmd("fish_call_ghost_ship");
  else
    newTip("赶快去渔场捕获幽灵船长获得绿龙珠吧!");
  return canCall;
}

const bool isPanelAdded = addZonePanel(
    "Node_captain",
    {.getText = ballsText,
     .textIconItemId = Grow::DRAGON_BALL_GREEN_ID,
     .getFilledPercent = filledPercent,
     .isGlowing = [] { return canCallShip() || canOpenBestTreasure("SpecialPlay"); },
     .button = {.text = "幽灵船", .isReady = canCallShip, .onClick = [](Room&) { callShip(); }}});

const bool areHandlersAdded = Room::addHandlers({
    {"switch_ghost_ship_type",
     [](Room& room, const Value& reply) {
       if (SeatRecord* ownSeat = room.ownSeat())
         ownSeat->setItemCount(Grow::GHOST_SHIP_TYPE, reply["shipmasterId"].toInt());
     }},
    // The panel slides away while the player's ship is there.
    {"fish_call_ghost_ship",
     [](Room& room, SeatRecord& seat, const Value& notice) {
       Node* panelNode = zonePanelNode(room);
       // The ships of other seats are announced here too, but only the own one moves the panel.
       if (!seat.isSelf || !panelNode) return;
       constexpr float kSlideDistance = 180;
       // Both moves are relative, so the panel ends where it began. animTime is in milliseconds:
       // 2500 means a wait of 2.5 s between them.
       panelNode->runAction(sequence(moveBy(0.1, {0, kSlideDistance}),
                                     wait(notice["animTime"].toDouble() / 1000),
                                     moveBy(0.1, {0, -kSlideDistance})));
     }},
});

class Ship : public ZonePage {
 public:
  Ship() : ZonePage("kelpora/res/zones/pirates/Ship.csb") {}

 private:
  void build() override {
    for (const auto& [type, panelName] : kShipPanels)
      click(panelName, SoundCue::Open, [this, type = type] {
        // A tap on the type that is already chosen sends nothing.
        if (type != shipType())
          askServer(*this, "switch_ghost_ship_type", {{"shipmasterId", int(type)}});
      });
    click("Button_rule", SoundCue::Open, [] { showZoneRules("CaptainGhostRule"); });
    // The window closes only if the ship was called. After the tip it stays open.
    click("But_open", SoundCue::Open, [this] {
      if (callShip()) window().removeSelf();
    });
  }

  void show() override {
    // shipType() returns one of the two types, so exactly one panel is marked.
    for (const auto& [type, panelName] : kShipPanels)
      setShown(std::string(panelName) + "/Image_chosen", type == shipType());
    showOwnedCounts(*this, "Panel_balls", "Panel_count", {Grow::DRAGON_BALL_GREEN_ID});
    part<LoadingBar>("LoadingBar").setPercent(filledPercent());
    setText("Text_jindu", ballsText());
    // The button only changes its look. A tap with too few balls should still reach callShip(),
    // which tells where to get them.
    part<Button>("But_open").setBright(canCallShip());
    setShown("Skeleton_ready", canCallShip());
  }
};
// Because of the &&, the back key is allowed only after the page was added.
const bool isPageAdded =
    addZonePage<Ship>(
        "SpecialPlay",
        {.order = 1, .title = "幽灵船", .checkRedDot = canCallShip, .guideStep = 202}) &&
    allowBackKey("SpecialPlay");

}  // namespace
