#include "module/kelpora/script/races/SeatScores.h"

#include "engine/layout/Layout.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"

namespace {

std::string nameOf(int seat) { return "Image_score_" + std::to_string(seat); }

}  // namespace

SeatScores::SeatScores(Room& room) : room_(room) {
  const auto showSeat = [this](const SeatRecord& seat) { show(seat); };
  room.seated.connect(this, showSeat);
  room.changed.connect(this, showSeat);
  room.left.connect(this, [this](int seat) {
    if (Node* score = findChild(nameOf(seat))) score->removeFromParent();
  });
}

void SeatScores::show(const SeatRecord& seat) {
  if (seat.isSelf) return;
  Node* plate = findChild(nameOf(seat.seat));
  if (!plate) {
    plate = &addChild(loadLayout("kelpora/res/races/Score.csb"), 0, nameOf(seat.seat));
    plate->setPosition(room_.sight.before(seat.seat, 198) + Vec2{0, room_.sight.shift()});
  }
  Parts(*plate).setText("Text_score", "积分 " + amountText(seat.item(room_.zone.raceScore)), 140);
}
