/*
 * Shows a prompt that counts down each second, and declines for the player when the time is up.
 */
#include "module/game/others/NewMatchDialog.h"

#include "engine/ui/Control.h"

NewMatchDialog::NewMatchDialog(std::string matchName, std::function<void()> onAccepted,
                               std::function<void()> onDeclined, int countdownSeconds)
    : AlertDialog("新比赛开始了", {}, {.backKey = true, .backKeyClose = false}),
      matchName_(matchName.empty() ? "新比赛" : std::move(matchName)),
      onDeclined_(std::move(onDeclined)),
      secondsLeft_(countdownSeconds + 1) {
  setCanceledOnTouchOutside(false);
  setButton1("否", onDeclined_);
  setButton2("是", std::move(onAccepted));
  // Fills the prompt at once and uses up the 1 added to secondsLeft_, so the display starts at
  // countdownSeconds.
  tick();
  schedule([this] { tick(); }, 1);
}

void NewMatchDialog::tick() {
  if (--secondsLeft_ > 0)
    return setPrompt(matchName_ + "开始了，是否进入？(" + std::to_string(secondsLeft_) + ")");
  // Keeps the dialog and its onDeclined_ alive if dismiss() drops the last other reference.
  const Ref<Node> self(this);
  dismiss();
  callIfSet(onDeclined_);
}
