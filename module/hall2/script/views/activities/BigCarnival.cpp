// A slot machine with three reels. It costs points, which players get for catches.
#include <cmath>

#include "module/hall2/script/component/HeldBackPrizes.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

constexpr float kItemStep = 106;  // from one item to the next

// An endless strip of items that moves down behind a window.
class Reel : public Node {
 public:
  Reel(Size windowSize, const Value& items)
      : windowSize_(windowSize), itemCount_(double(items.size())) {
    // Repeats the whole list, so that the order stays intact where the ring closes: 3 items become
    // 6 icons, 5 stay 5. An empty list ends after one pass without icons.
    do {  // enough to fill the window
      for (const Value& item : items) {
        auto& icon =
            addChild(make<Sprite>(itemIconPath(int(item["propId"].toInt()))), 0, "Image_icon");
        icon.setContentSize({84, 84});
        icons_.push_back(&icon);
      }
    } while (!items.empty() && icons_.size() < 5);
    setMiddleIndex(0);
  }

  // Turns ten times, then stops with that item in the middle.
  void rollTo(int64_t itemIndex, double delay, double rollSeconds) {
    // Drops the turns of the previous roll, which look the same. With 4 items, a reel that stopped
    // at 42 starts again from 2, and item 3 is reached at 43.
    const double from = std::fmod(middleIndex_, itemCount_),
                 to = 10 * itemCount_ + double(itemIndex);
    // The time starts below zero, and progress is held at 0 until the delay is over, so the reel
    // stands still meanwhile.
    scheduleUpdate(
        [this, from, to, rollSeconds, elapsedSeconds = -delay](double frameSeconds) mutable {
          // The limit makes the last step hit rollSeconds exactly. The comparison below relies on
          // it, and the item ends precisely in the middle.
          elapsedSeconds = std::min(rollSeconds, elapsedSeconds + frameSeconds);
          const auto progress = float(std::max(0.0, elapsedSeconds / rollSeconds));
          setMiddleIndex(from + (to - from) * eased(Ease::QuadraticInOut, progress));
          if (elapsedSeconds == rollSeconds) unscheduleUpdate();
        });
  }

 private:
  void setMiddleIndex(double middleIndex) {
    middleIndex_ = middleIndex;
    // fmod keeps the sign of its argument, so 1000 rings are added to keep it positive. That is
    // ample, as a roll ends before 11 rings.
    const auto iconCount = double(icons_.size());
    for (size_t i = 0; i < icons_.size(); ++i) {
      // The icons form a ring: one that is far above the middle is shown below it.
      const double ringDistance = std::fmod(double(i) - middleIndex + 1000 * iconCount, iconCount);
      // With 6 icons and index 0 in the middle, icon 5 has distance 5, more than half the ring,
      // and so lies at -1, just below the middle. A growing index lowers all distances, which
      // moves the strip down.
      const double itemsAboveMiddle =
          ringDistance > iconCount / 2 ? ringDistance - iconCount : ringDistance;
      icons_[i]->setPosition(windowSize_.width / 2,
                             windowSize_.height / 2 + kItemStep * float(itemsAboveMiddle));
    }
  }

  const Size windowSize_;
  const double itemCount_;
  std::vector<Node*> icons_;
  double middleIndex_ = 0;
};

std::string timeLeftText(int64_t endsAt) {
  // 93780000 ms are 1563 minutes: 1 day, 2 hours and 3 minutes, shown as "01天02:03". After the end
  // it stays at "00:00".
  const int64_t minutes =
      std::max<int64_t>(0, endsAt - VQTimeUtil::getCurrentServerTime()) / (60 * 1000);
  const int days = int(minutes / (24 * 60));
  return (days ? textf("%02d天", days) : "") +
         textf("%02d:%02d", int(minutes / 60 % 24), int(minutes % 60));
}

struct BigCarnival : RevealPage {
  BigCarnival()
      : RevealPage({.layout = "hall2/res/Activity/BigCarnival.csb",
                    .request = "active_big_carnival",
                    .cachesReply = true,
                    .fieldsKeptIfMissing = {"bigCarnivalInfos", "consume", "endTime"}}) {}

  void show(const Value& info) override {
    const int64_t price = info["consume"].toInt(), points = info["integral"].toInt();
    showBanner("Image_banner");
    // Building new reels during a roll would remove the ones that are moving.
    if (!isAnimating()) buildReels(info["bigCarnivalInfos"]);
    setText("Text_price", price ? std::to_string(price) : "免费");
    setText("Text_times", "剩余" + info["times"].toText("0") + "次");
    setText("Text_points", points);
    setText("Text_time", timeLeftText(info["endTime"].toInt()));
    // A price of 0 is free, so zero points are enough then, but a turn must still be left.
    setEnabled("Button_start", !isAnimating() && info["times"].toInt() > 0 && points >= price);
    click("Button_start", SoundCue::Open, [this] { spin(); });
    click("Button_help", SoundCue::Open, [] { showActivityRules("happyFish"); });
    if (points < price) setEntryRedDot(false);
  }

  void buildReels(const Value& items) {
    // With the same items the reels stay as the last roll left them. New ones would jump back to
    // the first item.
    if (items == shownItems_) return;
    shownItems_ = items;
    // The panels own the reels and these are plain pointers, so they are dropped before the panels
    // are emptied.
    reels_.clear();
    for (const char* name : {"Panel_reel1", "Panel_reel2", "Panel_reel3"}) {
      Node& reelPanel = part(name);
      reelPanel.removeAllChildren();
      reels_.push_back(&reelPanel.addChild(make<Reel>(reelPanel.getContentSize(), items)));
    }
  }

  void spin() {
    // The reply decides where the reels stop. Only the listed fields are copied into the record,
    // so the items stay and the reels aren't rebuilt. The page is drawn once more at the end,
    // because show() disables the button during the animation.
    requestAndReveal(
        "active_big_carnival_roll", {{"id", entry()["id"]}},
        {.playAndGetSeconds = [this](const Value& reply) { return rollReels(reply["orderId"]); },
         .applyChange =
             [](Value& info, const Value& reply) {
               copyFields(info, reply, {"times", "integral", "consume", "endTime"});
             },
         .onEnded = [this](const Value&) { show(currentInfo()); },
         .getPrizes = [](const Value& reply) { return firstFew(itemsOf(reply), 1); }});
  }

  double rollReels(const Value& itemNumbers) {
    // The server counts items from 1, the reels from 0. The reels start 0.1 s apart and end after
    // 8, 8.1 and 0.2 + 9 = 9.2 s. The returned time has to match the last one.
    for (size_t i = 0; i < reels_.size(); ++i)
      reels_[i]->rollTo(itemNumbers[i].toInt() - 1, 0.1 * double(i), i == 2 ? 9 : 8);
    return 9.2;
  }

  Value shownItems_;  // the items on the reels
  std::vector<Reel*> reels_;
};

}  // namespace

REGISTER_ACTIVITY(5, BigCarnival, "捕鱼嘉年华");
