#include "module/kelpora/script/bonus/BeadWheel.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"
#include "module/public/script/utils/Random.h"

namespace {

// The sectors of the rings, clockwise from the top, where the result is.
constexpr std::span kSpirits{kBeads.data(), kSmallBeadKinds};
constexpr int kRates[kSmallBeadKinds] = {1, 1, 2, 3, 1};
constexpr float kSectorAngle = 72, kSpeed = 270;  // degrees, and degrees a second

// The index of a random sector with this value, or the number of sectors if there is none.
size_t randomSector(std::span<const int> ring, int64_t value) {
  const auto count = std::ranges::count(ring, value);
  if (!count) return ring.size();
  auto skip = randomBetween<int64_t>(0, count - 1);
  size_t sector = 0;
  while (ring[sector] != value || skip--) ++sector;
  return sector;
}

class BeadWheel : public BonusGame {
 public:
  BeadWheel() : BonusGame("kelpora/res/plays/BeadWheel.csb") {}

 protected:
  bool begin() override {
    const int64_t rate = arguments()["nuwaSpiritRate"].toInt();
    int64_t beads = 0;
    for (const Value& item : goodsOf(arguments()["dropGoodsInfo"])) {
      const int64_t id = item["growId"].toInt();
      if (id == Grow::Sheng_LingZhu) holyBeads_ = item["value"].toInt();
      if (!std::ranges::count(kSpirits, id)) continue;
      beadSector_ = randomSector(kSpirits, id);
      beads = item["value"].toInt();
    }
    rateSector_ = randomSector(kRates, rate);
    if (!beads || rateSector_ == kSmallBeadKinds) return false;
    for (size_t i = 0; i < kSmallBeadKinds; ++i) {
      const Row bead = addSector("Image_zhuanPan1", "Panel_bead", i);
      showItemIcon(bead.part<Sprite>("Image_icon"), kSpirits[i]);
      bead.setText("Text_word", "x" + std::to_string(beads / rate));
      addSector("Image_zhuanPan2", "Panel_rate", i)
          .setText("Text_num", "x" + std::to_string(kRates[i]));
    }
    click("Button_begin", SoundCue::Open, [this] { endWait(); });
    waitForPlayer(5, "Text_time", "开始{}s", [this] { spin(); });
    return true;
  }

 private:
  Row addSector(std::string_view ring, std::string_view hiddenNode, size_t index) const {
    const Row sector = addCopy(ring, hiddenNode, index);
    sector.node.setRotation(kSectorAngle * float(index));
    return sector;
  }

  void spin() {
    setEnabled("Button_begin", false);
    setText("Text_time", "开始");
    setShown("Text_time", true);
    after(0.2, [this] {
      for (const char* ring : {"Image_zhuanPan1", "Image_zhuanPan2"})
        part(ring).runAction(repeatForever(rotateBy(1, kSpeed)));
      part("Text_holy").runAction(repeatForever(sequence(call([this] { roll(); }), wait(0.1))));
    });
    after(1.2, [this] {
      stop("Image_zhuanPan1", beadSector_, [this] {
        stop("Image_zhuanPan2", rateSector_, [this] { after(1, [this] { showResult(); }); });
      });
    });
  }
  void roll() { setText("Text_holy", ++shownDigit_ % 10); }

  // Turns the ring until the sector is at the top, more slowly at the end.
  void stop(std::string_view name, size_t sector, std::function<void()> done) {
    Node& ring = part(name);
    ring.stopAllActions();
    const float angle = 720 - std::fmod(ring.getRotation(), 360.f) - kSectorAngle * float(sector);
    ring.runAction(
        sequence(rotateBy((angle - kSectorAngle) / kSpeed, angle - kSectorAngle),
                 ease(Ease::QuadraticOut, rotateBy(2 * kSectorAngle / kSpeed, kSectorAngle)),
                 call(std::move(done))));
  }

  void showResult() {
    part("Text_holy").stopAllActions();
    setText("Text_holy", holyBeads_);
    Node& light = part("Image_guang");
    light.setVisible(true);
    light.runAction(blink(2, 10));
    after(3, [this] { removeSelf(); });
  }

  size_t beadSector_ = 0, rateSector_ = 0;  // the winning sectors
  int64_t holyBeads_ = 0, shownDigit_ = 0;
};

REGISTER_POPUP("popupNvWaSecretSeaZP", BeadWheel, PopupKind::NoBackKey);

}  // namespace

void turnBeadWheel(Catch& caught) {
  const auto win = std::make_shared<BonusPrize>(caught, caught.win,
                                                caught.fish.empty() ? 0 : caught.kind().point,
                                                goodsOf(caught.message["dropGoodsInfo"]));
  if (caught.fish.empty()) return win->settle();
  startBonusGame("popupNvWaSecretSeaZP", "beadWheelSign", caught.message, win, IfGameOpen::Waits);
}
