/*
 * Starts the reward shows as children of this node and finds running ones by their type. Each show
 * owns its Winnings, so removing the children when the room is cleared also ends those. Bounties
 * take a longer path: the winnings are created at once, but wait in an action until the box comes
 * out of the board.
 */
#include "module/kelpora/script/animations/WinAnimations.h"

#include "engine/action/Actions.h"
#include "module/kelpora/script/animations/CannonGift.h"
#include "module/kelpora/script/animations/GoodsBox.h"
#include "module/kelpora/script/animations/LevelUp.h"
#include "module/kelpora/script/effects/Effects.h"

REGISTER_ROOM_PART(WinAnimations, RoomLayer::Front);

namespace {

// Looks at direct children only and returns the first of this type, or null.
template <class Show>
Show* running(const Node& shows) {
  for (const auto& child : shows.getChildren())
    if (auto* show = dynamic_cast<Show*>(child.get())) return show;
  return nullptr;
}

// Removes the board when this node is deleted.
class BoardsEnd : public Node {
 public:
  // The removal sits in the destructor, so the board goes both after the normal wait and when a
  // cleared room deletes this node early. The weak pointer covers a board that has gone before.
  explicit BoardsEnd(Node& board) : board_(&board) {}
  ~BoardsEnd() override {
    if (board_) board_->removeFromParent();
  }

 private:
  Weak<Node> board_;
};

}  // namespace

WinAnimations::WinAnimations(Room& room) : room_(room) {
  setPosition(0, room.fieldView.shift());
  room.cleared.connect(this, [this] {
    stopAllActions();
    removeAllChildren();
  });
}

// --- Rewards of the local player ---

// If the same animation is already running, a second reward is given without one.

void WinAnimations::levelUp(Winnings won, int level) {
  if (running<LevelUp>(*this)) return won.fall(FieldView::kMiddle);
  addChild(make<LevelUp>(std::move(won), level)).setPosition(FieldView::kMiddle);
}

void WinAnimations::closeLevelUp() {
  if (auto* show = running<LevelUp>(*this)) show->close();
}

void WinAnimations::openGift(Winnings won, std::function<void()> then) {
  // No animation will report its end here, so then() is called at once. It must not be empty.
  if (running<CannonGift>(*this)) return won.fall(FieldView::kMiddle), then();
  addChild(make<CannonGift>(std::move(won), std::move(then))).setPosition(FieldView::kMiddle);
}

bool WinAnimations::isGiftOpen() const {
  const auto* gift = running<CannonGift>(*this);
  return gift && gift->isOpen;
}

// --- Tasks ---

void WinAnimations::endBounty(Node& board, int winner, const Value& items) {
  constexpr double kPanel = 3, kBoxComes = 0.2;
  const SeatRecord* own = room_.ownSeat();
  // Without an own seat, or without a winner, the lost panel is shown.
  showEffect(own && own->seat == winner ? "bountyWon" : "bountyLost", *this,
             FieldView::kMiddle + Vec2{0, 20});
  if (winner < 0) return board.removeFromParent();

  SeatRecord* seat = room_.seat(winner);
  // Winnings can be moved but not copied; the shared pointer keeps the lambda below copyable. If
  // the winner has no seat, there is no box, but the board is still removed.
  auto won = seat ? std::make_shared<Winnings>(room_, *seat, items) : nullptr;
  const Vec2 from = convertToNodeSpace(board.getCascadeBoundingBox().center());
  const auto boxComes = [this, won, from] {
    if (won) addChild(make<GoodsBox>(room_, std::move(*won), from));
  };
  // The box is added after 3.2 s, just before removeSelf() deletes this node and with it the
  // board.
  addChild(make<BoardsEnd>(board))
      .runAction(sequence(wait(kPanel + kBoxComes), call(boxComes), removeSelf()));
}

void WinAnimations::endTask(Winnings won, Vec2 from, bool inBox) {
  if (!inBox) return won.fall({from.x, 400});
  addChild(make<GoodsBox>(room_, std::move(won), from));
}
