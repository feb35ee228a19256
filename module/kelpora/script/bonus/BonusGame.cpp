/*
 * Opens the window of a bonus game, runs its countdown and pays its prize when it closes.
 * startBonusGame() shows the popup and passes the prize to start(), which stores it and lets the
 * game build itself in setUp(). The game then waits with waitForPlayer(), and endWait() continues
 * it, whether the time has run out or the player has tapped. Closing goes through removeSelf(),
 * which pays before the window goes.
 */
#include "module/kelpora/script/bonus/BonusGame.h"

#include <ranges>

#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "engine/scene/Director.h"
#include "module/kelpora/script/guides/IsCovered.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr int kCountdownTag = 7411;

void showSignThenPay(std::string_view signEffect, const std::shared_ptr<BonusPrize>& prize) {
  constexpr float kGunDistance = 180;
  Room* room = Room::current();
  if (!room) return;
  showEffect(signEffect, *room->part<Coins>(),
             room->fieldView.inFrontOf(prize->seatNumber, kGunDistance), [prize] { prize->pay(); });
}

}  // namespace

void startBonusGame(std::string_view popupKey, std::string_view signEffect, const Value& message,
                    const std::shared_ptr<BonusPrize>& prize, IfSameGameOpen ifOpen) {
  if (!prize->isOwn) return showSignThenPay(signEffect, prize);
  ViewBase* openView = findPopup(popupKey);
  if (openView && ifOpen == IfSameGameOpen::StartLater) {
    // The key is copied into a string, because a string_view could point to freed text by the time
    // the window closes. If the same game is open again by then, the new call queues up once more.
    openView->onClose.connect(openView->getParent(), [=, popupKey = std::string(popupKey)] {
      startBonusGame(popupKey, "", message, prize, IfSameGameOpen::StartLater);
    });
    return;
  }
  if (auto* game = dynamic_cast<BonusGame*>(showPopup(popupKey, message)))
    return game->start(prize);
  // The popup didn't open as a bonus game, so no removeSelf() will pay this prize later.
  prize->pay();
}

bool isBonusGameInFront() {
  const Scene* scene = director().getRunningScene();
  if (!scene) return false;
  const auto layers = scene->getChildren();
  // Goes from the last layer to the first. The first visible window found decides, and layers that
  // aren't windows are skipped.
  for (const auto& layer : std::views::reverse(layers))
    if (layer->isVisible() && dynamic_cast<const ViewBase*>(layer.get()))
      return dynamic_cast<const BonusGame*>(layer.get());
  return false;
}

void BonusGame::start(std::shared_ptr<BonusPrize> prize) {
  // Must come before setUp(): if that returns false, removeSelf() pays the stored prize.
  prize_ = std::move(prize);
  bool isSetUp = false;
  runAndReportErrors([&] { isSetUp = setUp(); });
  if (!isSetUp) removeSelf();
}

void BonusGame::removeSelf() {
  // Keeps the game alive until this method returns, even if paying or closing drops the last other
  // reference. After handOverPrize() prize_ is null, and nothing is paid here.
  const Ref<Node> self(this);
  if (prize_) prize_->pay();
  ViewBase::removeSelf();
}

void BonusGame::waitForPlayer(int seconds, std::string_view labelName, std::string textTemplate,
                              std::function<void()> afterWait, Clock clock) {
  constexpr double kTickSeconds = 0.5;
  // A new wait replaces the running one, whose callback is dropped without being called.
  stopActionByTag(kCountdownTag);
  afterWait_ = std::move(afterWait);
  auto* timeLabel = labelName.empty() ? nullptr : &part<Label>(labelName);
  timeLabel_ = timeLabel;
  const auto showSeconds = [timeLabel,
                            textTemplate = std::move(textTemplate)](int64_t secondsLeft) {
    if (timeLabel) timeLabel->setText(replaceAll(textTemplate, "{}", std::to_string(secondsLeft)));
  };
  if (timeLabel) timeLabel->setVisible(true);
  showSeconds(seconds);
  // The local clock counts half-second ticks: successive calls give 0, 0, 1, 1, 2, 2.
  const auto clockReader = [clock, ticks = 0]() mutable {
    return clock == Clock::Server ? VQTimeUtil::getCurrentServerTime() / 1000 : ticks++ / 2;
  };
  const auto tick = [=, this, readClock = clockReader, previousSecond = int64_t(-1),
                     secondsLeft = int64_t(seconds)]() mutable {
    constexpr int kMaxCoveredSeconds = 30;  // for which windows can stop the countdown
    // Only once per call: the local clock counts its calls.
    const int64_t currentSecond = readClock();
    const int64_t elapsed = previousSecond < 0 ? 0 : currentSecond - previousSecond;
    // coveredSeconds_ isn't reset between waits, so the 30 s are shared by the whole game. At 30
    // the countdown still stands; the step to 31 counts, and so do later ones.
    const bool isPaused = isCovered(*this) && (coveredSeconds_ += elapsed) <= kMaxCoveredSeconds;
    if (!isPaused) secondsLeft -= elapsed;
    previousSecond = currentSecond;
    secondsLeft > 0 ? showSeconds(secondsLeft) : endWait();
  };
  runAction(repeatForever(sequence(call(tick), wait(kTickSeconds))), kCountdownTag);
}

void BonusGame::endWait() {
  stopActionByTag(kCountdownTag);
  if (Node* label = std::exchange(timeLabel_, nullptr)) label->setVisible(false);
  // The member is emptied before the call, so the callback can start another wait, and a second
  // endWait() does nothing.
  if (const auto afterWait = std::exchange(afterWait_, nullptr)) afterWait();
}

Row BonusGame::addCopy(std::string_view holderName, std::string_view templateName,
                       size_t index) const {
  Node& copy = part(holderName).addChild(part(templateName).clone());
  copy.setName("");  // so that the name still finds only the template
  copy.setVisible(true);
  return Row(copy, index);
}
