// The bonus game of the dragon king: reels that stop at the digits of the won conches. In the inner
// hall, the last cell can start a second, smaller spin.
#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/draw/Label.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/bonus/Conches.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/public/script/component/Motions.h"

namespace {

class DragonReels : public BonusGame {
 public:
  DragonReels() : BonusGame("kelpora/res/plays/DragonReels.csb") {}

 protected:
  // Stays hidden until the slot machine has flown here from the fish.
  bool begin() override {
    const Value& drops = arguments()["conchDrop"];
    if (drops.empty()) return false;
    reels_.push_back(makeReel("Panel_big", textf("%06lld", (long long)drops[0].toInt())));
    if (drops.size() > 1)
      reels_.push_back(makeReel("Panel_little", textf("%05lld", (long long)drops[1].toInt())));
    const Room* room = Room::current();
    const bool isInnerHall = room && room->zone.id != Zone::OuterHall;
    setShown("Image_more", isInnerHall);
    if (!isInnerHall) part("Image_conch").setPosition(part("Image_more").getPosition());
    click("Button_spin", SoundCue::Open, [this] {
      while (isWaiting()) endWait();
    });
    setVisible(false);
    after(1, [this] { setVisible(true); });
    after(1.6, [this] { offerSpin(0); });
    return true;
  }

 private:
  struct Reel {
    std::string digits;
    std::vector<Row> cells;
  };

  Reel makeReel(std::string_view panel, const std::string& digits) {
    Reel reel{digits, {}};
    fillPanel(
        panel, "Panel_cell", std::vector<Value>(digits.size()),
        [&](Row cell, const Value&) { reel.cells.push_back(cell); }, 6);
    return reel;
  }

  // The countdown shows 0 for one more second.
  void offerSpin(size_t index) {
    setShown("Button_spin", true);
    waitForPlayer(
        3, "Text_time", "转动 {}s",
        [this, index] {
          waitForPlayer(1, "Text_time", "转动 0s", [this, index] { spin(index); }, Clock::Plain);
        },
        Clock::Plain);
  }

  void spin(size_t index) {
    constexpr int kTurnTag = 1;
    setShown("Button_spin", false);
    double stopDelay = 0.9;
    const Reel& reel = reels_[index];
    for (const Row& cell : reel.cells) {
      auto& digit = cell.part<Label>("Text_digit");
      const auto showNextDigit = [&digit, value = int(cell.index)]() mutable {
        digit.setText(std::to_string(++value % 10));
      };
      digit.runAction(repeatForever(sequence(call(showNextDigit), wait(0.08))), kTurnTag);
      stopDelay += cell.index < 3 ? 0.2 : cell.index < 6 ? 0.13 : 0.07;
      after(stopDelay, [&digit, wonDigit = reel.digits.substr(cell.index, 1)] {
        digit.stopActionByTag(kTurnTag);
        digit.setText(wonDigit);
        popIn(digit);
      });
    }
    const bool hasNextReel = index + 1 < reels_.size();
    if (hasNextReel)
      after(stopDelay,
            [this] { setPicture("Image_more", "kelpora/res/img/kelpora/dragonking/w2.png"); });
    after(stopDelay + 1.3,
          [this, index, hasNextReel] { hasNextReel ? offerSpin(index + 1) : removeSelf(); });
  }

  std::vector<Reel> reels_;
};

REGISTER_POPUP(kReelsPopup, DragonReels, PopupKind::NoBackKey);

}  // namespace
