#include "module/kelpora/script/zones/ZonePanel.h"

#include <map>

#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/zones/ZoneView.h"
#include "module/public/script/component/Redraw.h"
#include "module/public/script/utils/ScreenFit.h"

namespace {

std::map<std::string, ZonePanel, std::less<>>& panels() {
  static std::map<std::string, ZonePanel, std::less<>> panelsByNode;
  return panelsByNode;
}

class SpecialPlayUILayer : public Node, Parts {
 public:
  explicit SpecialPlayUILayer(Room& room)
      : room_(room), panel_(panels().find(room.zone.hudPanel)->second) {
    const Size size = room.getContentSize();
    Node& panel = addChild(loadLayout("kelpora/res/zones/Panel.csb"), 0, room.zone.hudPanel);
    const float scale = windowScale();
    panel.setPosition(size.width / 2, size.height - 36 * scale);
    panel.setScale(scale);
    root_ = &panel;
    build();
    data().player.changed.connect(this, [this](int growId) {
      if (growId != Grow::GOLD) redraw_.soon();
    });
    data().zones.changed.connect(this, [this] { redraw_.soon(); });
    data().fishRooms.changed.connect(this, [this] { redraw_.soon(); });
    show();
    for (const std::string& request : room.zone.hudAsks) load(*this, request);
  }

 private:
  void build() {
    part("Image_glow").runAction(repeatForever(sequence(fadeTo(0.7, 120), fadeTo(0.7, 255))));
    const std::string popup = *panel_.popup ? panel_.popup : room_.zone.window;
    if (!popup.empty())
      click("Image_touch", SoundCue::Open, [this, popup] {
        if (!ignoresTaps()) showPopup(popup);
      });
    setShown("Bar_filled", panel_.filledPercent);
    setShown("Image_about", panel_.textItem);
    if (panel_.textItem) setPicture("Image_about", itemIcon(panel_.textItem));
    const bool hasButton = *panel_.button.text || panel_.button.getText;
    setShown("Button_open", hasButton);
    if (!hasButton) return;
    part("Panel_counts").setPosition(part("Panel_counts").getPosition() - Vec2{70, 0});
    for (const char* name : {"Text_word", "Bar_filled"}) part(name).setPosition({-70, 0});
    click("Button_open", SoundCue::Open, [this] {
      if (ignoresTaps()) return;
      panel_.button.act ? panel_.button.act(room_) : void(showPopup(room_.zone.window));
    });
  }

  bool ignoresTaps() const { return panel_.ignoresTaps && panel_.ignoresTaps(); }

  void show() {
    const size_t kinds = panel_.items.size();
    showCounts(*this, "Panel_counts", kinds == 1 ? "Panel_single" : "Panel_count", panel_.items,
               kinds > 5 ? 1 : 12);
    if (panel_.getText) setText("Text_word", panel_.getText());
    if (panel_.filledPercent) part<LoadingBar>("Bar_filled").setPercent(panel_.filledPercent());
    setShown("Image_glow", panel_.glows && panel_.glows());
    if (const auto& button = panel_.button; *button.text || button.getText) {
      setText("Button_open", button.getText ? button.getText() : button.text);
      const bool isReady = button.isReady && button.isReady();
      part<Button>("Button_open").setBright(!button.isReady || isReady);
      setShown("Skeleton_ready", isReady);
    }
  }

  Room& room_;
  const ZonePanel panel_;
  Redraw redraw_{*this, [this] { show(); }};
};
REGISTER_ROOM_PART(SpecialPlayUILayer, RoomLayer::Hud,
                   [](const Zone& zone) { return panels().contains(zone.hudPanel); });

}  // namespace

bool addZonePanel(std::string_view node, const ZonePanel& panel) {
  return panels().emplace(node, panel).second;
}

Node* zonePanel(const Room& room) {
  const auto* layer = room.part<SpecialPlayUILayer>();
  return layer ? layer->findChild(room.zone.hudPanel) : nullptr;
}
