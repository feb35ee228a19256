/*
 * Keeps a score panel for each seat and rewrites its texts when the seat or the player's own data
 * changes. The constructor only connects the signals; show() makes a panel when a seat first needs
 * one and later finds it by its node name. When a player leaves, his panel is removed, so the next
 * one in that seat gets the layout that suits him.
 */
#include "module/kelpora/script/races/SeatScores.h"

#include "engine/layout/Layout.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"

namespace {

// This name is the only link between a seat and its panel, so creating, finding and removing must
// all use it.
std::string nodeName(int seat) { return "Image_score_" + std::to_string(seat); }

}  // namespace

SeatScores::SeatScores(Room& room) : room_(room) {
  const auto showSeat = [this](const SeatRecord& seat) { show(seat); };
  room.playerSeated.connect(this, showSeat);
  room.seatChanged.connect(this, showSeat);
  room.playerLeft.connect(this, [this](int seat) {
    // A seat that was never shown has no panel, hence the check.
    if (Node* score = findChild(nodeName(seat))) score->removeFromParent();
  });
  // Also called while the room closes, if the animation of a win hasn't ended.
  data().player.changed.connect(this, [this](int) {
    if (isRunning() && room_.ownSeat())  // not while the room closes
      show(*room_.ownSeat());
  });
}

void SeatScores::show(const SeatRecord& seat) {
  Node* panel = findChild(nodeName(seat.seat));
  if (!panel) {
    panel = &addChild(
        loadLayout(seat.isSelf ? "kelpora/res/races/OwnScore.csb" : "kelpora/res/races/Score.csb"),
        0, nodeName(seat.seat));
    panel->setPosition(seat.isSelf ? Vec2{640, room_.getContentSize().height - 102}
                                   : room_.fieldView.inFrontOf(seat.seat, 198) +
                                         Vec2{0, room_.fieldView.offsetY()});
  }
  const Parts parts(*panel);
  const std::string score = "积分 " + amountText(seat.item(room_.zone.raceScore));
  // Other seats show only their score; the bullets are written for the own seat alone, whose
  // layout also names its score text differently.
  if (!seat.isSelf) return parts.setText("Text_score", score, 140);
  parts.setText("Text_myScore", score);
  parts.setText("Text_myCount", "子弹 " + std::to_string(seat.item(room_.zone.raceBullet)));
}
