// The bonus game of the golden eggs. The player smashes one of six eggs after the other. If no
// prizes are left, the next egg is a bomb and ends the game. The order of the prizes is fixed:
// the player only chooses where they appear.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/weapons/GoldenEggs.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/public/script/utils/Items.h"

namespace {

constexpr size_t kEggCount = 6;

class GoldenEggPlay : public BonusGame {
 public:
  GoldenEggPlay() : BonusGame("kelpora/res/plays/GoldenEggs.csb") {}

 protected:
  bool setUp() override {
    prizes_ = itemsOf(arguments()["eggGrowId"], arguments()["eggGrowCnt"]);
    setShown("Button_close", false);
    fillPanel(
        "Panel_eggs", "Panel_egg", std::vector<Value>(kEggCount), [this](Row egg, const Value&) {
          eggs_.push_back(egg);
          egg.click("Button_egg", SoundCue::None, [this, index = egg.index] { pickEgg(index); });
        });
    offerEgg();
    return true;
  }

 private:
  // If the player doesn't choose, the first whole egg is smashed.
  void offerEgg() {
    const auto isWhole = [](const Row& egg) { return egg.part("Button_egg").isVisible(); };
    chosenEggIndex_ = size_t(std::ranges::find_if(eggs_, isWhole) - eggs_.begin());
    waitForPlayer(10, "Text_time", "{}", [this] { smash(eggs_[chosenEggIndex_]); }, Clock::Local);
  }
  void pickEgg(size_t eggIndex) {
    if (isOver_ || !isWaiting()) return;
    chosenEggIndex_ = eggIndex;
    endWait();
  }

  void smash(const Row& egg) {
    const Vec2 eggPosition = egg.part("Button_egg").getPosition();
    if (smashedEggCount_ == prizes_.size()) {
      showEffect("eggBomb", egg.node, eggPosition, [this] { finishGame(); });
      return;
    }
    const Value prize = prizes_[smashedEggCount_++];
    egg.setShown("Button_egg", false);
    showEffect("eggPrize", egg.node, eggPosition);
    after(1, [this, egg, prize] {
      egg.setShown("Panel_prize", true);
      showItem(egg, prize, kFullAmountStyle);
      if (prize["growId"].toInt() == Grow::GOLD) egg.setText("Text_count", prize["value"]);
      smashedEggCount_ == kEggCount ? finishGame() : offerEgg();
    });
  }

  void finishGame() {
    isOver_ = true;
    skipPrizeList();
    setShown("Button_close", true);
    closeOnMaskTap();
    waitForPlayer(5, "Text_time", "{}", [this] { removeSelf(); }, Clock::Local);
  }

  Value prizes_;
  size_t smashedEggCount_ = 0;
  std::vector<Row> eggs_;
  size_t chosenEggIndex_ = 0;
  bool isOver_ = false;
};

REGISTER_POPUP("popupSmashGoldenEggs", GoldenEggPlay, PopupKind::NoBackKey);

// The prizes fly when the window closes. A list shows them only if the player hasn't played to the
// end.
void startGame(Catch& caught) {
  const Value& message = caught.message;
  caught.room.part<GoldenEggs>()->remove(message["eggId"].toInt());
  const Value items = itemsOf(message["eggGrowId"], message["eggGrowCnt"]);
  const int64_t coins = amountOf(items, Grow::GOLD);
  const auto prize =
      std::make_shared<BonusPrize>(caught, coins, double(coins) / caught.cannonLevel, items);
  prize->flyingItems = Value::list();
  for (const Value& item : items)
    if (prize->isOwn && item["growId"].toInt() != Grow::GOLD) prize->flyingItems.push(item);
  if (coins)
    prize->onItemsFly = [coins](Room& room, const SeatRecord* winner) {
      if (winner) showWinPlate(room, winner->seatNumber, "big 54", coins);
    };
  if (!prize->isOwn) return prize->pay();
  startBonusGame("popupSmashGoldenEggs", "", message, prize, IfSameGameOpen::StartLater);
}

const bool areRulesAdded =
    Catch::addRules({.name = "fish_open_egg",
                     .fishField = "eggId",
                     .cannonLevelField = "",
                     .skillField = "",
                     .itemsField = ""},
                    {{.hasFlyingCoins = false, .showsWinPlate = false, .extraStep = startGame}});

}  // namespace
