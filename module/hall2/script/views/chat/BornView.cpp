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
bool goesBefore(const Value& one, const Value& other) {
  const int64_t level = one["level"].toInt(), otherLevel = other["level"].toInt();
  if (level != otherLevel) return level < otherLevel;
  return one["index"].toInt() < other["index"].toInt();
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
      constexpr float kEnds = 90;
      const float width = float(arguments()["width"].toDouble());
      strip.setContentSize({width, strip.getContentSize().height});
      strip.child("Image_1").setContentSize({width, strip.getContentSize().height});
      track().setContentSize({width - kEnds, track().getContentSize().height});
    }
    strip.setVisible(!isInRoom());
    observe(data().chat.notice, [this](const Value& notice) {
      if (isRunning()) onNotice(notice);
    });
    schedule([] { data().chat.emitDueNotices(); }, 1);
  }
  // Begins with the notices that the previous screen hasn't shown.
  void onEnter() override {
    const Value before = std::exchange(data().chat.waiting, Value::list());
    data().chat.broadcast(before.empty() ? data().login.GetSysNotice() : before);
  }
  void onExit() override {
    data().chat.clear();
    data().chat.waiting = std::exchange(waiting_, {});
  }

 private:
  static constexpr double kFade = 0.3;

  static bool isInRoom() { return mainController().curZoneId > 0; }
  Node& track() const { return part("Panel_born/Panel_track"); }

  void onNotice(const Value& notice) {
    Node& strip = part("Panel_born");
    strip.setVisible(true);
    strip.stopAllActions();
    strip.runAction(fadeIn(kFade));
    if (isFree_) return run(notice);
    data().chat.noticeShown(notice);
    queue(notice);
  }

  // If too many are waiting, a new one can only replace an unimportant one.
  void queue(const Value& notice) {
    constexpr size_t kMost = 10;
    constexpr int kLittle = 3;
    if (waiting_.size() == kMost) {
      const Value& last = waiting_.back();
      if (last["level"].toInt() < kLittle || !goesBefore(notice, last)) return;
      waiting_.pop_back();
    }
    waiting_.insert(std::ranges::upper_bound(waiting_, notice, goesBefore), notice);
  }

  // The next one follows when this one is completely visible.
  void run(const Value& notice) {
    constexpr float kPart = 0.15f;  // of the track's length, in a second
    constexpr float kGap = 36;
    data().chat.noticeShown(notice);
    isFree_ = false;
    const auto [length, height] = track().getContentSize();
    auto& text = track().addChild(make<RichText>());
    writeNotice(text, notice, 24);
    text.setAnchorPoint({0, 0.5f});
    text.setPosition(length, height / 2);
    const float width = text.getContentSize().width + kGap, speed = kPart * length;
    text.runAction(sequence(moveBy(width / speed, {-width, 0}), call([this] { next(); }),
                            moveBy((length - kGap) / speed, {kGap - length, 0}),
                            call([this, &text] {
                              text.removeFromParent();
                              if (isInRoom() && track().getChildren().size() == 0)
                                part("Panel_born").runAction(sequence(fadeOut(kFade), hide()));
                            })));
  }
  void next() {
    isFree_ = true;
    if (waiting_.empty()) return;
    const Value first = waiting_.front();
    waiting_.erase(waiting_.begin());
    run(first);
  }

  std::vector<Value> waiting_;
  bool isFree_ = true;
};

}  // namespace

REGISTER_VIEW(BornView);
