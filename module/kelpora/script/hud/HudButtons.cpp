/*
 * Collects the descriptions of a room's buttons and turns them into nodes. addHudButton fills one
 * registry shared by all rooms; EdgeButtons builds the edge buttons from it, while hudButtons
 * returns copies for code that builds a row itself. Both leave out buttons that don't fit the
 * zone, and showHudButton makes the node and keeps its red dot up to date.
 */
#include "module/kelpora/script/hud/HudButtons.h"

#include <algorithm>

#include "engine/draw/Label.h"
#include "engine/layout/Layout.h"
#include "engine/ui/Button.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/utils/RedManager.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/component/RedDot.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/ScreenFit.h"

namespace {

// A static inside the function is created on first use, so initialisers in other source files can
// register buttons in whatever order they run.
std::vector<HudButton>& allButtons() {
  static std::vector<HudButton> buttons;
  return buttons;
}

// The single buttons at the edges. The server can switch them on and off while the player is here.
class EdgeButtons : public Node {
 public:
  explicit EdgeButtons(Room& room) {
    Node &left = addHudSide(*this, Corner::Left), &right = addHudSide(*this, Corner::Right);
    for (const HudButton& button : allButtons()) {
      // Only the zone decides whether a button is created. One that is switched off is created
      // too, but hidden, so that a later switch can show it.
      if (button.row != HudButton::Edge || (button.inZone && !button.inZone(room.zone))) continue;
      Node& shown = showHudButton(button.place.side == Corner::Left ? left : right, button);
      room.part<HudEdges>()->add(shown, button.place);
      // Keeps a reference into the registry, so all buttons must be registered before a room is
      // built: a later push_back could move them.
      const auto refresh = [&shown, &button](std::string_view) { shown.setVisible(button.isOn()); };
      data().switches.changed.connect(&shown, refresh);
      refresh({});
    }
  }
};
REGISTER_ROOM_PART(EdgeButtons, RoomLayer::Hud);

}  // namespace

bool addHudButton(HudButton button) {
  allButtons().push_back(std::move(button));
  // The result lets a constant at namespace scope trigger the registration.
  return true;
}

// A button without a feature is always on and has no red dot.
bool HudButton::isOn() const { return feature.empty() || data().switches.isOn(feature); }
bool HudButton::hasRedDot() const {
  return !feature.empty() && redManager().getRedStateWithKey(feature);
}

std::vector<HudButton> hudButtons(HudButton::Row row, const Zone& zone) {
  std::vector<HudButton> buttons;
  std::ranges::copy_if(allButtons(), std::back_inserter(buttons), [&](const HudButton& button) {
    return button.row == row && button.isOn() && (!button.inZone || button.inZone(zone));
  });
  // Buttons with the same order stay in the order of their registration.
  std::ranges::stable_sort(buttons, {}, &HudButton::order);
  return buttons;
}

Node& addHudSide(Node& part, Corner corner, const std::string& layout) {
  const float inset = corner == Corner::Left ? OFFSET_FOR_IPX.x : -OFFSET_FOR_IPX.x;
  return addBar(part, layout, corner, {inset, 0});
}

Node& showHudButton(Node& parent, const HudButton& button, Vec2 place) {
  Node& shown = parent.addChild(loadLayout("kelpora/res/hud/Button.csb"), 0, button.name);
  // Makes place the middle of the button, which also stays fixed when a caller scales it.
  shown.setAnchorPoint({0.5f, 0.5f});
  shown.setPosition(place);
  const Row row(shown, 0);
  // The root of the layout must be a Button; the cast throws otherwise.
  dynamic_cast<Button&>(shown).setPictures(button.picture);
  row.setText("Text_name", button.text);
  row.click(SoundCue::Open, button.open);
  // Copies the button, because callers such as GoldMedal pass a temporary that is gone when the
  // signal fires.
  const auto refresh = [&shown, button](std::string_view) { setRedDot(shown, button.hasRedDot()); };
  redManager().changed.connect(&shown, refresh);
  refresh({});
  return shown;
}

// An end time of 0 or less hides the time and stops a countdown that may still run on the label.
void showTimeOn(Node& button, int64_t endTime, std::function<void()> ended, bool withHours) {
  const Parts parts(button);
  auto& label = parts.part<Label>("Text_time");
  parts.setShown("Panel_time", endTime > 0);
  parts.setShown("Text_time", endTime > 0);
  if (endTime <= 0) return stopCountdown(label);
  showCountdown(label, endTime, std::move(ended), [withHours](int64_t secondsLeft) {
    return timeText(secondsLeft, withHours ? TimeStyle::Clock : TimeStyle::ShortClock);
  });
}

void toggleRow(Node& row) {
  constexpr double kOpenSeconds = 5;
  // Drops the old timer. A row opened at second 0, closed at 2 and opened again at 4 would
  // otherwise close at 5 instead of 9.
  row.stopAllActions();
  row.setVisible(!row.isVisible());
  if (row.isVisible()) row.performWithDelay([&row] { row.setVisible(false); }, kOpenSeconds);
}

Node& addToRow(Node& row, HudButton button, Vec2 place) {
  // Wraps the button's own action so that the row is hidden before the window opens.
  button.open = [&row, open = std::move(button.open)] {
    row.setVisible(false);
    open();
  };
  return showHudButton(row, button, place);
}
