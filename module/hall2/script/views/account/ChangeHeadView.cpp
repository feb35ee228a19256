// Chooses the player's avatar: one of fourteen pictures, and one of the frames that he owns.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"

namespace {

// Both tabs refill the same grid, one with pictures and one with frames, and mark the choice that
// the player's counts hold. A tap on another picture, or on another frame that he has, goes to the
// server, and the window closes only in the handler of the reply. Nothing is changed locally, so a
// refused request leaves the old choice marked.
constexpr int kAvatarCount = 14;

class ChangeHeadView : public ViewBase {
 public:
  ChangeHeadView() : ViewBase("hall2/res/Personal/Change_Head.csb") {}

 protected:
  void onCreate() override {
    setTabs({"Button_head", "Button_frame"}, [this](size_t tab) {
      // The tabs share this list, so without the jump a new tab would keep the scroll position of
      // the one before.
      part<ListView>("ListView_1").jumpToPercent(0);
      tab == 0 ? showAvatars() : showFrames();
    });
  }

 private:
  void showAvatars() {
    Value avatarIds = Value::list();
    for (int avatarId = 0; avatarId < kAvatarCount; ++avatarId) avatarIds.push(avatarId);
    // A stored number above the last picture is marked as the last one: 20 becomes 13. A tap on
    // picture 13 then counts as no change.
    const int64_t currentAvatarId =
        std::min<int64_t>(data().player.count(Grow::PLAYER_LOGO), kAvatarCount - 1);
    fillGrid("ListView_1", "Panel_item", avatarIds, [=, this](const Row& row, const Value& avatar) {
      row.setPicture("Image_icon", get_head_img(int(avatar.toInt())));
      row.setChosen(avatar == currentAvatarId);
      row.click([=, this, avatarId = avatar.toInt()] {
        if (avatarId != currentAvatarId)
          askServer(*this, "player_logo_update", {{"logoId", avatarId}},
                    [this](const Value&) { removeSelf(); });
      });
    });
  }

  // All players have the frame of their VIP level. Its number is 0.
  void showFrames() {
    Value frameIds = Value::list({0});
    for (const int frame : kHeadFrames) frameIds.push(frame);
    const int64_t currentFrameId = data().player.count(Grow::FrameType);
    fillGrid("ListView_1", "Panel_item", frameIds, [=, this](const Row& row, const Value& frame) {
      const int frameId = int(frame.toInt());
      // Frame 0 is no shop item, so its time and ownership are set here and not looked up.
      const int64_t secondsLeft =
          frameId ? ShopData::getItemLastTime(frameId) : int64_t(ShopData::Permanent);
      const bool isOwned = !frameId || ShopData::hasItem(frameId);
      row.setPicture("Image_icon", changeFrame(frameId, data().player.getMemberInfo().level));
      row.setText("Text_name", !isOwned ? "未拥有"
                               : secondsLeft == ShopData::Permanent
                                   ? "永久"
                                   : timeText(secondsLeft, TimeStyle::Hours));
      row.setChosen(frameId == currentFrameId);
      row.click(SoundCue::Open, [=, this] {
        if (!isOwned) return newTip("未拥有", 2);
        if (frameId != currentFrameId) equipFrame(frameId);
      });
    });
  }

  void equipFrame(int frameId) {
    askServer(*this, "fish_switch_head_frame_type", {{"headFrameType", frameId}},
              [this](const Value&) {
                newTip("头像框更换成功", 2);
                removeSelf();
              });
  }
};

}  // namespace

REGISTER_VIEW(ChangeHeadView);
