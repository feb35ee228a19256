// Shares the game: sends a picture to a friend, or a link to all.
#include "module/hall2/script/kit.h"
#include "module/hall2/script/utils/Contacts.h"
#include "module/sdk/util/VQInterface.h"

namespace {

constexpr auto kSharedPicture = "public/assets/share001.jpg";

class ShareView : public ViewBase {
 public:
  ShareView() : ViewBase("hall2/res/share/ShareView.csb") {}

 protected:
  void onCreate() override {
    closeByMask();
    const auto shared = [this] {
      cmd("share_task");
      removeSelf();
    };
    click("Button_wx", SoundCue::Open,
          [this, shared] { vqInterface().shareImage("Wechat", kSharedPicture, this, shared); });
    click("Button_pyq", SoundCue::Open, [this, shared] { shareGame(this, shared); });
  }
};

}  // namespace

REGISTER_VIEW(ShareView);
