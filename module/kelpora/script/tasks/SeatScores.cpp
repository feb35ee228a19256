/*
 * Shows one score panel per seat and rewrites its texts when a player sits down, a seat record
 * changes or the own player's data changes. A panel is loaded at the first showScore() for its
 * seat and then found again by name, so no list of panels is kept. When the player leaves, the
 * panel goes too, and the next player in that seat gets a new one.
 */
#include "module/kelpora/script/tasks/SeatScores.h"

#include "engine/layout/Layout.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"

namespace {

std::string scorePanelName(int seatNumber) { return "Image_score_" + std::to_string(seatNumber); }

}  // namespace

SeatScores::SeatScores(Room& room) : room_(room) {
  const auto showSeatScore = [this](const SeatRecord& seat) { showScore(seat); };
  room.playerSeated.connect(this, showSeatScore);
  room.seatChanged.connect(this, showSeatScore);
  room.playerLeft.connect(this, [this](int seatNumber) {
    if (Node* scorePanel = findChild(scorePanelName(seatNumber))) scorePanel->removeFromParent();
  });
  // Also called while the room closes, if the animation of a win hasn't ended.
  data().player.changed.connect(this, [this](int) {
    if (isRunning() && room_.ownSeat())  // not while the room closes
      showScore(*room_.ownSeat());
  });
}

void SeatScores::showScore(const SeatRecord& seat) {
  Node* panel = findChild(scorePanelName(seat.seatNumber));
  if (!panel) {
    // Own panel and other panels come from different layouts with different text names, so the
    // code below must branch on isSelf in the same way.
    panel = &addChild(
        loadLayout(seat.isSelf ? "kelpora/res/races/OwnScore.csb" : "kelpora/res/races/Score.csb"),
        0, scorePanelName(seat.seatNumber));
    // The position is set only once, at creation.
    panel->setPosition(seat.isSelf ? Vec2{640, room_.getContentSize().height - 102}
                                   : room_.fieldView.inFrontOf(seat.seatNumber, 198) +
                                         Vec2{0, room_.fieldView.fieldNodeY()});
  }
  const Parts parts(*panel);
  const std::string score = "积分 " + amountText(seat.itemCount(room_.zone.raceScoreId));
  if (!seat.isSelf) return parts.setText("Text_score", score, 140);
  parts.setText("Text_myScore", score);
  parts.setText("Text_myCount", "子弹 " + std::to_string(seat.itemCount(room_.zone.raceBulletId)));
}
