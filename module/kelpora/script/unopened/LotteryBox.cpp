/*
 * Deals batches of cards into a row and takes the oldest card through its draw. pushCard() only
 * queues a batch; a timer calls dealBatch(), which animates one batch at a time while isDealing_
 * is set. alignCards() then moves the cards to their places and has the front card turned over.
 * The owner calls pullDownTopCard() and later recycleTopCard(), which removes the front card and
 * aligns the rest, so that the next one is turned.
 */
#include "module/kelpora/script/unopened/LotteryBox.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

namespace {

constexpr const char* kPicturePath = "game/animation/goldfishking/stacklottery/";
constexpr Size kBoxSize{260, 70};
// The row is 191 wide, and nine steps of about 21.2 give room for ten cards.
constexpr float kLeftX = 34.5f, kRightX = 225.5f, kCardY = 56, kCardStep = 191 / 9.f;

// The card starts face down. turnTopCard() finds its two sides by the names "back" and "front".
Ref<Node> newCard(int kindId) {
  auto card = make<Node>();
  card->addChild(make<Sprite>(kPicturePath + std::string("yuban_back.png")), 0, "back");
  Node& front =
      card->addChild(make<Sprite>(kPicturePath + std::string("yuban_front.png")), 0, "front");
  front.setVisible(false);
  Node& fish = front.addChild(make<Node>());
  fish.setPosition(front.getContentSize().width / 2, front.getContentSize().height / 2);
  showFish(fish, kindId, {60, 40});
  return card;
}

}  // namespace

LotteryBox::LotteryBox() {
  setContentSize(kBoxSize);
  setAnchorPoint({0.5f, 0.5f});
  schedule([this] { dealBatch(); }, 0.1);
}

void LotteryBox::pushCard(std::vector<int> kindIds) {
  // An empty batch would drop a card that then vanishes without adding any.
  if (!kindIds.empty()) pendingBatches_.push_back(std::move(kindIds));
}

// A batch falls in as a single card, then spreads out and joins the others.
void LotteryBox::dealBatch() {
  constexpr double kDropSeconds = 0.1, kSpreadSeconds = 0.05;
  constexpr float kStartY = 97;
  if (isDealing_ || pendingBatches_.empty()) return;
  isDealing_ = true;
  const std::vector<int> batch = std::move(pendingBatches_.front());
  pendingBatches_.pop_front();
  // This card is only for the fall and removes itself. Its front stays hidden, so the kind doesn't
  // matter.
  Node& droppingCard = addChild(newCard(0));
  droppingCard.setPosition(kLeftX, kStartY);
  droppingCard.runAction(sequence(moveTo(kDropSeconds, {kLeftX, kCardY}), ::removeSelf()));
  performWithDelay(
      [this, batch] {
        for (size_t i = 0; i < batch.size(); ++i) {
          // The order counts down across batches too, so a new card lies under all earlier ones.
          Node& card = addChild(newCard(batch[i]), nextZOrder_--);
          card.setPosition(kLeftX, kCardY);
          // The first card of a batch goes furthest right: three cards land at about 76.9, 55.7
          // and 34.5. Larger batches are held at the right end.
          const float x = kLeftX + kCardStep * float(batch.size() - 1 - i);
          card.runAction(moveTo(kSpreadSeconds, {std::min(x, kRightX), kCardY}));
          cards_.push_back({Ref<Node>(&card)});
        }
        performWithDelay(
            [this] {
              isDealing_ = false;
              alignCards();
            },
            kSpreadSeconds);
      },
      kDropSeconds);
}

// Cards after the tenth wait on a pile at the left end.
void LotteryBox::alignCards() {
  constexpr double kMoveSeconds = 0.3;
  for (size_t i = 0; i < cards_.size(); ++i) {
    // A card that is pulled down keeps its place; this move would lift it again.
    if (cards_[i].isPulledDown) continue;
    const float x = std::max(kLeftX, kRightX - kCardStep * float(i));
    // Card 0 goes to 225.5 and card 1 to about 204.3. A turned card keeps the 8 units by which
    // turnTopCard() lowered it.
    cards_[i].node->runAction(moveTo(kMoveSeconds, {x, kCardY - (cards_[i].isTurned ? 8.f : 0.f)}));
  }
  sounds().playEffect("cardMove");
  performWithDelay([this] { turnTopCard(); }, kMoveSeconds);
}

void LotteryBox::turnTopCard() {
  constexpr double kHalfTurnSeconds = 0.2, kMoveDownSeconds = 0.3;
  // alignCards() runs after each batch and each removal, so the flag keeps the same card from
  // being turned twice.
  if (cards_.empty() || std::exchange(cards_.front().isTurned, true)) return;
  Node& card = *cards_.front().node;
  card.child("back").runAction(sequence(turnOver(kHalfTurnSeconds, 0, -90), hide()));
  // The front appears only when the back has turned away after 0.2 s. The card moves down after
  // both halves, at 0.4 s.
  card.child("front").runAction(
      sequence(wait(kHalfTurnSeconds), show(), turnOver(kHalfTurnSeconds, 90, -90)));
  card.runAction(sequence(wait(2 * kHalfTurnSeconds), moveBy(kMoveDownSeconds, {0, -8})));
  sounds().playEffect("turnCard");
}

void LotteryBox::pullDownTopCard() {
  if (cards_.empty() || std::exchange(cards_.front().isPulledDown, true)) return;
  cards_.front().node->runAction(moveBy(0.1, {0, -10}));
}

void LotteryBox::recycleTopCard() {
  constexpr double kThrowSeconds = 0.1;
  // The card stays in cards_ until the throw has ended. Without the flag a second call in that
  // time would also remove the next card.
  if (cards_.empty() || std::exchange(cards_.front().isThrown, true)) return;
  sounds().playEffect("recycleCard");
  cards_.front().node->runAction(moveBy(kThrowSeconds, {0, 140}));
  performWithDelay(
      [this] {
        // New cards join at the back of the deque, so the front one is still the thrown card.
        cards_.front().node->removeFromParent();
        cards_.pop_front();
        alignCards();
      },
      kThrowSeconds);
}
