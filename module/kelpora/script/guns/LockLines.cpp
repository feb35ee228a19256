// Shows which fish the player's gun is locked to: a dotted line leads to each, with a cross-hair on
// the fish.
#include <map>

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

namespace {

class LockLines : public Node {
 public:
  explicit LockLines(Room& room) : room_(room) {
    scheduleUpdate([this](double) { updateLines(); });
  }

 private:
  struct Line {
    Ref<Sprite> dots, crossHair;
  };

  void updateLines() {
    const SeatRecord* ownSeat = room_.ownSeat();
    const int propId = ownSeat && aimsAtFish(*ownSeat) ? ownSeat->runningPropId : 0;
    const bool isSameProp = propId == shownPropId_;
    std::map<int64_t, Line> previousLines = std::exchange(lines_, {});
    for (const auto& [id, fish] : room_.part<FishField>()->allFish())
      if (propId && fish->isLockedOn) {  // after the end, they are marked for another frame
        Line& line = lines_[id] = isSameProp && previousLines.contains(id)
                                      ? previousLines.extract(id).mapped()
                                      : makeLine(*ownSeat, isSameProp);
        placeLine(line, ownSeat->seatNumber, fish->aimPoint());
      }
    for (const auto& [id, line] : previousLines)
      for (const Ref<Sprite>& sprite : {line.dots, line.crossHair}) sprite->removeFromParent();
    if (!propId || !lines_.empty()) shownPropId_ = propId;
  }

  // When a prop has just started, the cross-hair is large at first and shrinks.
  Line makeLine(const SeatRecord& ownSeat, bool isSameProp) {
    const bool isFuryActive = ownSeat.runningPropId == KelporaDef::Prop_Violent;
    auto dots = make<Sprite>("game/cannon/aimAtPoint.png");
    dots->setTiled(true);
    dots->setAnchorPoint({0, 0.5f});
    auto crossHair =
        make<Sprite>(isFuryActive ? "game/cannon/redCrossHairs.png" : "game/cannon/crossHairs.png");
    crossHair->setScale(isSameProp ? 1 : 10);
    if (!isSameProp) crossHair->runAction(scaleTo(0.5, 1));
    crossHair->runAction(repeatForever(rotateBy(3, 360)));
    addChild(dots);
    addChild(crossHair, 1);
    if (lines_.empty()) sounds().playEffect("LockEffect");
    return {dots, crossHair};
  }

  void placeLine(const Line& line, int seatNumber, Vec2 to) const {
    constexpr float kLineWidth = 16;
    const Vec2 from = room_.fieldView.gunCenter(seatNumber);
    line.dots->setPosition(from);
    line.dots->setContentSize({from.distance(to), kLineWidth});
    line.dots->setRotation(-room_.fieldView.gunAngle(seatNumber, to));
    line.crossHair->setPosition(to);
  }

  Room& room_;
  int shownPropId_ = 0;            // the prop of these lines
  std::map<int64_t, Line> lines_;  // by the id of the fish
};
REGISTER_ROOM_PART(LockLines, RoomLayer::Bullets);

}  // namespace
