// The game of the fortune god: seven reels that stop one after the other. Each shows a coin, or a
// decree that gives score.
#include "engine/node/Sprite.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/gods/GodPopup.h"

namespace {

constexpr size_t kReelCount = 7;

class FortuneGod : public GodGame {
 public:
  using GodGame::GodGame;

  bool setUp() override {
    if (popup.gameResult()["showId"].empty() || popup.gamePrizes().empty()) return false;
    fillPanel(
        "Panel_reels", "Panel_pan", std::vector<Value>(kReelCount),
        [this](Row reel, const Value&) {
          reels_.push_back(reel);
          // Neighbouring reels begin with different symbols: reel 0 with a coin, reel 1 with a
          // decree.
          showSymbol(reel, reel.index % 2);
        },
        10);
    popup.waitForTap("转动", "{}秒后自动转动", [this] { spin(); });
    return true;
  }

 private:
  static void showSymbol(const Row& reel, bool isDecree) {
    showItemIcon(reel.part<Sprite>("Image_icon"), isDecree ? Grow::YuZhi_Score : Grow::GOLD);
  }

  void spin() {
    for (const Row& reel : reels_) {
      // Each reel's lambda keeps its own flag, which starts at the symbol from setUp(), so the
      // first tick already changes the picture.
      const auto showOtherSymbol = [reel, isDecree = reel.index % 2 == 1]() mutable {
        showSymbol(reel, isDecree = !isDecree);
      };
      reel.node.schedule(showOtherSymbol, 0.1);
      // Reel 0 stops after 1 second, reel 6 after 1 + 0.5 * 6 = 4 seconds.
      popup.after(1 + 0.5 * double(reel.index), [this, reel] { stopReel(reel); });
    }
  }
  void stopReel(const Row& reel) {
    // The flipping has to end before the final symbol is set, or the next tick would replace it.
    reel.node.stopAllActions();
    showSymbol(reel, popup.gameResult()["showId"][reel.index].toInt());
    // The last reel has the longest delay, so the prizes are offered only when all reels stand
    // still.
    if (reel.index + 1 == kReelCount) popup.offerPrizes();
  }

  std::vector<Row> reels_;
};

const bool isGameAdded = addGodGame<FortuneGod>(2, "kelpora/res/plays/gods/Fortune.csb");

}  // namespace
