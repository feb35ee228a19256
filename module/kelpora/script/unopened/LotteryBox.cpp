#include "module/kelpora/script/unopened/LotteryBox.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/views/SelectView.h"

namespace {

constexpr const char* kArt = "game/animation/goldfishking/stacklottery/";
constexpr Size kSize{260, 70};
constexpr float kLeft = 34.5f, kTop = 225.5f, kHeight = 56, kStep = 191 / 9.f;

Ref<Node> newCard(int kind) {
  auto card = make<Node>();
  card->addChild(make<Sprite>(kArt + std::string("yuban_back.png")), 0, "back");
  Node& front = card->addChild(make<Sprite>(kArt + std::string("yuban_front.png")), 0, "front");
  front.setVisible(false);
  Node& fish = front.addChild(make<Node>());
  fish.setPosition(front.getContentSize().width / 2, front.getContentSize().height / 2);
  showFish(fish, kind, {60, 40});
  return card;
}

}  // namespace

LotteryBox::LotteryBox() {
  setContentSize(kSize);
  setAnchorPoint({0.5f, 0.5f});
  schedule([this] { deal(); }, 0.1);
}

void LotteryBox::pushCard(std::vector<int> kinds) {
  if (!kinds.empty()) waiting_.push_back(std::move(kinds));
}

// A batch falls in as a single card, then spreads out and joins the others.
void LotteryBox::deal() {
  constexpr double kDrop = 0.1, kFan = 0.05;
  constexpr float kAbove = 97;
  if (isDealing_ || waiting_.empty()) return;
  isDealing_ = true;
  const std::vector<int> batch = std::move(waiting_.front());
  waiting_.pop_front();
  Node& back = addChild(newCard(0));
  back.setPosition(kLeft, kAbove);
  back.runAction(sequence(moveTo(kDrop, {kLeft, kHeight}), ::removeSelf()));
  performWithDelay(
      [this, batch] {
        for (size_t i = 0; i < batch.size(); ++i) {
          Node& card = addChild(newCard(batch[i]), nextZ_--);
          card.setPosition(kLeft, kHeight);
          const float x = kLeft + kStep * float(batch.size() - 1 - i);
          card.runAction(moveTo(kFan, {std::min(x, kTop), kHeight}));
          cards_.push_back({Ref<Node>(&card)});
        }
        performWithDelay(
            [this] {
              isDealing_ = false;
              align();
            },
            kFan);
      },
      kDrop);
}

// Cards after the tenth wait on a pile at the left end.
void LotteryBox::align() {
  constexpr double kMove = 0.3;
  for (size_t i = 0; i < cards_.size(); ++i) {
    if (cards_[i].pulled) continue;
    const float x = std::max(kLeft, kTop - kStep * float(i));
    cards_[i].node->runAction(moveTo(kMove, {x, kHeight - (cards_[i].turned ? 8.f : 0.f)}));
  }
  sounds().playEffect("cardMove");
  performWithDelay([this] { turnTop(); }, kMove);
}

void LotteryBox::turnTop() {
  constexpr double kHalf = 0.2, kLower = 0.3;
  if (cards_.empty() || std::exchange(cards_.front().turned, true)) return;
  Node& card = *cards_.front().node;
  card.child("back").runAction(sequence(turnOver(kHalf, 0, -90), hide()));
  card.child("front").runAction(sequence(wait(kHalf), show(), turnOver(kHalf, 90, -90)));
  card.runAction(sequence(wait(2 * kHalf), moveBy(kLower, {0, -8})));
  sounds().playEffect("turnCard");
}

void LotteryBox::pullDownTopCard() {
  if (cards_.empty() || std::exchange(cards_.front().pulled, true)) return;
  cards_.front().node->runAction(moveBy(0.1, {0, -10}));
}

void LotteryBox::recycleTopCard() {
  constexpr double kThrow = 0.1;
  if (cards_.empty() || std::exchange(cards_.front().thrown, true)) return;
  sounds().playEffect("recycleCard");
  cards_.front().node->runAction(moveBy(kThrow, {0, 140}));
  performWithDelay(
      [this] {
        cards_.front().node->removeFromParent();
        cards_.pop_front();
        align();
      },
      kThrow);
}
