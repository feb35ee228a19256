/*
 * Makes simple question windows out of a function that returns a Prompt. addPrompt() registers a
 * factory with the popup manager, and each opening creates a new view, which calls the function
 * with the arguments of that opening.
 */
#include "module/kelpora/script/utils/Prompt.h"

#include "module/kelpora/script/utils/PopupManager.h"

namespace {

class PromptView : public ViewBase {
 public:
  using MakePrompt = std::function<Prompt(const Value&)>;
  explicit PromptView(MakePrompt makePrompt)
      : ViewBase("kelpora/res/popup/Prompt.csb"), makePrompt_(std::move(makePrompt)) {}

 private:
  void onCreate() override {
    const Prompt prompt = makePrompt_(arguments());
    setText("Text_desc", prompt.text);
    click("Button_confirm", [this, onConfirm = prompt.onConfirm] {
      // The prompt leaves the scene first, so that onConfirm can open the next popup, even one
      // with the same key.
      removeSelf();
      if (onConfirm) onConfirm();
    });
    pressOnEnterKey("Button_confirm");
    closeBy("Button_cancel");
    if (prompt.closesByMask) closeOnMaskTap(SoundCue::Click);
    if (prompt.canRefuse) return;
    setShown("Button_cancel", false);
    auto& confirmButton = part("Button_confirm");
    // With the other button hidden, the remaining one moves to the middle of its parent.
    confirmButton.setPositionX(confirmButton.getParent()->getContentSize().width / 2);
  }

  const MakePrompt makePrompt_;
};

}  // namespace

bool addPrompt(std::string_view key, std::function<Prompt(const Value& arguments)> makePrompt) {
  return addPopup(key, [makePrompt = std::move(makePrompt)] {
    return Ref<ViewBase>(make<PromptView>(makePrompt));
  });
}
