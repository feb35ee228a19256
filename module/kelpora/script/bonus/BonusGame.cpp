#include "module/kelpora/script/bonus/BonusGame.h"

#include <ranges>

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/draw/Label.h"
#include "engine/scene/Director.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/room/IsCovered.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr int kWaiting = 7411;  // the tag of the countdown

void signPlay(std::string_view sign, const std::shared_ptr<BonusPrize>& win) {
  constexpr float kBeforeGun = 180;
  Room* room = Room::current();
  if (!room) return;
  showEffect(sign, *room->part<Coins>(), room->fieldView.inFrontOf(win->seat, kBeforeGun),
             [win] { win->settle(); });
}

}  // namespace

void startBonusGame(std::string_view popup, std::string_view sign, const Value& record,
                    const std::shared_ptr<BonusPrize>& win, IfGameOpen second) {
  if (!win->isOwn) return signPlay(sign, win);
  ViewBase* open = findPopup(popup);
  if (open && second == IfGameOpen::Waits) {
    open->closed.connect(open->getParent(), [=, popup = std::string(popup)] {
      startBonusGame(popup, "", record, win, IfGameOpen::Waits);
    });
    return;
  }
  if (auto* play = dynamic_cast<BonusGame*>(showPopup(popup, record))) return play->start(win);
  win->settle();
}

bool isBonusGameInFront() {
  const Scene* scene = director().getRunningScene();
  if (!scene) return false;
  const auto layers = scene->getChildren();
  for (const auto& layer : std::views::reverse(layers))
    if (layer->isVisible() && dynamic_cast<const ViewBase*>(layer.get()))
      return dynamic_cast<const BonusGame*>(layer.get());
  return false;
}

void BonusGame::start(std::shared_ptr<BonusPrize> win) {
  win_ = std::move(win);
  bool runs = false;
  guarded([&] { runs = begin(); });
  if (!runs) removeSelf();
}

void BonusGame::removeSelf() {
  const Ref<Node> still(this);
  if (win_) win_->settle();
  ViewBase::removeSelf();
}

void BonusGame::waitForPlayer(int seconds, std::string_view label, std::string format,
                              std::function<void()> next, Clock clock) {
  constexpr double kBeat = 0.5;
  stopActionByTag(kWaiting);
  next_ = std::move(next);
  auto* text = label.empty() ? nullptr : &part<Label>(label);
  label_ = text;
  const auto write = [text, format = std::move(format)](int64_t left) {
    if (text) text->setText(replaceAll(format, "{}", std::to_string(left)));
  };
  if (text) text->setVisible(true);
  write(seconds);
  const auto second = [clock, beats = 0]() mutable {
    return clock == Clock::Server ? VQTimeUtil::getCurrentServerTime() / 1000 : beats++ / 2;
  };
  const auto tick = [=, this, clockNow = second, before = int64_t(-1),
                     left = int64_t(seconds)]() mutable {
    constexpr int kLongest = 30;     // s for which windows can stop the countdown
    const int64_t now = clockNow();  // only once per call: the plain clock counts its calls
    const int64_t passed = before < 0 ? 0 : now - before;
    const bool waits = isCovered(*this) && (covered_ += passed) <= kLongest;
    if (!waits) left -= passed;
    before = now;
    left > 0 ? write(left) : endWait();
  };
  runAction(repeatForever(sequence(call(tick), wait(kBeat))), kWaiting);
}

void BonusGame::endWait() {
  stopActionByTag(kWaiting);
  if (Node* label = std::exchange(label_, nullptr)) label->setVisible(false);
  if (const auto next = std::exchange(next_, nullptr)) next();
}

Row BonusGame::addCopy(std::string_view holder, std::string_view look, size_t number) const {
  Node& copy = part(holder).addChild(part(look).clone());
  copy.setName("");  // so that the name still finds only the hidden node
  copy.setVisible(true);
  return {copy, number};
}
