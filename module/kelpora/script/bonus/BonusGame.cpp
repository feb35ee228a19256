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

constexpr int kCountdownTag = 7411;

void showSign(std::string_view sign, const std::shared_ptr<BonusPrize>& win) {
  constexpr float kGunDistance = 180;
  Room* room = Room::current();
  if (!room) return;
  showEffect(sign, *room->part<Coins>(), room->fieldView.inFrontOf(win->seat, kGunDistance),
             [win] { win->settle(); });
}

}  // namespace

void startBonusGame(std::string_view popup, std::string_view sign, const Value& record,
                    const std::shared_ptr<BonusPrize>& win, IfGameOpen ifOpen) {
  if (!win->isOwn) return showSign(sign, win);
  ViewBase* openView = findPopup(popup);
  if (openView && ifOpen == IfGameOpen::Waits) {
    openView->closed.connect(openView->getParent(), [=, popup = std::string(popup)] {
      startBonusGame(popup, "", record, win, IfGameOpen::Waits);
    });
    return;
  }
  if (auto* game = dynamic_cast<BonusGame*>(showPopup(popup, record))) return game->start(win);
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
  bool hasBegun = false;
  guarded([&] { hasBegun = begin(); });
  if (!hasBegun) removeSelf();
}

void BonusGame::removeSelf() {
  const Ref<Node> self(this);
  if (win_) win_->settle();
  ViewBase::removeSelf();
}

void BonusGame::waitForPlayer(int seconds, std::string_view label, std::string format,
                              std::function<void()> next, Clock clock) {
  constexpr double kTickSeconds = 0.5;
  stopActionByTag(kCountdownTag);
  next_ = std::move(next);
  auto* timeLabel = label.empty() ? nullptr : &part<Label>(label);
  timeLabel_ = timeLabel;
  const auto showSeconds = [timeLabel, format = std::move(format)](int64_t secondsLeft) {
    if (timeLabel) timeLabel->setText(replaceAll(format, "{}", std::to_string(secondsLeft)));
  };
  if (timeLabel) timeLabel->setVisible(true);
  showSeconds(seconds);
  const auto currentSecond = [clock, ticks = 0]() mutable {
    return clock == Clock::Server ? VQTimeUtil::getCurrentServerTime() / 1000 : ticks++ / 2;
  };
  const auto tick = [=, this, readClock = currentSecond, previous = int64_t(-1),
                     secondsLeft = int64_t(seconds)]() mutable {
    constexpr int kMaxCoveredSeconds = 30;  // for which windows can stop the countdown
    const int64_t now = readClock();        // only once per call: the plain clock counts its calls
    const int64_t elapsed = previous < 0 ? 0 : now - previous;
    const bool isPaused = isCovered(*this) && (coveredSeconds_ += elapsed) <= kMaxCoveredSeconds;
    if (!isPaused) secondsLeft -= elapsed;
    previous = now;
    secondsLeft > 0 ? showSeconds(secondsLeft) : endWait();
  };
  runAction(repeatForever(sequence(call(tick), wait(kTickSeconds))), kCountdownTag);
}

void BonusGame::endWait() {
  stopActionByTag(kCountdownTag);
  if (Node* label = std::exchange(timeLabel_, nullptr)) label->setVisible(false);
  if (const auto next = std::exchange(next_, nullptr)) next();
}

Row BonusGame::addCopy(std::string_view holder, std::string_view hiddenNode, size_t index) const {
  Node& copy = part(holder).addChild(part(hiddenNode).clone());
  copy.setName("");  // so that the name still finds only the hidden node
  copy.setVisible(true);
  return {copy, index};
}
