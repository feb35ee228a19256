// The strip with the server's notices, which move from right to left, one after the other. In the
// lobby it is always visible, in a room only while it has notices.
#include <algorithm>

#include "engine/node/Actions.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/component/ChatLine.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

// More important notices have a lower level and come first. Equal ones are ordered by their index.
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
      constexpr float kBothEndsWidth = 90;
      const float width = float(arguments()["width"].toDouble());
      strip.setContentSize({width, strip.getContentSize().height});
      strip.child("Image_1").setContentSize({width, strip.getContentSize().height});
      track().setContentSize({width - kBothEndsWidth, track().getContentSize().height});
    }
    strip.setVisible(!isInRoom());
    observe(data().chat.noticeReceived, [this](const Value& notice) {
      if (isRunning()) handleNotice(notice);
    });
    schedule([] { data().chat.emitDueNotices(); }, 1);
  }
  // Begins with the notices that the previous screen hasn't shown.
  void onEnter() override {
    const Value previousScreenNotices = std::exchange(data().chat.unshownNotices, Value::list());
    data().chat.addMessagesAndNotices(previousScreenNotices.empty() ? data().login.GetSysNotice()
                                                                    : previousScreenNotices);
  }
  void onExit() override {
    data().chat.clearHistory();
    data().chat.unshownNotices = std::exchange(waitingNotices_, {});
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
    if (isTrackFree_) return showNotice(notice);
    data().chat.restartRepeatTimer(notice);
    enqueue(notice);
  }

  // If too many are waiting, a new one can only replace an unimportant one.
  void enqueue(const Value& notice) {
    constexpr size_t kMaxWaitingNotices = 10;
    constexpr int kReplaceableLevel = 3;
    if (waitingNotices_.size() == kMaxWaitingNotices) {
      const Value& lastNotice = waitingNotices_.back();
      if (lastNotice["level"].toInt() < kReplaceableLevel || !isMoreImportant(notice, lastNotice))
        return;
      waitingNotices_.pop_back();
    }
    waitingNotices_.insert(std::ranges::upper_bound(waitingNotices_, notice, isMoreImportant),
                           notice);
  }

  // The next one follows when this one is completely visible.
  void showNotice(const Value& notice) {
    constexpr float kTrackLengthsPerSecond = 0.15f;
    constexpr float kGap = 36;
    data().chat.restartRepeatTimer(notice);
    isTrackFree_ = false;
    const auto [trackLength, height] = track().getContentSize();
    auto& text = track().addChild(make<RichText>());
    appendNotice(text, notice, 24);
    text.setAnchorPoint({0, 0.5f});
    text.setPosition(trackLength, height / 2);
    const float width = text.getContentSize().width + kGap,
                speed = kTrackLengthsPerSecond * trackLength;
    text.runAction(
        sequence(moveBy(width / speed, {-width, 0}), call([this] { showNext(); }),
                 moveBy((trackLength - kGap) / speed, {kGap - trackLength, 0}), call([this, &text] {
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
    showNotice(notice);
  }

  std::vector<Value> waitingNotices_;
  bool isTrackFree_ = true;
};

}  // namespace

REGISTER_VIEW(BornView);
