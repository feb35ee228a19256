// The bonus game of the dragon king: reels that stop at the digits of the won conches. In the inner
// hall, the last cell can start a second, smaller spin.
#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/bonus/Conches.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/public/script/component/Motions.h"

namespace {

// setUp() prepares one panel of digits, or two if the message has a second amount. Each panel goes
// through offerSpin() and spin(); spin() then offers the next panel or closes the window, which
// pays the prize.
class DragonReels : public BonusGame {
 public:
  DragonReels() : BonusGame("kelpora/res/plays/DragonReels.csb") {}

 protected:
  // Stays hidden until the slot machine has flown here from the fish.
  bool setUp() override {
    const Value& wonConchCounts = arguments()["conchDrop"];
    if (wonConchCounts.empty()) return false;
    // Padded with zeros, so 1200 becomes "001200". A number with more digits isn't cut: the panel
    // gets as many cells as the text has characters.
    digitPanels_.push_back(
        makeDigitPanel("Panel_big", textf("%06lld", (long long)wonConchCounts[0].toInt())));
    if (wonConchCounts.size() > 1)
      digitPanels_.push_back(
          makeDigitPanel("Panel_little", textf("%05lld", (long long)wonConchCounts[1].toInt())));
    const Room* room = Room::current();
    const bool isInnerHall = room && room->zone.id != Zone::OuterHall;
    setShown("Image_more", isInnerHall);
    // Image_more is hidden here, so the conch moves into its place.
    if (!isInnerHall) part("Image_conch").setPosition(part("Image_more").getPosition());
    // offerSpin() chains two waits. The first endWait() starts the one that shows 0, and the loop
    // ends that too, so one tap spins immediately.
    click("Button_spin", SoundCue::Open, [this] {
      while (isWaiting()) endWait();
    });
    setVisible(false);
    after(1, [this] { setVisible(true); });
    after(1.6, [this] { offerSpin(0); });
    return true;
  }

 private:
  // The digit at position i belongs to the cell with the index i.
  struct DigitPanel {
    std::string digits;
    std::vector<Row> cells;
  };

  DigitPanel makeDigitPanel(std::string_view panelName, const std::string& digits) {
    DigitPanel digitPanel{digits, {}};
    fillPanel(
        panelName, "Panel_cell", std::vector<Value>(digits.size()),
        [&](Row cell, const Value&) { digitPanel.cells.push_back(cell); }, 6);
    return digitPanel;
  }

  // The countdown shows 0 for one more second.
  void offerSpin(size_t panelIndex) {
    setShown("Button_spin", true);
    waitForPlayer(
        3, "Text_time", "转动 {}s",
        [this, panelIndex] {
          waitForPlayer(
              1, "Text_time", "转动 0s", [this, panelIndex] { spin(panelIndex); }, Clock::Local);
        },
        Clock::Local);
  }

  void spin(size_t panelIndex) {
    constexpr int kTurnTag = 1;
    setShown("Button_spin", false);
    // Grows from cell to cell, so the reels stop from left to right. Six cells stop after 1.1,
    // 1.3, 1.5, 1.63, 1.76 and 1.89 s.
    double stopDelay = 0.9;
    const DigitPanel& digitPanel = digitPanels_[panelIndex];
    for (const Row& cell : digitPanel.cells) {
      auto& digitLabel = cell.part<Label>("Text_digit");
      // Starts from the index of the cell, so neighbours show different digits while turning: the
      // first cell begins with 1, the second with 2.
      const auto showNextDigit = [&digitLabel, digit = int(cell.index)]() mutable {
        digitLabel.setText(std::to_string(++digit % 10));
      };
      digitLabel.runAction(repeatForever(sequence(call(showNextDigit), wait(0.08))), kTurnTag);
      stopDelay += cell.index < 3 ? 0.2 : cell.index < 6 ? 0.13 : 0.07;
      after(stopDelay, [&digitLabel, wonDigit = digitPanel.digits.substr(cell.index, 1)] {
        // The turning has to stop first, or its next step would overwrite the won digit. The tag
        // is looked up on this label, so the cells can share one number.
        digitLabel.stopActionByTag(kTurnTag);
        digitLabel.setText(wonDigit);
        popIn(digitLabel);
      });
    }
    const bool hasNextPanel = panelIndex + 1 < digitPanels_.size();
    if (hasNextPanel)
      after(stopDelay,
            [this] { setPicture("Image_more", "kelpora/res/img/kelpora/dragonking/w2.png"); });
    // By now stopDelay is the time of the last cell. With six cells the next step comes after 1.89
    // + 1.3 = 3.19 s, when the whole number has been readable for a moment.
    after(stopDelay + 1.3, [this, panelIndex, hasNextPanel] {
      hasNextPanel ? offerSpin(panelIndex + 1) : removeSelf();
    });
  }

  std::vector<DigitPanel> digitPanels_;
};

REGISTER_POPUP(kReelsPopup, DragonReels, PopupKind::NoBackKey);

}  // namespace
