// The bonus game of the piggy bank fish: the player smashes a piggy bank. The coins of the fish fly
// from it as usual. The other items appear when the bank has broken.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/effects/Effects.h"

namespace {

class Deposit : public BonusGame {
 public:
  Deposit() : BonusGame("kelpora/res/plays/Deposit.csb") {}

 protected:
  bool begin() override {
    click("Panel_touch", SoundCue::Open, [this] { endWait(); });
    waitForPlayer(3, "", "", [this] { smash(); }, Clock::Plain);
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
  const auto win = std::make_shared<BonusPrize>(caught, 0, 0, items);
  win->listedItems = Value::list();
  if (caught.win) win->listedItems.push({{"growId", Grow::GOLD}, {"value", caught.win}});
  for (const Value& item : items) win->listedItems.push(item);
  win->flyingItems = items;
  startBonusGame("Deposit", "depositSign", caught.message, win);
}

const bool catches = Catch::addRules({.name = "kvor_catch_deposit_fish", .items = ""},
                                     {{.plate = false, .showMore = startGame}});

}  // namespace
