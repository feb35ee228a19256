// The bonus game after a boss of the NvWa zone was caught: a wheel with three rings. They show the
// kind of spirit bead that the player wins, its multiplier, and in the middle the number of holy
// beads.
#include <algorithm>
#include <cmath>
#include <span>

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/public/script/utils/Random.h"

namespace {

// The sectors of the rings, clockwise from the top, where the result is.
constexpr std::span kSpiritBeads{kBeadIds.data(), kSpiritBeadKindCount};
constexpr int kMultipliers[kSpiritBeadKindCount] = {1, 1, 2, 3, 1};
constexpr float kSectorAngle = 72, kTurnSpeed = 270;  // degrees, and degrees a second

// The index of a random sector with this value, or the number of sectors if there is none.
size_t randomSectorIndex(std::span<const int> ringValues, int64_t value) {
  const auto matchCount = std::ranges::count(ringValues, value);
  if (!matchCount) return ringValues.size();
  auto matchesToSkip = randomBetween<int64_t>(0, matchCount - 1);
  size_t sectorIndex = 0;
  while (ringValues[sectorIndex] != value || matchesToSkip--) ++sectorIndex;
  return sectorIndex;
}

class BeadWheel : public BonusGame {
 public:
  BeadWheel() : BonusGame("kelpora/res/plays/BeadWheel.csb") {}

 protected:
  bool setUp() override {
    const int64_t multiplier = arguments()["nuwaSpiritRate"].toInt();
    int64_t beadCount = 0;
    for (const Value& item : droppedItems(arguments()["dropGoodsInfo"])) {
      const int64_t id = item["growId"].toInt();
      if (id == Grow::Sheng_LingZhu) holyBeadCount_ = item["value"].toInt();
      if (!std::ranges::count(kSpiritBeads, id)) continue;
      beadSectorIndex_ = randomSectorIndex(kSpiritBeads, id);
      beadCount = item["value"].toInt();
    }
    multiplierSectorIndex_ = randomSectorIndex(kMultipliers, multiplier);
    if (!beadCount || multiplierSectorIndex_ == kSpiritBeadKindCount) return false;
    for (size_t i = 0; i < kSpiritBeadKindCount; ++i) {
      const Row sector = addSector("Image_zhuanPan1", "Panel_bead", i);
      showItemIcon(sector.part<Sprite>("Image_icon"), kSpiritBeads[i]);
      sector.setText("Text_word", "x" + std::to_string(beadCount / multiplier));
      addSector("Image_zhuanPan2", "Panel_rate", i)
          .setText("Text_num", "x" + std::to_string(kMultipliers[i]));
    }
    click("Button_begin", SoundCue::Open, [this] { endWait(); });
    waitForPlayer(5, "Text_time", "开始{}s", [this] { spin(); });
    return true;
  }

 private:
  Row addSector(std::string_view ringName, std::string_view templateName, size_t index) const {
    const Row sector = addCopy(ringName, templateName, index);
    sector.node.setRotation(kSectorAngle * float(index));
    return sector;
  }

  void spin() {
    setEnabled("Button_begin", false);
    setText("Text_time", "开始");
    setShown("Text_time", true);
    after(0.2, [this] {
      for (const char* ringName : {"Image_zhuanPan1", "Image_zhuanPan2"})
        part(ringName).runAction(repeatForever(rotateBy(1, kTurnSpeed)));
      part("Text_holy")
          .runAction(repeatForever(sequence(call([this] { showNextDigit(); }), wait(0.1))));
    });
    after(1.2, [this] {
      stopRing("Image_zhuanPan1", beadSectorIndex_, [this] {
        stopRing("Image_zhuanPan2", multiplierSectorIndex_,
                 [this] { after(1, [this] { showResult(); }); });
      });
    });
  }
  void showNextDigit() { setText("Text_holy", ++shownDigit_ % 10); }

  // Turns the ring until the sector is at the top, more slowly at the end.
  void stopRing(std::string_view ringName, size_t sectorIndex, std::function<void()> done) {
    Node& ring = part(ringName);
    ring.stopAllActions();
    const float turnAngle =
        720 - std::fmod(ring.getRotation(), 360.f) - kSectorAngle * float(sectorIndex);
    ring.runAction(
        sequence(rotateBy((turnAngle - kSectorAngle) / kTurnSpeed, turnAngle - kSectorAngle),
                 ease(Ease::QuadraticOut, rotateBy(2 * kSectorAngle / kTurnSpeed, kSectorAngle)),
                 call(std::move(done))));
  }

  void showResult() {
    part("Text_holy").stopAllActions();
    setText("Text_holy", holyBeadCount_);
    Node& light = part("Image_guang");
    light.setVisible(true);
    light.runAction(blink(2, 10));
    after(3, [this] { removeSelf(); });
  }

  size_t beadSectorIndex_ = 0, multiplierSectorIndex_ = 0;  // the winning sectors
  int64_t holyBeadCount_ = 0, shownDigit_ = 0;
};

REGISTER_POPUP("popupNvWaSecretSeaZP", BeadWheel, PopupKind::NoBackKey);

void startBeadWheel(Catch& caught) {
  const auto prize = std::make_shared<BonusPrize>(
      caught, caught.wonCoins, caught.fishList.empty() ? 0 : caught.firstFishKind().baseValue,
      droppedItems(caught.message["dropGoodsInfo"]));
  if (caught.fishList.empty()) return prize->pay();
  startBonusGame("popupNvWaSecretSeaZP", "beadWheelSign", caught.message, prize,
                 IfSameGameOpen::StartLater);
}
constexpr int kBossType = 5;  // the bossType of the bosses that start it
const bool isBossGameAdded = addBossGame(kBossType, startBeadWheel);

}  // namespace
