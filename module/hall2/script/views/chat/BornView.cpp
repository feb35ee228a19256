// The strip with the server's notices, which move from right to left, one after the other. In the
// lobby it is always visible, in a room only while it has notices.
#include <algorithm>

#include "engine/action/Actions.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/utils/ChatLine.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

// More important notices come first. Equal ones are ordered by their index.
bool isMoreImportant(const Value& notice, const Value& other) {
  const int64_t level = notice["level"].toInt(), otherLevel = other["level"].toInt();
  if (level != otherLevel) return level < otherLevel;
  return notice["index"].toInt() < other["index"].toInt();
}

// Arguments: {x, y, width}, if the strip isn't at its usual place.
class BornView : public ViewBase {
 public:
  BornView() : ViewBase("hall2/res/talk/LayerBorn.csb") {}

 protected:
  void onCreate() override {
    Node& strip = part("Panel_born");
    if (arguments().has("x"))
      strip.setPosition(float(arguments()["x"].toDouble()), float(arguments()["y"].toDouble()));
    if (arguments().has("width")) {
      constexpr float kEndsWidth = 90;
      const float width = float(arguments()["width"].toDouble());
      strip.setContentSize({width, strip.getContentSize().height});
      strip.child("Image_1").setContentSize({width, strip.getContentSize().height});
      track().setContentSize({width - kEndsWidth, track().getContentSize().height});
    }
    strip.setVisible(!isInRoom());
    observe(data().chat.noticeReceived, [this](const Value& notice) {
      if (isRunning()) handleNotice(notice);
    });
    schedule([] { data().chat.emitDueNotices(); }, 1);
  }
  // Begins with the notices that the previous screen hasn't shown.
  void onEnter() override {
    const Value pendingNotices = std::exchange(data().chat.pendingNotices, Value::list());
    data().chat.broadcast(pendingNotices.empty() ? data().login.GetSysNotice() : pendingNotices);
  }
  void onExit() override {
    data().chat.clear();
    data().chat.pendingNotices = std::exchange(waitingNotices_, {});
  }

 private:
  static constexpr double kFadeSeconds = 0.3;

  static bool isInRoom() { return mainController().curZoneId > 0; }
  Node& track() const { return part("Panel_born/Panel_track"); }

  void handleNotice(const Value& notice) {
    Node& strip = part("Panel_born");
    strip.setVisible(true);
    strip.stopAllActions();
    strip.runAction(fadeIn(kFadeSeconds));
    if (isTrackFree_) return showText(notice);
    data().chat.noticeShown(notice);
    enqueue(notice);
  }

  // If too many are waiting, a new one can only replace an unimportant one.
  void enqueue(const Value& notice) {
    constexpr size_t kMaxWaitingNotices = 10;
    constexpr int kReplaceableLevel = 3;
    if (waitingNotices_.size() == kMaxWaitingNotices) {
      const Value& last = waitingNotices_.back();
      if (last["level"].toInt() < kReplaceableLevel || !isMoreImportant(notice, last)) return;
      waitingNotices_.pop_back();
    }
    waitingNotices_.insert(std::ranges::upper_bound(waitingNotices_, notice, isMoreImportant),
                           notice);
  }

  // The next one follows when this one is completely visible.
  void showText(const Value& notice) {
    constexpr float kTrackLengthsPerSecond = 0.15f;
    constexpr float kGap = 36;
    data().chat.noticeShown(notice);
    isTrackFree_ = false;
    const auto [length, height] = track().getContentSize();
    auto& text = track().addChild(make<RichText>());
    writeNotice(text, notice, 24);
    text.setAnchorPoint({0, 0.5f});
    text.setPosition(length, height / 2);
    const float width = text.getContentSize().width + kGap, speed = kTrackLengthsPerSecond * length;
    text.runAction(
        sequence(moveBy(width / speed, {-width, 0}), call([this] { showNext(); }),
                 moveBy((length - kGap) / speed, {kGap - length, 0}), call([this, &text] {
                   text.removeFromParent();
                   if (isInRoom() && track().getChildren().size() == 0)
                     part("Panel_born").runAction(sequence(fadeOut(kFadeSeconds), hide()));
                 })));
  }
  void showNext() {
    isTrackFree_ = true;
    if (waitingNotices_.empty()) return;
    const Value notice = waitingNotices_.front();
    waitingNotices_.erase(waitingNotices_.begin());
    showText(notice);
  }

  std::vector<Value> waitingNotices_;
  bool isTrackFree_ = true;
};

}  // namespace

REGISTER_VIEW(BornView);
