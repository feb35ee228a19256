// The bonus game of the piggy bank fish: the player smashes a piggy bank. The coins of the fish fly
// from it as usual. The other items appear when the bank has broken.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/utils/Effects.h"

namespace {

class Deposit : public BonusGame {
 public:
  Deposit() : BonusGame("kelpora/res/plays/Deposit.csb") {}

 protected:
  bool setUp() override {
    click("Panel_touch", SoundCue::Open, [this] { endWait(); });
    waitForPlayer(3, "", "", [this] { smash(); }, Clock::Local);
    return true;
  }

 private:
  void smash() {
    constexpr double kBreakSeconds = 1.2;
    setShown("Panel_touch", false);
    showEffect("depositSmash", part("Panel_smash"), {});
    after(kBreakSeconds, [this] { removeSelf(); });
  }
};

REGISTER_POPUP("Deposit", Deposit);

void startGame(Catch& caught) {
  const Value items = itemsOf(caught.message["growId"], caught.message["growCnt"]);
  if (items.empty()) return;
  const auto prize = std::make_shared<BonusPrize>(caught, 0, 0, items);
  prize->listedItems = Value::list();
  if (caught.wonCoins)
    prize->listedItems.push({{"growId", Grow::GOLD}, {"value", caught.wonCoins}});
  for (const Value& item : items) prize->listedItems.push(item);
  prize->flyingItems = items;
  startBonusGame("Deposit", "depositSign", caught.message, prize);
}

const bool areRulesAdded = Catch::addRules({.name = "kvor_catch_deposit_fish", .itemsField = ""},
                                           {{.showsWinPlate = false, .extraStep = startGame}});

}  // namespace
