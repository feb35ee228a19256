// Handles the catch of a god. A scroll unrolls while the player can still shoot, then the god's
// game starts.
#include "engine/core/Scheduler.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/bonus/RewardBanner.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr std::string_view kGamePopup = "popupYaoChiShenDiPlay";

class GodScroll : public Node {
 public:
  GodScroll(const Value& record, std::shared_ptr<BonusPrize> win)
      : record_(record), win_(std::move(win)) {
    constexpr double kScrollSeconds = 2.5;
    setEffectText(showEffect("godScroll", *this, {}), "title", godTitle(record["godId"].toInt()));
    performWithDelay([this] { begin(); }, kScrollSeconds);
  }

 private:
  // If the game of an earlier god is still open, closes it, and waits until the player has seen its
  // prizes.
  void begin() {
    constexpr double kPrizeSeconds = 2;
    if (ViewBase* openGame = findPopup(kGamePopup)) {
      openGame->removeSelf();
      performWithDelay([this] { begin(); }, kPrizeSeconds);
      return;
    }
    const Ref<Node> self(this);
    if (const auto win = std::exchange(win_, nullptr)) startBonusGame(kGamePopup, "", record_, win);
    removeFromParent();
  }
  // The scroll was removed, for example because the server sends the state of the room again. The
  // game doesn't start, but the prize is paid.
  void onExit() override {
    if (auto win = std::exchange(win_, nullptr))
      scheduler().after(&hall(), 0, [win = std::move(win)] { win->settle(); });
  }

  const Value record_;
  std::shared_ptr<BonusPrize> win_;
};

void startGame(Catch& caught) {
  const Value& message = caught.message;
  Value items = goodsOf(message["dropGoodsInfo"]);
  for (const Value& prize : godPrizes(message)) items.push(prize);
  const auto win = std::make_shared<BonusPrize>(
      caught, amountOf(items, Grow::GOLD), message["godTotalAward"]["goldMulti"].toDouble(), items);
  if (!win->isOwn) return startBonusGame(kGamePopup, "godSign", message, win);
  if (message["godId"].toInt() == 0) return win->settle();
  cmd("fish_god_invite");  // requests the new counts of caught gods
  win->listedItems = Value::list();
  win->itemsShown = [message](Room&) { showBanner("popupYaoChiShenDiGet", message); };
  caught.coins().addChild(make<GodScroll>(message, win), 6).setPosition(FieldView::kMiddle);
}

const bool catches = Catch::addRules(
    {.name = "fish_god_boss_catch", .items = ""},
    {{.coins = false, .plate = false, .prepare = payNothing, .showMore = startGame}});

}  // namespace
