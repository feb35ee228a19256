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
constexpr std::span kSpirits{kBeads.data(), kSmallBeads};
constexpr int kRates[kSmallBeads] = {1, 1, 2, 3, 1};
constexpr float kSector = 72, kSpeed = 270;  // degrees, and degrees a second

// The index of a random sector with this value, or the number of sectors if there is none.
size_t anySector(std::span<const int> ring, int64_t what) {
  const auto count = std::ranges::count(ring, what);
  if (!count) return ring.size();
  auto skip = randomBetween<int64_t>(0, count - 1);
  size_t sector = 0;
  while (ring[sector] != what || skip--) ++sector;
  return sector;
}

class BeadWheel : public BonusGame {
 public:
  BeadWheel() : BonusGame("kelpora/res/plays/BeadWheel.csb") {}

 protected:
  bool begin() override {
    const int64_t rate = arguments()["nuwaSpiritRate"].toInt();
    int64_t beads = 0;
    for (const Value& won : goodsOf(arguments()["dropGoodsInfo"])) {
      const int64_t id = won["growId"].toInt();
      if (id == Grow::Sheng_LingZhu) holy_ = won["value"].toInt();
      if (!std::ranges::count(kSpirits, id)) continue;
      bead_ = anySector(kSpirits, id);
      beads = won["value"].toInt();
    }
    rate_ = anySector(kRates, rate);
    if (!beads || rate_ == kSmallBeads) return false;
    for (size_t i = 0; i < kSmallBeads; ++i) {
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
  Row addSector(std::string_view ring, std::string_view look, size_t number) const {
    const Row sector = addCopy(ring, look, number);
    sector.node.setRotation(kSector * float(number));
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
      stop("Image_zhuanPan1", bead_,
           [this] { stop("Image_zhuanPan2", rate_, [this] { after(1, [this] { show(); }); }); });
    });
  }
  void roll() { setText("Text_holy", ++rolled_ % 10); }

  // Turns the ring until the sector is at the top, more slowly at the end.
  void stop(std::string_view name, size_t sector, std::function<void()> then) {
    Node& ring = part(name);
    ring.stopAllActions();
    const float way = 720 - std::fmod(ring.getRotation(), 360.f) - kSector * float(sector);
    ring.runAction(sequence(rotateBy((way - kSector) / kSpeed, way - kSector),
                            ease(Ease::QuadraticOut, rotateBy(2 * kSector / kSpeed, kSector)),
                            call(std::move(then))));
  }

  void show() {
    part("Text_holy").stopAllActions();
    setText("Text_holy", holy_);
    Node& light = part("Image_guang");
    light.setVisible(true);
    light.runAction(blink(2, 10));
    after(3, [this] { removeSelf(); });
  }

  size_t bead_ = 0, rate_ = 0;  // the winning sectors
  int64_t holy_ = 0, rolled_ = 0;
};

REGISTER_POPUP("popupNvWaSecretSeaZP", BeadWheel, PopupKind::Kept);

}  // namespace

void turnBeadWheel(Catch& caught) {
  const auto win = std::make_shared<BonusPrize>(caught, caught.win,
                                                caught.fish.empty() ? 0 : caught.kind().point,
                                                goodsOf(caught.message["dropGoodsInfo"]));
  if (caught.fish.empty()) return win->settle();
  startBonusGame("popupNvWaSecretSeaZP", "beadWheelSign", caught.message, win, IfGameOpen::Waits);
}
