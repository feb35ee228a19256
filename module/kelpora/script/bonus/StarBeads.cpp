// The bonus game of the ancient dragon: up to four beads roll out one after the other, each with a
// multiplier.
#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/bonus/Conches.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/public/script/component/Motions.h"

namespace {

// Each bead rolls one second less than the one before. With four, the last still has one second.
constexpr size_t kMaxBeads = 4;
constexpr double kRollSeconds = 4;  // from the start of the first bead until all have arrived

// setUp() works out all multipliers in advance, and rollBeads() only schedules the show: the
// beads, then the sums, then the closing. Each of these times counts from the end of the wait.
class StarBeads : public BonusGame {
 public:
  StarBeads() : BonusGame("kelpora/res/plays/StarBeads.csb") {}

 protected:
  bool setUp() override {
    const int64_t cannonLevel = arguments()["bulletLevel"].toInt();
    if (cannonLevel <= 0 || arguments()["conchDrop"].empty()) return false;
    for (const Value& beadConches : arguments()["conchDrop"]) {
      // Each is rounded down separately.
      multipliers_.push_back(beadConches.toInt() * 100 / cannonLevel);
      totalMultiplier_ += multipliers_.back();
    }
    // The total is zero if every bead was rounded down to nothing, and then there must be no
    // division.
    setText("Text_base", totalMultiplier_ ? conchesWonIn(arguments()) / totalMultiplier_ : 0);
    click("Button_begin", SoundCue::Open, [this] { endWait(); });
    waitForPlayer(10, "Text_time", "{}s", [this] { rollBeads(); }, Clock::Local);
    return true;
  }

 private:
  void rollBeads() {
    setEnabled("Button_begin", false);
    const size_t beadCount = std::min(multipliers_.size(), kMaxBeads);
    for (size_t i = 0; i < beadCount; ++i) after(0.5 + double(i), [this, i] { rollBead(i); });
    // All beads arrive at 4.5 seconds, so the sums appear one second later. The window closes 1.2
    // seconds after that.
    after(0.5 + kRollSeconds + 1, [this] {
      setText("Text_sum", totalMultiplier_);
      setText("Text_all", conchesWonIn(arguments()));
      for (const char* labelName : {"Text_sum", "Text_all"}) popIn(part(labelName));
    });
    after(0.5 + kRollSeconds + 2.2, [this] { removeSelf(); });
  }

  // The first bead rolls the farthest.
  void rollBead(size_t index) {
    // The beads travel 640, 480, 320 and 160 in 4, 3, 2 and 1 seconds, so all have the same speed.
    constexpr float kFirstDistance = 640, kDistanceStep = 160;
    const Row bead = addCopy("Panel_beads", "Panel_bead", index);
    bead.setText("Text_times", textf("%d倍", int(multipliers_[index])));
    // A bead starts one second after the one before and rolls one second less, so they arrive
    // together: the third starts at 2.5 and rolls for 2.
    const double rollSeconds = kRollSeconds - double(index);
    Node& ball = bead.part("Image_ball");
    // One full turn per second, whatever the distance. Only the ball turns, so the text on the
    // bead stays upright.
    ball.runAction(rotateBy(rollSeconds, 360 * float(rollSeconds)));
    bead.node.runAction(moveBy(rollSeconds, {kFirstDistance - kDistanceStep * float(index), 0}));
    after(rollSeconds, [bead] {
      bead.setShown("Text_times", true);
      popIn(bead.part("Text_times"));
      showEffect("eggPrize", bead.node, bead.part("Image_ball").getPosition()).setScale(0.35f);
    });
    // A single bead is no chain. The second one, with index 1, shows 2.
    if (!index) return;
    setText("Text_chain", textf("%d连", int(index) + 1));
    setShown("Text_chain", true);
    popIn(part("Text_chain"));
  }

  std::vector<int64_t> multipliers_;
  int64_t totalMultiplier_ = 0;
};

REGISTER_POPUP("popupAncientStart", StarBeads);

}  // namespace
