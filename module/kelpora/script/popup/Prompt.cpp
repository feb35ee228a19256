/*
 * Turns a function that returns a Prompt into a registered popup. The function runs at each
 * opening, so text and action can depend on the opener's argument.
 */
#include "module/kelpora/script/popup/Prompt.h"

#include "module/kelpora/script/popup/PopupManager.h"

namespace {

class PromptView : public ViewBase {
 public:
  using Say = std::function<Prompt(const Value&)>;
  explicit PromptView(Say say) : ViewBase("kelpora/res/popup/Prompt.csb"), say_(std::move(say)) {}

 private:
  void onCreate() override {
    const Prompt prompt = say_(arguments());
    setText("Text_desc", prompt.text);
    // The action is copied, because `prompt` ends with this method.
    click("Button_confirm", [this, act = prompt.confirm] {
      removeSelf();
      if (act) act();
    });
    pressOnEnter("Button_confirm");
    closeBy("Button_cancel");
    if (prompt.closesByMask) closeByMask();
    if (prompt.canRefuse) return;
    setShown("Button_cancel", false);
    auto& confirm = part("Button_confirm");
    // Centres the button left alone: 300 in a parent 600 wide.
    confirm.setPositionX(confirm.getParent()->getContentSize().width / 2);
  }

  const Say say_;
};

}  // namespace

bool addPrompt(std::string_view key, std::function<Prompt(const Value& param)> say) {
  // Copied for each view, so the key can be opened again.
  return addPopup(key, [say = std::move(say)] { return Ref<ViewBase>(make<PromptView>(say)); });
}
