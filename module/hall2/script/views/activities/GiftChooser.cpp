/*
 * Opens a popup with one item and runs the caller's action only if the player presses the confirm
 * button; cancelling or tapping the mask just closes it.
 */
#include "module/hall2/script/views/activities/GiftChooser.h"

#include "module/hall2/script/component/kit.h"

namespace {

class popSelGiftView : public ViewBase {
 public:
  popSelGiftView() : ViewBase("hall2/res/Activity/GiftChooser.csb") {}

  Signal<> confirmed;

 protected:
  void onCreate() override {
    closeBy("Button_cancel");
    closeOnMaskTap(SoundCue::Close);
    fillPanel("Panel_items", "Panel_item", itemsOf(arguments()), showItem);
    click("Button_sure", SoundCue::Open, [this] {
      // The signal belongs to this view, so it fires before the view removes itself.
      confirmed();
      removeSelf();
    });
  }
};

}  // namespace

REGISTER_VIEW(popSelGiftView);

void askToConfirmGift(const Object& page, std::string_view windowName, const Value& extraItem,
                      std::function<void()> onConfirm) {
  // If the opened window isn't a popSelGiftView, the cast gives null and onConfirm is never
  // connected.
  if (auto* popup = dynamic_cast<popSelGiftView*>(hall().open(windowName, extraItem)))
    popup->confirmed.connect(&page, std::move(onConfirm));
}
