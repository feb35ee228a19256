/*
 * Keeps a table from god number to layout and game factory, and runs the chosen game inside one
 * shared window. The game files fill the table through addGodGame() while their static constants
 * are initialised. When the window opens, setUp() looks up the message's godId, loads the layout
 * into Panel_game, fills its number labels and hands over to the game. The game calls waitForTap()
 * and finally offerPrizes(). Both use the same button and countdown, and differ in what happens
 * when the wait ends.
 */
#include "module/kelpora/script/bonus/gods/GodPopup.h"

#include <map>

#include "engine/layout/Layout.h"
#include "engine/node/Label.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/bonus/RewardBanner.h"

namespace {

struct GodGameEntry {
  std::string layoutPath;
  MakeGodGame makeGame;
};

// The map is a local static so that it exists at the first call. Entries are added by static
// initialisers in other source files, whose order isn't defined.
std::map<int64_t, GodGameEntry>& registeredGames() {
  static std::map<int64_t, GodGameEntry> entries;
  return entries;
}

// Fills the labels with these names. Each layout has only some of them.
void showNumbers(const Parts& gameParts, const Value& message) {
  const Value& totalAward = message["godTotalAward"];
  const std::pair<const char*, std::string> texts[] = {
      {"Text_paoBei", message["bulletLevel"].toText()},
      {"Text_beiLv", "x" + totalAward["goldMulti"].toText("0") + "倍"},
      {"Text_jiFenCount", "x" + std::to_string(amountOf(godPrizes(message), Grow::YuZhi_Score))}};
  // A label that the layout lacks is skipped, and one that occurs several times is filled
  // everywhere. The cast requires that nodes with these names are labels.
  for (const auto& [labelName, text] : texts)
    for (Node* label : gameParts.findAll(labelName)) static_cast<Label*>(label)->setText(text);
}

REGISTER_POPUP("popupYaoChiShenDiPlay", GodPopup, PopupKind::NoBackKey);

}  // namespace

bool addGodGame(int godId, std::string layoutPath, MakeGodGame makeGame) {
  // The first game registered for a god stays. A second one with the same number is dropped, and
  // the result is false.
  return registeredGames()
      .emplace(godId, GodGameEntry{std::move(layoutPath), std::move(makeGame)})
      .second;
}

bool GodPopup::setUp() {
  const int64_t godId = arguments()["godId"].toInt();
  const auto entry = registeredGames().find(godId);
  if (entry == registeredGames().end()) return false;
  setText("Text_title", godTitle(godId));
  setPicture("Image_god", "kelpora/res/zones/gods/god" + std::to_string(godId) + ".png");
  Node& layout = part("Panel_game").addChild(loadLayout(entry->second.layoutPath));
  showNumbers(Parts(layout), arguments());
  // The handler only ends the current wait, so it serves both for starting the game and for
  // collecting the prizes.
  click("But_getAward", SoundCue::Open, [this] { endWait(); });
  game_ = entry->second.makeGame(*this, layout);
  return game_->setUp();
}

void GodPopup::waitForTap(std::string_view caption, std::string countdownFormat,
                          std::function<void()> afterWait) {
  setButtonAndWait(5, caption, std::move(countdownFormat),
                   [this, afterWait = std::move(afterWait)] {
                     // The button stays disabled while the game plays its animation, until another
                     // wait enables it.
                     setEnabled("But_getAward", false);
                     afterWait();
                   });
}

void GodPopup::offerPrizes() {
  for (Node* node : findAll("Panel_before")) node->setVisible(false);
  for (Node* node : findAll("Panel_result")) node->setVisible(true);
  setButtonAndWait(10, "领取奖励", "{}秒后自动领取", [this] { removeSelf(); });
}

void GodPopup::setButtonAndWait(int seconds, std::string_view caption, std::string countdownFormat,
                                std::function<void()> afterWait) {
  setEnabled("But_getAward", !caption.empty());
  // An empty caption still leaves a text on the disabled button, the same one that offerPrizes()
  // uses later.
  setText("But_getAward", caption.empty() ? "领取奖励" : caption);
  waitForPlayer(seconds, "Text_timeWord", std::move(countdownFormat), std::move(afterWait));
}
