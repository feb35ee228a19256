/*
 * Shows the panel of a special zone from the options that were added under its node name. The
 * options must be in the map before the room creates its parts, because the registration below
 * checks there whether the zone gets a panel. The constructor then lays the panel out once with
 * build(), fills it with show() and requests the records. Later changes of the data only schedule
 * a redraw, which calls show() again.
 */
#include "module/kelpora/script/zones/ZonePanel.h"

#include <map>

#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/zones/ZoneView.h"
#include "module/public/script/component/Redraw.h"
#include "module/public/script/utils/ScreenFit.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

// The map is created on the first call, so addZonePanel() can be used by initializers of globals
// in other files, whatever their order. std::less<> allows a search by string_view.
std::map<std::string, ZonePanelOptions, std::less<>>& allOptions() {
  static std::map<std::string, ZonePanelOptions, std::less<>> optionsByNode;
  return optionsByNode;
}

class SpecialPlayUILayer : public Node, Parts {
 public:
  // The result of find() is used without a check. The condition in REGISTER_ROOM_PART ensures that
  // the entry exists.
  explicit SpecialPlayUILayer(Room& room)
      : room_(room), options_(allOptions().find(room.zone.hudPanel)->second) {
    const Size size = room.getContentSize();
    // The node gets the name from the zone, and zonePanelNode() finds it by that name.
    Node& panelNode = addChild(loadLayout("kelpora/res/zones/Panel.csb"), 0, room.zone.hudPanel);
    const float scale = windowScale();
    panelNode.setPosition(size.width / 2, size.height - 36 * scale);
    panelNode.setScale(scale);
    root_ = &panelNode;
    build();
    data().player.changed.connect(this, [this](int growId) {
      // A change of gold alone doesn't redraw the panel, so a text or glow that depends on gold
      // would become outdated.
      if (growId != Grow::GOLD) redraw_.schedule();
    });
    data().zoneRecords.changed.connect(this, [this] { redraw_.schedule(); });
    data().fishRooms.changed.connect(this, [this] { redraw_.schedule(); });
    show();
    requestRecords();
  }

 private:
  // Some of the records restart at midnight.
  void requestRecords() {
    for (const std::string& request : room_.zone.panelRequests) loadFromServer(*this, request);
    // The extra second makes sure that the new day has begun when the requests are sent. Each call
    // schedules the next one, so this goes on as long as the panel exists.
    performWithDelay([this] { requestRecords(); }, double(secondsToNextDay() + 1));
  }

  void build() {
    part("Image_glow").runAction(repeatForever(sequence(fadeTo(0.7, 120), fadeTo(0.7, 255))));
    // The key in the options comes before that of the zone. If both are empty, the panel doesn't
    // react to taps.
    const std::string popupKey = *options_.popupKey ? options_.popupKey : room_.zone.popupKey;
    if (!popupKey.empty())
      click("Image_touch", SoundCue::Open, [this, popupKey] {
        if (!ignoresTaps()) showPopup(popupKey);
      });
    setShown("Bar_filled", options_.getFilledPercent);
    setShown("Image_about", options_.textIconItemId);
    if (options_.textIconItemId) setPicture("Image_about", itemIconPath(options_.textIconItemId));
    const bool hasButton = *options_.button.text || options_.button.getText;
    setShown("Button_open", hasButton);
    if (!hasButton) return;
    // The button needs space on the right, so the counts, the text and the bar move to the left.
    // The counts move by 70 from their place in the layout, the others get a fixed position.
    part("Panel_counts").setPosition(part("Panel_counts").getPosition() - Vec2{70, 0});
    for (const char* name : {"Text_word", "Bar_filled"}) part(name).setPosition({-70, 0});
    click("Button_open", SoundCue::Open, [this] {
      if (ignoresTaps()) return;
      if (options_.button.onClick)
        options_.button.onClick(room_);
      else
        showPopup(room_.zone.popupKey);
    });
  }

  bool ignoresTaps() const { return options_.ignoresTaps && options_.ignoresTaps(); }

  // Runs on every redraw, so it only sets what can change. Whether the bar and the button exist
  // was decided in build().
  void show() {
    const size_t itemCount = options_.itemIds.size();
    showOwnedCounts(*this, "Panel_counts", itemCount == 1 ? "Panel_single" : "Panel_count",
                    options_.itemIds, itemCount > 5 ? 1 : 12);
    if (options_.getText) setText("Text_word", options_.getText());
    if (options_.getFilledPercent)
      part<LoadingBar>("Bar_filled").setPercent(options_.getFilledPercent());
    setShown("Image_glow", options_.isGlowing && options_.isGlowing());
    if (const auto& button = options_.button; *button.text || button.getText) {
      setText("Button_open", button.getText ? button.getText() : button.text);
      const bool isReadyNow = button.isReady && button.isReady();
      // Without isReady, the button is bright but doesn't shine. With it, the button is bright and
      // shines, or is grey and doesn't. setBright() changes only the look, so a grey button still
      // gets taps.
      part<Button>("Button_open").setBright(!button.isReady || isReadyNow);
      setShown("Skeleton_ready", isReadyNow);
    }
  }

  Room& room_;
  const ZonePanelOptions options_;
  Redraw redraw_{*this, [this] { show(); }};
};
REGISTER_ROOM_PART(SpecialPlayUILayer, RoomLayer::Hud,
                   [](const Zone& zone) { return allOptions().contains(zone.hudPanel); });

}  // namespace

// Returns false if the name is already taken; the earlier options stay.
bool addZonePanel(std::string_view nodeName, const ZonePanelOptions& options) {
  return allOptions().emplace(nodeName, options).second;
}

Node* zonePanelNode(const Room& room) {
  const auto* layer = room.part<SpecialPlayUILayer>();
  return layer ? layer->findChild(room.zone.hudPanel) : nullptr;
}
