/*
 * Shows what happens in front of the room: one effect in the middle, and the level-ups, gifts and
 * boxes with rewards. The children of this node act as a queue, since a LevelUp runs only while it
 * is the only child. In the middle, middleEffect_ and middleImportance_ decide whether a new
 * effect is shown, replaces the present one or is refused. showWinInMiddle() adds a limited wait
 * for refused wins.
 */
#include "module/kelpora/script/wins/WinAnimations.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/wins/CannonGift.h"
#include "module/kelpora/script/wins/GoodsBox.h"
#include "module/kelpora/script/wins/LevelUp.h"

REGISTER_ROOM_PART(WinAnimations, RoomLayer::Front);

namespace {

template <class Animation>
Animation* findRunning(const Node& parent) {
  // A LevelUp that still waits for its turn is found too, since it is already a child.
  for (const auto& child : parent.getChildren())
    if (auto* animation = dynamic_cast<Animation*>(child.get())) return animation;
  return nullptr;
}

// Removes the board when this node is deleted.
class BoardRemover : public Node {
 public:
  explicit BoardRemover(Node& board) : board_(&board) {}
  // Also runs if `cleared` removes this node early, so the board goes in that case too. The weak
  // pointer is null if the board has gone first.
  ~BoardRemover() override {
    if (board_) board_->removeFromParent();
  }

 private:
  Weak<Node> board_;
};

}  // namespace

WinAnimations::WinAnimations(Room& room) : room_(room) {
  setPosition(0, room.fieldView.fieldNodeY());
  room.cleared.connect(this, [this] {
    // Drops wins that showWinInMiddle() has delayed, which would otherwise appear after the room
    // was cleared.
    stopAllActions();
    removeAllChildren();
  });
}

bool WinAnimations::coversRoom() const {
  // A minor effect alone does not count. Any other child does, even a node that only waits in
  // showWinInMiddle().
  const Node* minorEffect = middleImportance_ == Importance::Minor ? middleEffect_.get() : nullptr;
  return std::ranges::any_of(getChildren(),
                             [=](const auto& child) { return child.get() != minorEffect; });
}

Node* WinAnimations::showInMiddle(Importance importance, std::string_view effectName, Vec2 offset) {
  const auto isShown = [](const auto& child) { return !child->getChildren().empty(); };
  // A minor effect needs an empty middle and no other child with content. Others give way only to
  // a more important one, so one of equal importance replaces the present one.
  const bool isOccupied = importance == Importance::Minor
                              ? middleEffect_ || std::ranges::any_of(getChildren(), isShown)
                              : middleEffect_ && importance < middleImportance_;
  if (isOccupied) return nullptr;
  if (middleEffect_) middleEffect_->removeFromParent();
  Node& effect = showEffect(effectName, *this, FieldView::kMiddle + offset);
  // freePlatePosition() recognizes the strip for special fish by this name.
  effect.setName(effectName);
  middleEffect_ = &effect;
  middleImportance_ = importance;
  return &effect;
}

void WinAnimations::showWinInMiddle(Importance importance, std::string_view effectName, Vec2 offset,
                                    double delay, std::function<void(Node& effect)> fill) {
  constexpr double kMaxWaitSeconds = 5;
  // `name` is a string of its own, since the text behind `effectName` may be gone after the delay.
  const auto tryToShow = [=, this, name = std::string(effectName)] {
    // showInMiddle() would let a second boss panel replace the first, so this case is refused here
    // and the second one waits.
    const bool isAnotherBossShown =
        middleEffect_ && importance == Importance::BossWin && middleImportance_ == importance;
    Node* effect = isAnotherBossShown ? nullptr : showInMiddle(importance, name, offset);
    if (effect) fill(*effect);
    return effect != nullptr;
  };
  performWithDelay(
      [this, importance, tryToShow] {
        if (tryToShow()) return;
        // While this node exists, no LevelUp begins. Its z lets it react in the frame in which the
        // effect ends, and before less important wins.
        constexpr int kHighestZ = 100;
        Node& waitingNode = addChild(make<Node>(), kHighestZ - int(importance));
        waitingNode.scheduleUpdate(
            [=, this, &waitingNode, secondsLeft = kMaxWaitSeconds](double seconds) mutable {
              // While it waits, a win takes only an empty middle. After 5 s without one, it is
              // dropped.
              if ((!middleEffect_ && tryToShow()) || (secondsLeft -= seconds) < 0)
                waitingNode.removeFromParent();
            });
      },
      delay);
}

// --- Rewards of the local player ---

// If the same animation is already running, a second reward is given without one.

void WinAnimations::showLevelUp(Winnings winnings, int level) {
  if (auto* animation = findRunning<LevelUp>(*this)) {
    // The title shows the new number if it has not appeared yet. Only the new winnings are sent
    // off here; the animation keeps its own.
    animation->level = level;
    return winnings.flyToWinner(FieldView::kMiddle);
  }
  addChild(make<LevelUp>(std::move(winnings), level)).setPosition(FieldView::kMiddle);
}

void WinAnimations::closeLevelUp() {
  if (auto* animation = findRunning<LevelUp>(*this)) animation->close();
}

void WinAnimations::showCannonGift(Winnings winnings, std::function<void()> barUnblocked,
                                   std::function<void(const Value& items)> listClosed) {
  // No new gift takes over the callbacks, so barUnblocked is called here and listClosed is
  // dropped.
  if (findRunning<CannonGift>(*this))
    return winnings.flyToWinner(FieldView::kMiddle), barUnblocked();
  addChild(make<CannonGift>(std::move(winnings), std::move(barUnblocked), std::move(listClosed)))
      .setPosition(FieldView::kMiddle);
}

bool WinAnimations::blocksUnlockBar() const {
  const auto* gift = findRunning<CannonGift>(*this);
  return gift && gift->blocksUnlockBar;
}

// --- Tasks ---

void WinAnimations::endBounty(Node& board, int winnerSeatNumber, const Value& items) {
  constexpr double kBoardSeconds = 3, kBoxDelaySeconds = 0.2;
  const SeatRecord* ownSeat = room_.ownSeat();
  if (ownSeat && ownSeat->seatNumber == winnerSeatNumber)
    showWinInMiddle(Importance::BigWin, "bountyWon", {0, 20}, 0, [](Node&) {});
  else
    showInMiddle(Importance::BigWin, "bountyLost", {0, 20});
  if (winnerSeatNumber < 0) return board.removeFromParent();

  SeatRecord* winnerSeat = room_.seat(winnerSeatNumber);
  // Made now, since the winner may have left the seat in the 3.2 s before the box. With an empty
  // seat there is no box, but the board still goes.
  auto winnings = winnerSeat ? std::make_shared<Winnings>(room_, *winnerSeat, items) : nullptr;
  // The players' places are also parts of the board, but are next to their guns.
  const Node* panel = board.findChild("Panel_board");
  const Vec2 boardMiddle =
      convertToNodeSpace((panel ? *panel : board).getCascadeBoundingBox().center());
  const auto showBox = [this, winnings, boardMiddle] {
    if (winnings) addChild(make<GoodsBox>(room_, std::move(*winnings), boardMiddle));
  };
  // The box is added before this node removes itself and, through its destructor, the board.
  addChild(make<BoardRemover>(board))
      .runAction(sequence(wait(kBoardSeconds + kBoxDelaySeconds), call(showBox), removeSelf()));
}

void WinAnimations::showTaskReward(Winnings winnings, Vec2 from, bool isInBox) {
  if (!isInBox) return winnings.flyToWinner({from.x, 400});
  addChild(make<GoodsBox>(room_, std::move(winnings), from));
}
