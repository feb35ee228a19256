// Handles the catch of a god. A scroll unrolls while the player can still shoot, then the god's
// game starts.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/bonus/RewardBanner.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr std::string_view kGamePopupKey = "popupYaoChiShenDiPlay";

class GodScroll : public Node {
 public:
  GodScroll(const Value& message, std::shared_ptr<BonusPrize> prize)
      : message_(message), prize_(std::move(prize)) {
    constexpr double kScrollSeconds = 2.5;
    setEffectText(showEffect("godScroll", *this, {}), "title", godTitle(message["godId"].toInt()));
    performWithDelay([this] { openPopup(); }, kScrollSeconds);
  }

 private:
  // If the game of an earlier god is still open, closes it, and waits until the player has seen its
  // prizes.
  void openPopup() {
    constexpr double kPrizeSeconds = 2;
    if (ViewBase* previousGame = findPopup(kGamePopupKey)) {
      previousGame->removeSelf();
      performWithDelay([this] { openPopup(); }, kPrizeSeconds);
      return;
    }
    startBonusGame(kGamePopupKey, "", message_, prize_);
    removeFromParent();
  }

  const Value message_;
  // If the scroll is removed first, for example because the server sends the state of the room
  // again, the game doesn't start, and a list shows the prize: see Winnings.
  std::shared_ptr<BonusPrize> prize_;
};

void handleGodCatch(Catch& caught) {
  const Value& message = caught.message;
  Value items = droppedItems(message["dropGoodsInfo"]);
  for (const Value& item : godPrizes(message)) items.push(item);
  const auto prize = std::make_shared<BonusPrize>(
      caught, amountOf(items, Grow::GOLD), message["godTotalAward"]["goldMulti"].toDouble(), items);
  if (!prize->isOwn) return startBonusGame(kGamePopupKey, "godSign", message, prize);
  if (message["godId"].toInt() == 0) return prize->pay();  // no god, so no game
  cmd("fish_god_invite");                                  // requests the new counts of caught gods
  prize->listedItems = Value::list();
  prize->onItemsFly = [message](Room&, SeatRecord*) {
    showRewardBanner("popupYaoChiShenDiGet", message);
  };
  caught.coinsLayer().addChild(make<GodScroll>(message, prize), 6).setPosition(FieldView::kMiddle);
}

const bool areRulesAdded = Catch::addRules({.name = "fish_god_boss_catch", .itemsField = ""},
                                           {{.hasFlyingCoins = false,
                                             .showsWinPlate = false,
                                             .beforeShowing = clearWonCoins,
                                             .extraStep = handleGodCatch}});

}  // namespace
