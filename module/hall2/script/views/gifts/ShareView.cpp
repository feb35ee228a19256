// Shares the game: sends a picture to a friend, or a link to all.
#include "module/hall2/script/component/Contacts.h"
#include "module/hall2/script/component/kit.h"
#include "module/sdk/util/VQInterface.h"

namespace {

constexpr auto kSharedPicture = "public/assets/share001.jpg";

class ShareView : public ViewBase {
 public:
  ShareView() : ViewBase("hall2/res/share/ShareView.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap();
    const auto onShared = [this] {
      cmd("share_task");
      removeSelf();
    };
    click("Button_wx", SoundCue::Open,
          [this, onShared] { vqInterface().shareImage("Wechat", kSharedPicture, this, onShared); });
    click("Button_pyq", SoundCue::Open, [this, onShared] { shareGame(this, onShared); });
  }
};

}  // namespace

REGISTER_VIEW(ShareView);
