// Shows which fish the player's gun is locked to: a dotted line leads to each, with a cross-hair on
// the fish.
#include <map>

#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

namespace {

// In every frame follow() builds lines_ anew from the fish that are locked now. Lines of fish that
// were locked before move over, new ones are made, and whatever remains in the old map is removed
// from the scene.
class LockLines : public Node {
 public:
  explicit LockLines(Room& room) : room_(room) {
    scheduleUpdate([this](double) { follow(); });
  }

 private:
  struct Line {
    Ref<Sprite> dots, cross;
  };

  void follow() {
    const SeatRecord* ownSeat = room_.ownSeat();
    const int previousProp = std::exchange(prop_, ownSeat ? ownSeat->runningProp : 0);
    const bool isSameProp = prop_ == previousProp;
    std::map<int64_t, Line> previousLines = std::exchange(lines_, {});
    for (const auto& [id, fish] : room_.part<FishField>()->all())
      if (ownSeat && fish->isLocked) {
        // A changed prop makes every line anew, so that the cross-hair gets the picture and the
        // shrinking start that suit it. Otherwise extract() takes the line out of previousLines,
        // which leaves there only the lines to remove.
        Line& line = lines_[id] = isSameProp && previousLines.contains(id)
                                      ? previousLines.extract(id).mapped()
                                      : makeLine(*ownSeat, isSameProp);
        aim(line, ownSeat->seat, fish->aimPoint());
      }
    for (const auto& [id, line] : previousLines)
      for (const Ref<Sprite>& sprite : {line.dots, line.cross}) sprite->removeFromParent();
  }

  // When a prop has just started, the cross-hair is large at first and shrinks.
  Line makeLine(const SeatRecord& ownSeat, bool isSameProp) {
    const bool inFury = ownSeat.runningProp == KelporaDef::Prop_Violent;
    auto dots = make<Sprite>("game/cannon/aimAtPoint.png");
    dots->setTiled(true);
    // With the anchor at the middle of the left end, the strip starts at the gun and turns around
    // it.
    dots->setAnchorPoint({0, 0.5f});
    auto cross =
        make<Sprite>(inFury ? "game/cannon/redCrossHairs.png" : "game/cannon/crossHairs.png");
    cross->setScale(isSameProp ? 1 : 10);
    if (!isSameProp) cross->runAction(scaleTo(0.5, 1));
    cross->runAction(repeatForever(rotateBy(3, 360)));
    addChild(dots);
    addChild(cross, 1);
    // The assignment in follow() evaluates its right side before lines_[id] inserts an entry, so
    // the map is still empty for the first line of a frame. Several fish locked at once therefore
    // make one sound.
    if (lines_.empty()) sounds().playEffect("LockEffect");
    return {dots, cross};
  }

  void aim(const Line& line, int seat, Vec2 to) const {
    constexpr float kWidth = 16;
    const Vec2 from = room_.fieldView.center(seat);
    line.dots->setPosition(from);
    line.dots->setContentSize({from.distance(to), kWidth});
    line.dots->setRotation(-room_.fieldView.gunAngle(seat, to));
    line.cross->setPosition(to);
  }

  Room& room_;
  int prop_ = 0;
  std::map<int64_t, Line> lines_;  // by fish
};
REGISTER_ROOM_PART(LockLines, RoomLayer::Bullets);

}  // namespace
