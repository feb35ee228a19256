// A window in which things are paid for and won. Whatever costs something is a deal: a price, what
// is said to whoever lacks it, a request, and a show that leads to what was won:
//   trade(*this, {.request = "dragon_score_lottery", .record = {{"lotteryType", type}},
//                .price = price, .tooFew = "神龙积分不够"},
//        [this](const Value& reply, Over over) { turnWheel(part("wheel"), rest, over); });
// What the reply has changed is booked here, and nowhere else. What was won is shown once, however
// the show ends: by itself, in ten seconds, with a tap, with the window. So it is when the window
// had closed before the reply. Its layout has a "Panel_wait", which takes the taps meanwhile.
#pragma once

#include "engine/core/Scheduler.h"
#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/kit.h"

class ZoneView : public ViewBase {
 public:
  using ViewBase::ViewBase;

  using Over = std::function<void()>;
  using Show = std::function<void(const Value& reply, Over over)>;
  struct Trade {
    const char* request;
    Value record = Value::record();
    Value price;  // items
    const char* tooFew = "";
    int score = 0;  // an item that is no prize: what the zone counts
    Value (*won)(const Value& reply) = wonItems;
    void (*tellWon)(const Value& reply) = nullptr;  // in place of the usual list
  };
  // "owner" is the page or the view that shows it. Without a show the prizes come at once.
  void trade(Node& owner, const Trade& deal, Show show = {});

  bool isShowing() const { return over_ != 0; }
  Signal<> showed;  // a show is over

 private:
  void reveal(const Value& reply, const HeldPrizes& won, const Show& show);
  void end();

  HeldPrizes won_;
  TimerId over_ = 0;
};

void showZoneRules(std::string_view play);  // as rules.json has them

// How many the player has of each, in cells of a panel: a picture and a count.
void showCounts(const Parts& parts, std::string_view panel, std::string_view cell,
                const std::vector<int>& growIds, float gap = 10);
// Things that may be won, without a count; a tap tells more.
void showChances(const Parts& parts, std::string_view list, const Value& growIds);
