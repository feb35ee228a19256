// The base class of windows in which the player pays for something and gets prizes. A trade has a
// price, a message for players who can't pay it, a request, and an optional animation before the
// prizes are shown:
//   trade(*this, {.request = "dragon_score_lottery", .requestFields = {{"lotteryType", type}},
//                .price = price, .tooFewText = "神龙积分不够"},
//        [this](const Value& reply, Done done) { turnWheel(part("wheel"), stopAngle, done); });
//
// trade() updates what the player owns: don't do this anywhere else. The prizes are shown once,
// however the animation ends: by itself, after ten seconds, with a tap or with the window. They are
// also shown if the window was closed before the reply arrived.
//
// The layout needs a "Panel_wait", which takes all taps during the animation.
#pragma once

#include "engine/core/Scheduler.h"
#include "module/hall2/script/component/HeldBackPrizes.h"
#include "module/hall2/script/component/kit.h"

class ZoneView : public ViewBase {
 public:
  using ViewBase::ViewBase;

  using Done = std::function<void()>;
  using Animate = std::function<void(const Value& reply, Done done)>;
  struct Trade {
    const char* request;
    Value requestFields = Value::record();
    Value price;  // items
    const char* tooFewText = "";
    int scoreId = 0;  // an item that the page itself shows, so it isn't listed as a prize
    Value (*getWonItems)(const Value& reply) = wonItems;
    void (*showPrizes)(const Value& reply) = nullptr;  // instead of the usual list
  };
  // `owner` is the page or the view with the trade. Without `animate` the prizes are shown
  // immediately.
  void trade(Node& owner, const Trade& offer, Animate animate = {});

  bool isAnimating() const { return endTimer_ != 0; }
  Signal<> animationEnded;  // an animation has ended

 private:
  void startAnimation(const Value& reply, const HeldBackPrizes& heldBackPrizes,
                      const Animate& animate);
  void endAnimation();

  HeldBackPrizes heldBackPrizes_;
  TimerId endTimer_ = 0;
};

void showZoneRules(std::string_view rulesKey);  // a key of rules.json

// Shows how many the player has of each item: a cell with a picture and a count.
void showOwnedCounts(const Parts& parts, std::string_view panel, std::string_view cell,
                     const std::vector<int>& growIds, float gap = 10);
// Shows possible prizes without a count. A tap on one shows its details.
void showPossiblePrizes(const Parts& parts, std::string_view list, const Value& growIds);
