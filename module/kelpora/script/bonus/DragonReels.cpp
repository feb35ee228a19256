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
    reels_.push_back(reel("Panel_big", textf("%06lld", (long long)drops[0].toInt())));
    if (drops.size() > 1)
      reels_.push_back(reel("Panel_little", textf("%05lld", (long long)drops[1].toInt())));
    const Room* room = Room::current();
    const bool isInner = room && room->zone.id != Zone::OuterHall;
    setShown("Image_more", isInner);
    if (!isInner) part("Image_conch").setPosition(part("Image_more").getPosition());
    click("Button_spin", SoundCue::Open, [this] {
      while (isWaiting()) endWait();
    });
    setVisible(false);
    after(1, [this] { setVisible(true); });
    after(1.6, [this] { offer(0); });
    return true;
  }

 private:
  struct Reel {
    std::string digits;
    std::vector<Row> cells;
  };

  Reel reel(std::string_view panel, const std::string& digits) {
    Reel reel{digits, {}};
    fillPanel(
        panel, "Panel_cell", std::vector<Value>(digits.size()),
        [&](Row cell, const Value&) { reel.cells.push_back(cell); }, 6);
    return reel;
  }

  // The countdown shows 0 for one more second.
  void offer(size_t number) {
    setShown("Button_spin", true);
    waitForPlayer(
        3, "Text_time", "转动 {}s",
        [this, number] {
          waitForPlayer(1, "Text_time", "转动 0s", [this, number] { spin(number); }, Clock::Plain);
        },
        Clock::Plain);
  }

  void spin(size_t number) {
    constexpr int kTurning = 1;
    setShown("Button_spin", false);
    double stops = 0.9;
    const Reel& reel = reels_[number];
    for (const Row& cell : reel.cells) {
      auto& digit = cell.part<Label>("Text_digit");
      const auto next = [&digit, shown = int(cell.index)]() mutable {
        digit.setText(std::to_string(++shown % 10));
      };
      digit.runAction(repeatForever(sequence(call(next), wait(0.08))), kTurning);
      stops += cell.index < 3 ? 0.2 : cell.index < 6 ? 0.13 : 0.07;
      after(stops, [&digit, won = reel.digits.substr(cell.index, 1)] {
        digit.stopActionByTag(kTurning);
        digit.setText(won);
        popIn(digit);
      });
    }
    const bool goesOn = number + 1 < reels_.size();
    if (goesOn)
      after(stops,
            [this] { setPicture("Image_more", "kelpora/res/img/kelpora/dragonking/w2.png"); });
    after(stops + 1.3, [this, number, goesOn] { goesOn ? offer(number + 1) : removeSelf(); });
  }

  std::vector<Reel> reels_;
};

REGISTER_POPUP(kReelsPlay, DragonReels, PopupKind::Kept);

}  // namespace
