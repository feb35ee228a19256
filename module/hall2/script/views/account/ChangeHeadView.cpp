// Chooses the player's avatar: one of fourteen pictures, and one of the frames that he owns.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"

namespace {

constexpr int kAvatarCount = 14;

class ChangeHeadView : public ViewBase {
 public:
  ChangeHeadView() : ViewBase("hall2/res/Personal/Change_Head.csb") {}

 protected:
  void onCreate() override {
    setTabs({"Button_head", "Button_frame"}, [this](size_t tab) {
      part<ListView>("ListView_1").jumpToPercent(0);
      tab == 0 ? showAvatars() : showFrames();
    });
  }

 private:
  void showAvatars() {
    Value avatars = Value::list();
    for (int avatar = 0; avatar < kAvatarCount; ++avatar) avatars.push(avatar);
    const int64_t currentAvatar =
        std::min<int64_t>(data().player.grow(Grow::PLAYER_LOGO), kAvatarCount - 1);
    fillGrid("ListView_1", "Panel_item", avatars, [=, this](const Row& row, const Value& avatar) {
      row.setPicture("Image_icon", get_head_img(int(avatar.toInt())));
      row.setChosen(avatar == currentAvatar);
      row.click([=, this, id = avatar.toInt()] {
        if (id != currentAvatar)
          ask(*this, "player_logo_update", {{"logoId", id}},
              [this](const Value&) { removeSelf(); });
      });
    });
  }

  // All players have the frame of their VIP level. Its number is 0.
  void showFrames() {
    Value frames = Value::list({0});
    for (const int frame : kHeadFrames) frames.push(frame);
    const int64_t currentFrame = data().player.grow(Grow::FrameType);
    fillGrid("ListView_1", "Panel_item", frames, [=, this](const Row& row, const Value& frame) {
      const int id = int(frame.toInt());
      const int64_t secondsLeft = id ? ShopData::getItemLastTime(id) : int64_t(ShopData::Permanent);
      const bool isOwned = !id || ShopData::hasItem(id);
      row.setPicture("Image_icon", changeFrame(id, data().player.getMemberInfo().level));
      row.setText("Text_name", !isOwned ? "未拥有"
                               : secondsLeft == ShopData::Permanent
                                   ? "永久"
                                   : timeText(secondsLeft, TimeStyle::Hours));
      row.setChosen(id == currentFrame);
      row.click(SoundCue::Open, [=, this] {
        if (!isOwned) return newTip("未拥有", 2);
        if (id != currentFrame) equipFrame(id);
      });
    });
  }

  void equipFrame(int frameId) {
    ask(*this, "fish_switch_head_frame_type", {{"headFrameType", frameId}}, [this](const Value&) {
      newTip("头像框更换成功", 2);
      removeSelf();
    });
  }
};

}  // namespace

REGISTER_VIEW(ChangeHeadView);
