// The bonus game of the cornucopia fish: a wheel with eight prizes.
#include <algorithm>

#include "engine/node/Actions.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/utils/Effects.h"

namespace {

// Also means "no winning sector", since valid indexes end at 7.
constexpr size_t kSectorCount = 8;

// The index of the winning sector, or kSectorCount if there is none.
size_t findWonSectorIndex(const Value& message) {
  // Entries after the eighth are ignored, as the wheel has no place for them. An entry without an
  // id is skipped first, so that it can't match a message that lacks one too.
  const Value& sectors = message["awardShowData"];
  for (size_t i = 0; i < std::min(kSectorCount, sectors.size()); ++i)
    if (sectors[i].has("lotteryId") && sectors[i]["lotteryId"] == message["lotteryId"]) return i;
  return kSectorCount;
}

// setUp() fills the wheel and starts the countdown. A tap or the end of the time leads to turn(),
// and when the wheel has stopped, the window closes and thereby pays the prize.
class Cornucopia : public BonusGame {
 public:
  Cornucopia() : BonusGame("kelpora/res/plays/Cornucopia.csb") {}

 protected:
  bool setUp() override {
    wonSectorIndex_ = findWonSectorIndex(arguments());
    // Without a winning sector the wheel would have nowhere to stop. Returning false makes start()
    // close the window and pay.
    if (wonSectorIndex_ == kSectorCount) return false;
    const Value sectors = firstFew(arguments()["awardShowData"], kSectorCount);
    for (size_t i = 0; i < sectors.size(); ++i) showSector(i, sectors[i]);
    const Value bestPrizes = itemsOf(arguments()["highAwardId"], arguments()["highAwardCnt"]);
    setShown("Panel_best", !bestPrizes.empty());
    if (!bestPrizes.empty()) showItem(Row(part("Panel_best")), bestPrizes[0]);
    // A tap just ends the wait early, so turn() is reached by the same way as after 3 s and runs
    // once.
    click("Panel_needle", SoundCue::Open, [this] { endWait(); });
    waitForPlayer(3, "Text_time", "倒计时：{}", [this] { turn(); });
    return true;
  }

 private:
  // Eight steps of 45 degrees fill the circle. Sector 3 stands at -135, so turn() has to rotate
  // the wheel by +135 to bring it to the top position of sector 0.
  static float sectorAngle(size_t sectorIndex) { return -45 * float(sectorIndex); }

  // Sectors of the types 1 and 2 show their multiplier, the types 3 to 5 only a picture.
  void showSector(size_t index, const Value& sector) {
    const int64_t sectorType = sector["awardType"].toInt();
    // An incomplete sector leaves a gap. The others keep their places, because the angle comes
    // from the index and not from the number of copies.
    if (!sector.has("lotteryId") || !sector.has("multiple") || sectorType < 1 || sectorType > 5)
      return;
    const Row row = addCopy("Image_wheel", "Panel_sector", index);
    row.node.setRotation(sectorAngle(index));
    row.setText("Text_times", sectorType < 3 ? sector["multiple"].toText() + "倍" : "");
    row.setPicture("Image_look", "kelpora/res/img/kelpora/cornucopiaZhuanPan/look" +
                                     std::to_string(sectorType) + ".png");
  }

  void turn() {
    setShown("Panel_best", false);
    const auto showWin = [this] {
      setShown("Image_flash", true);
      part("Image_flash").runAction(blink(2, 10));
      showEffect("coins", part("Panel_view"), part("Image_wheel").getPosition());
      // The win stays in view for 2 s, then closing the window starts the payment.
      after(2, [this] { removeSelf(); });
    };
    turnWheel(part("Image_wheel"), -sectorAngle(wonSectorIndex_), showWin, 3);
  }

  size_t wonSectorIndex_ = 0;
};

REGISTER_POPUP("popupCornucopiaZhuanPan", Cornucopia, PopupKind::NoBackKey);

void startGame(Catch& caught) {
  const Value& message = caught.message;
  const Value items = itemsOf(message["growId"], message["growCnt"]);
  int64_t coins = 0;
  for (const Value& item : items)
    if (item["growId"].toInt() == Grow::GOLD) coins = item["value"].toInt();
  const size_t sectorIndex = findWonSectorIndex(message);
  // Without a winning sector the multiplier is 0, which still gives the smallest plate, since
  // pay() uses at least 1 for its size.
  const double multiplier =
      sectorIndex < kSectorCount ? message["awardShowData"][sectorIndex]["multiple"].toDouble() : 0;
  const auto prize = std::make_shared<BonusPrize>(caught, coins, multiplier, items);
  // Unlike the constructor's default, this keeps entries with the value 0 and the server's own
  // gold entry.
  prize->listedItems = items;          // exactly as the server sent them
  prize->flyingItems = Value::list();  // nothing flies to the gun
  startBonusGame("popupCornucopiaZhuanPan", "cornucopiaSign", message, prize);
}

// The usual flying coins and plate are switched off, because the prize shows its own in pay().
const bool areRulesAdded = Catch::addRules({.name = "fish_gather_treasure_catch", .itemsField = ""},
                                           {{.hasFlyingCoins = false,
                                             .showsWinPlate = false,
                                             .beforeShowing = clearWonCoins,
                                             .extraStep = startGame}});

}  // namespace
