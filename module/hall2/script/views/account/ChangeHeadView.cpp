// Chooses the player's avatar: one of fourteen pictures, and one of the frames that he owns.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"

namespace {

constexpr int kHeads = 14;

class ChangeHeadView : public ViewBase {
 public:
  ChangeHeadView() : ViewBase("hall2/res/Personal/Change_Head.csb") {}

 protected:
  void onCreate() override {
    tabs({"Button_head", "Button_frame"}, [this](size_t tab) {
      part<ListView>("ListView_1").jumpToPercent(0);
      tab == 0 ? showHeads() : showFrames();
    });
  }

 private:
  void showHeads() {
    Value heads = Value::list();
    for (int head = 0; head < kHeads; ++head) heads.push(head);
    const int64_t own = std::min<int64_t>(data().player.grow(Grow::PLAYER_LOGO), kHeads - 1);
    fillGrid("ListView_1", "Panel_item", heads, [=, this](const Row& row, const Value& head) {
      row.setPicture("Image_icon", get_head_img(int(head.toInt())));
      row.setChosen(head == own);
      row.click([=, this, id = head.toInt()] {
        if (id != own)
          ask(*this, "player_logo_update", {{"logoId", id}},
              [this](const Value&) { removeSelf(); });
      });
    });
  }

  // All players have the frame of their VIP level. Its number is 0.
  void showFrames() {
    Value frames = Value::list({0});
    for (const int frame : kHeadFrames) frames.push(frame);
    const int64_t own = data().player.grow(Grow::FrameType);
    fillGrid("ListView_1", "Panel_item", frames, [=, this](const Row& row, const Value& frame) {
      const int id = int(frame.toInt());
      const int64_t left = id ? ShopData::getItemLastTime(id) : int64_t(ShopData::Permanent);
      const bool isOwned = !id || ShopData::hasItem(id);
      row.setPicture("Image_icon", changeFrame(id, data().player.getMemberInfo().level));
      row.setText("Text_name", !isOwned                      ? "未拥有"
                               : left == ShopData::Permanent ? "永久"
                                                             : timeText(left, TimeStyle::Hours));
      row.setChosen(id == own);
      row.click(SoundCue::Open, [=, this] {
        if (!isOwned) return newTip("未拥有", 2);
        if (id != own) wear(id);
      });
    });
  }

  void wear(int frame) {
    ask(*this, "fish_switch_head_frame_type", {{"headFrameType", frame}}, [this](const Value&) {
      newTip("头像框更换成功", 2);
      removeSelf();
    });
  }
};

}  // namespace

REGISTER_VIEW(ChangeHeadView);
