#include "module/hall2/script/views/activities/RevealPage.h"

void RevealPage::askAndReveal(const char* request, const Value& record, const Reveal& reveal) {
  if (warnIfAnimating(heldPrizes_)) return;
  deleteSavedReply();
  askForDraw(*this,
             {.request = request,
              .record = record,
              .price = reveal.price,
              .items = reveal.prizes,
              .showPrizes = reveal.showPrizes,
              .refused = [this] { refresh(); }},
             [=, this](const Value& reply, const HeldPrizes& heldPrizes) {
               startAnimation(reveal, reply, heldPrizes);
             });
}

void RevealPage::startAnimation(const Reveal& reveal, const Value& reply,
                                const HeldPrizes& heldPrizes) {
  constexpr double kMaxBlockSeconds = 7;  // then the player can leave a long animation
  heldPrizes_ = heldPrizes;
  if (reveal.change) change(reveal.change, reply);
  double seconds = 0;
  guarded([&] { seconds = reveal.play(reply); });
  if (reveal.blocksTaps) blockTaps(std::min(seconds, kMaxBlockSeconds));
  // A later draw may have begun meanwhile.
  performWithDelay(
      [=, this, thisDraw = heldPrizes.get()] {
        const HeldPrizes released =
            heldPrizes_.get() == thisDraw ? std::exchange(heldPrizes_, nullptr) : nullptr;
        if (reveal.blocksTaps) unblockTaps();
        if (reveal.ended) reveal.ended(reply);
      },
      seconds);
}
