/*
 * Collects the buttons that other code registers and turns them into nodes. Single buttons at the
 * edges are made with the room and follow the server's switches, while hudButtons() hands out the
 * other groups as a filtered, sorted list. Both edge buttons and those in rows are built by
 * createHudButton(), which also keeps the red dot current.
 */
#include "module/kelpora/script/room/HudButtons.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Label.h"
#include "engine/ui/Button.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/component/RedDot.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/ScreenFit.h"

namespace {

// A static inside the function exists from the first call on, so buttons can be registered during
// the start of the program in whatever order the files are initialized.
std::vector<HudButton>& allButtons() {
  static std::vector<HudButton> buttons;
  return buttons;
}

// The single buttons at the edges. The server can switch them on and off while the player is here.
class EdgeButtons : public Node {
 public:
  explicit EdgeButtons(Room& room) {
    Node &leftLayout = addHudLayout(*this, Side::Left),
         &rightLayout = addHudLayout(*this, Side::Right);
    for (const HudButton& button : allButtons()) {
      if (button.group != HudButton::Edge || (button.isInZone && !button.isInZone(room.zone)))
        continue;
      // The node is made even if its feature is off, because the switch may turn it on later;
      // until then it is only hidden.
      Node& buttonNode =
          createHudButton(button.place.side == Side::Left ? leftLayout : rightLayout, button);
      room.part<HudEdges>()->placeAtEdge(buttonNode, button.place);
      // Refers to the entry in the shared list, not to a copy. Registering another button could
      // move the entries, so all registrations must be done before a room is made.
      const auto refresh = [&buttonNode, &button](std::string_view) {
        buttonNode.setVisible(button.isOn());
      };
      data().switches.changed.connect(&buttonNode, refresh);
      // The signal reports only changes, so the first state is set by hand.
      refresh({});
    }
  }
};
REGISTER_ROOM_PART(EdgeButtons, RoomLayer::Hud);

}  // namespace

bool registerHudButton(HudButton button) {
  allButtons().push_back(std::move(button));
  return true;
}

bool HudButton::isOn() const { return feature.empty() || data().switches.isOn(feature); }
bool HudButton::hasRedDot() const {
  return !feature.empty() && redManager().getRedStateWithKey(feature);
}

std::vector<HudButton> hudButtons(HudButton::Group group, const Zone& zone) {
  std::vector<HudButton> buttons;
  std::ranges::copy_if(allButtons(), std::back_inserter(buttons), [&](const HudButton& button) {
    // The switches are read at the time of the call; the returned copies don't disappear if a
    // feature is switched off afterwards.
    return button.group == group && button.isOn() && (!button.isInZone || button.isInZone(zone));
  });
  // Buttons with equal order stay in the order of their registration.
  std::ranges::stable_sort(buttons, {}, &HudButton::order);
  return buttons;
}

Node& addHudLayout(Node& part, Side side, const std::string& layout) {
  // The sign differs so that a positive offset moves both layouts inwards.
  const float inset = side == Side::Left ? OFFSET_FOR_IPX.x : -OFFSET_FOR_IPX.x;
  return addBar(part, layout, side, {inset, 0});
}

Node& createHudButton(Node& parent, const HudButton& button, Vec2 position) {
  Node& buttonNode = parent.addChild(loadLayout("kelpora/res/hud/Button.csb"), 0, button.name);
  buttonNode.setAnchorPoint({0.5f, 0.5f});
  buttonNode.setPosition(position);
  const Row row(buttonNode);
  // The root of the layout must be a Button, or this cast throws.
  auto& pressable = dynamic_cast<Button&>(buttonNode);
  pressable.setPictures(button.picture);
  row.setText("Text_name", button.text);
  row.click(SoundCue::Open, button.open);
  // The label is partly outside of the button.
  row.click("Text_name", SoundCue::None, [&pressable] { pressable.click(); });
  // The button is copied here, unlike in EdgeButtons, because the caller's object may be gone when
  // the signal comes; addToRow() passes its own parameter.
  const auto refresh = [&buttonNode, button](std::string_view) {
    setRedDot(buttonNode, button.hasRedDot());
  };
  redManager().changed.connect(&buttonNode, refresh);
  refresh({});
  return buttonNode;
}

void showTimeLeft(Node& button, int64_t endTime, std::function<void()> ended, bool withHours) {
  const Parts parts(button);
  auto& label = parts.part<Label>("Text_time");
  parts.setShown("Panel_time", endTime > 0);
  parts.setShown("Text_time", endTime > 0);
  // The label may still be counting from an earlier call, so hiding it isn't enough.
  if (endTime <= 0) return stopCountdown(label);
  showCountdown(label, endTime, std::move(ended), [withHours](int64_t secondsLeft) {
    return timeText(secondsLeft, withHours ? TimeStyle::Clock : TimeStyle::ShortClock);
  });
}

void toggleRow(Node& row) {
  constexpr double kOpenSeconds = 5;
  // Cancels the closing that an earlier opening has planned. Otherwise a row opened at 0 s, closed
  // at 3 s and opened again at 4 s would close at 5 s instead of 9 s. Other actions of the row
  // end, too.
  row.stopAllActions();
  row.setVisible(!row.isVisible());
  if (row.isVisible()) row.performWithDelay([&row] { row.setVisible(false); }, kOpenSeconds);
}

Node& addToRow(Node& row, HudButton button, Vec2 position) {
  // The old handler is moved into the new one before it is replaced. The row is hidden first, then
  // the button's own action runs.
  button.open = [&row, open = std::move(button.open)] {
    row.setVisible(false);
    open();
  };
  return createHudButton(row, button, position);
}
