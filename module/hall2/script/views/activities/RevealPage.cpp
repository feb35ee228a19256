#include "module/hall2/script/views/activities/RevealPage.h"

void RevealPage::askAndReveal(const char* request, const Value& record, const Reveal& reveal) {
  if (warnIfAnimating(shown_)) return;
  deleteSavedReply();
  askForDraw(*this,
             {.request = request,
              .record = record,
              .price = reveal.price,
              .items = reveal.won,
              .showPrizes = reveal.showPrizes,
              .refused = [this] { refresh(); }},
             [=, this](const Value& reply, const HeldPrizes& won) { begin(reveal, reply, won); });
}

void RevealPage::begin(const Reveal& reveal, const Value& reply, const HeldPrizes& won) {
  constexpr double kLongest = 7;  // seconds; then the player can leave a long animation
  shown_ = won;
  if (reveal.now) change(reveal.now, reply);
  double seconds = 0;
  guarded([&] { seconds = reveal.play(reply); });
  if (reveal.holds) blockTaps(std::min(seconds, kLongest));
  // A later draw may have begun meanwhile.
  performWithDelay(
      [=, this, thisDraw = won.get()] {
        const HeldPrizes released =
            shown_.get() == thisDraw ? std::exchange(shown_, nullptr) : nullptr;
        if (reveal.holds) unblockTaps();
        if (reveal.then) reveal.then(reply);
      },
      seconds);
}
