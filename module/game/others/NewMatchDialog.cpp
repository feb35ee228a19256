#include "module/game/others/NewMatchDialog.h"

#include "engine/ui/Control.h"

NewMatchDialog::NewMatchDialog(std::string name, std::function<void()> go,
                               std::function<void()> stay, int seconds)
    : AlertDialog("新比赛开始了", {}, {.backKey = true, .backKeyClose = false}),
      name_(name.empty() ? "新比赛" : std::move(name)),
      stay_(std::move(stay)),
      secondsLeft_(seconds + 1) {
  setCanceledOnTouchOutside(false);
  setButton1("否", stay_);
  setButton2("是", std::move(go));
  tick();
  schedule([this] { tick(); }, 1);
}

void NewMatchDialog::tick() {
  if (--secondsLeft_ > 0)
    return setPrompt(name_ + "开始了，是否进入？(" + std::to_string(secondsLeft_) + ")");
  const Ref<Node> self(this);
  dismiss();
  callIfSet(stay_);
}
