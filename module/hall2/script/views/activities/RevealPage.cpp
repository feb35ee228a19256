/*
 * Asks the server for a draw, plays its animation and then releases the prizes. `heldBackPrizes_`
 * links the steps: requestAndReveal() refuses to start while it is set, startAnimation() sets it
 * when the reply has come, and the delayed call clears it before `onEnded` runs.
 */
#include "module/hall2/script/views/activities/RevealPage.h"

void RevealPage::requestAndReveal(const char* request, const Value& requestFields,
                                  const Reveal& reveal) {
  if (warnIfAnimating(heldBackPrizes_)) return;
  deleteCachedReply();
  askForDraw(*this,
             {.request = request,
              .requestFields = requestFields,
              .price = reveal.price,
              .getWonItems = reveal.getPrizes,
              .showPrizes = reveal.showPrizes,
              .onRefused = [this] { reload(); }},
             [=, this](const Value& reply, const HeldBackPrizes& heldBackPrizes) {
               startAnimation(reveal, reply, heldBackPrizes);
             });
}

void RevealPage::startAnimation(const Reveal& reveal, const Value& reply,
                                const HeldBackPrizes& heldBackPrizes) {
  constexpr double kMaxBlockSeconds = 7;  // then the player can leave a long animation
  // Set before the record changes, so that isAnimating() is already true for code that runs
  // because of the change.
  heldBackPrizes_ = heldBackPrizes;
  if (reveal.applyChange) changeRecord(reveal.applyChange, reply);
  double seconds = 0;
  // If the animation fails to start, `seconds` stays 0 and the prizes don't wait for it.
  runAndReportErrors([&] { seconds = reveal.playAndGetSeconds(reply); });
  if (reveal.blocksTaps) blockTaps(std::min(seconds, kMaxBlockSeconds));
  // The player sees the prizes when `releasedPrizes` is deleted, at the end of the function. A
  // later draw may have begun meanwhile.
  performWithDelay(
      [=, this, prizesOfThisDraw = heldBackPrizes.get()] {
        // Clears the member just if it still holds the prizes of this draw, so those of a later
        // one stay held back.
        const HeldBackPrizes releasedPrizes = heldBackPrizes_.get() == prizesOfThisDraw
                                                  ? std::exchange(heldBackPrizes_, nullptr)
                                                  : nullptr;
        if (reveal.blocksTaps) unblockTaps();
        if (reveal.onEnded) reveal.onEnded(reply);
      },
      seconds);
}
