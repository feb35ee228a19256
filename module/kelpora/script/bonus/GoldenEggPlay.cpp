// The bonus game of the golden eggs. The player smashes one of six eggs after the other. If no
// prizes are left, the next egg is a bomb and ends the game. The order of the prizes is fixed:
// the player only chooses where they appear.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/weapons/GoldenEggs.h"
#include "module/public/script/utils/Items.h"

namespace {

constexpr size_t kEggCount = 6;

class GoldenEggPlay : public BonusGame {
 public:
  GoldenEggPlay() : BonusGame("kelpora/res/plays/GoldenEggs.csb") {}

 protected:
  bool begin() override {
    prizes_ = itemsOf(arguments()["eggGrowId"], arguments()["eggGrowCnt"]);
    setShown("Button_close", false);
    fillPanel("Panel_eggs", "Panel_egg", std::vector<Value>(kEggCount),
              [this](Row egg, const Value&) {
                eggs_.push_back(egg);
                egg.click("Button_egg", SoundCue::None, [this, index = egg.index] { pick(index); });
              });
    offerEgg();
    return true;
  }

 private:
  // If the player doesn't choose, the first whole egg is smashed.
  void offerEgg() {
    const auto isWhole = [](const Row& egg) { return egg.part("Button_egg").isVisible(); };
    chosenEgg_ = size_t(std::ranges::find_if(eggs_, isWhole) - eggs_.begin());
    waitForPlayer(10, "Text_time", "{}", [this] { smash(eggs_[chosenEgg_]); }, Clock::Plain);
  }
  void pick(size_t egg) {
    if (isOver_ || !isWaiting()) return;
    chosenEgg_ = egg;
    endWait();
  }

  void smash(const Row& egg) {
    const Vec2 middle = egg.part("Button_egg").getPosition();
    if (smashedEggs_ == prizes_.size()) {
      showEffect("eggBomb", egg.node, middle, [this] { end(); });
      return;
    }
    const Value prize = prizes_[smashedEggs_++];
    egg.setShown("Button_egg", false);
    showEffect("eggPrize", egg.node, middle);
    after(1, [this, egg, prize] {
      egg.setShown("Panel_prize", true);
      showItem(egg, prize, kFullStyle);
      if (prize["growId"].toInt() == Grow::GOLD) egg.setText("Text_count", prize["value"]);
      smashedEggs_ == kEggCount ? end() : offerEgg();
    });
  }

  void end() {
    isOver_ = true;
    skipPrizeList();
    setShown("Button_close", true);
    closeByMask();
    waitForPlayer(5, "Text_time", "{}", [this] { removeSelf(); }, Clock::Plain);
  }

  Value prizes_;
  size_t smashedEggs_ = 0;
  std::vector<Row> eggs_;
  size_t chosenEgg_ = 0;
  bool isOver_ = false;
};

REGISTER_POPUP("popupSmashGoldenEggs", GoldenEggPlay, PopupKind::NoBackKey);

// The prizes fly when the window closes. A list shows them only if the player hasn't played to the
// end.
void startGame(Catch& caught) {
  const Value& message = caught.message;
  caught.room.part<GoldenEggs>()->remove(message["eggId"].toInt());
  const Value prizes = itemsOf(message["eggGrowId"], message["eggGrowCnt"]);
  const int64_t coins = amountOf(prizes, Grow::GOLD);
  const auto win =
      std::make_shared<BonusPrize>(caught, coins, double(coins) / caught.level, prizes);
  win->flyingItems = Value::list();
  for (const Value& prize : prizes)
    if (win->isOwn && prize["growId"].toInt() != Grow::GOLD) win->flyingItems.push(prize);
  if (coins)
    win->itemsShown = [seat = caught.seat.seat, coins](Room& room) {
      showPlate(room, seat, "big 54", coins);
    };
  if (!win->isOwn) return win->settle();
  startBonusGame("popupSmashGoldenEggs", "", message, win, IfGameOpen::Waits);
}

const bool opened = Catch::addRules(
    {.name = "fish_open_egg", .fish = "eggId", .level = "", .skill = "", .items = ""},
    {{.coins = false, .plate = false, .showMore = startGame}});

}  // namespace
