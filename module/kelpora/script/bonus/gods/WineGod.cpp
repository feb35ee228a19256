// The game of the wine god: the player smashes a jar.
#include "engine/node/Actions.h"
#include "module/kelpora/script/bonus/gods/GodPopup.h"
#include "module/kelpora/script/utils/Effects.h"

namespace {

class WineGod : public GodGame {
 public:
  using GodGame::GodGame;

  bool setUp() override {
    // Button and countdown both lead to smash().
    popup.waitForTap("砸开", "{}秒后自动砸开", [this] { smash(); });
    return true;
  }

 private:
  void smash() {
    Node& jar = part("Image_jiuPing");
    // The jar shakes for 5 * 2 * 0.05 = 0.5 seconds and is hidden before the effect takes its
    // place.
    jar.runAction(sequence(repeat(sequence(rotateTo(0.05, -8), rotateTo(0.05, 8)), 5), hide(),
                           call([this, &jar] {
                             // The effect lies in Panel_before, which offerPrizes() hides, so the
                             // prizes have to wait until it has finished.
                             showEffect("jarBreaks", part("Panel_before"), jar.getPosition(),
                                        [this] { popup.offerPrizes(); });
                           })));
  }
};

const bool isGameAdded = addGodGame<WineGod>(5, "kelpora/res/plays/gods/Wine.csb");

}  // namespace
