#include "module/kelpora/script/bonus/gods/GodPopup.h"

#include <map>

#include "engine/draw/Label.h"
#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/bonus/RewardBanner.h"

namespace {

struct GameRow {
  std::string layout;
  MakeGodGame make;
};

std::map<int64_t, GameRow>& games() {
  static std::map<int64_t, GameRow> rows;
  return rows;
}

// Fills the labels with these names. Each layout has only some of them.
void showNumbers(const Parts& game, const Value& caught) {
  const Value& total = caught["godTotalAward"];
  const std::pair<const char*, std::string> texts[] = {
      {"Text_paoBei", caught["bulletLevel"].toText()},
      {"Text_beiLv", "x" + total["goldMulti"].toText("0") + "倍"},
      {"Text_jiFenCount", "x" + std::to_string(amountOf(godPrizes(caught), Grow::YuZhi_Score))}};
  for (const auto& [name, text] : texts)
    for (Node* label : game.all(name)) static_cast<Label*>(label)->setText(text);
}

REGISTER_POPUP("popupYaoChiShenDiPlay", GodPopup, PopupKind::NoBackKey);

}  // namespace

bool addGodGame(int god, std::string layout, MakeGodGame make) {
  return games().emplace(god, GameRow{std::move(layout), std::move(make)}).second;
}

bool GodPopup::begin() {
  const int64_t god = arguments()["godId"].toInt();
  const auto row = games().find(god);
  if (row == games().end()) return false;
  setText("Text_title", godTitle(god));
  setPicture("Image_god", "kelpora/res/zones/gods/god" + std::to_string(god) + ".png");
  Node& layout = part("Panel_game").addChild(loadLayout(row->second.layout));
  showNumbers(Parts(layout), arguments());
  click("But_getAward", SoundCue::Open, [this] { endWait(); });
  game_ = row->second.make(*this, layout);
  return game_->begin();
}

void GodPopup::offer(std::string_view caption, std::string format, std::function<void()> begin) {
  wait(5, caption, std::move(format), [this, begin = std::move(begin)] {
    setEnabled("But_getAward", false);
    begin();
  });
}

void GodPopup::collect() {
  for (Node* node : all("Panel_before")) node->setVisible(false);
  for (Node* node : all("Panel_result")) node->setVisible(true);
  wait(10, "领取奖励", "{}秒后自动领取", [this] { removeSelf(); });
}

void GodPopup::wait(int seconds, std::string_view caption, std::string format,
                    std::function<void()> next) {
  setEnabled("But_getAward", !caption.empty());
  setText("But_getAward", caption.empty() ? "领取奖励" : caption);
  waitForPlayer(seconds, "Text_timeWord", std::move(format), std::move(next));
}
