// The selection of rooms with special rules: the dragon's treasure, which has a selection of its
// halls, and the secret sea of NvWa.
#include "engine/node/Sprite.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/room/ZoneEntry.h"
#include "module/kelpora/script/selection/SelectView.h"

namespace {

// Each row is built from a zone record of the tables and a title picture. Its limit text is the
// only part that changes later.
class SpecialSelectView : public SelectView {
 public:
  SpecialSelectView() : SelectView("specialselect/specialselectLayer.csb") {}

 private:
  void onCreate() override {
    addTopBar();
    const Value rows = Value::list({{{"zone", int(Zone::OuterHall)}, {"title", "title_lgxb"}},
                                    {{"zone", int(Zone::Nvwa)}, {"title", "title_nwmh"}}});
    fillPanel("PlayView", "Panel_Item", rows, [this](Row row, const Value& record) {
      // The reference points into the tables, which is why showLimit below may keep it after this
      // callback has returned.
      const Zone& zone = tables().zones[int(record["zone"].toInt())];
      row.setPicture("Button_Play", "specialselect/card_" + std::to_string(zone.id) + ".png");
      row.setPicture("Image_name", "specialselect/" + record["title"].toText() + ".png");
      showFish(row.part("Panel_Icon"), zone.bossFishId, {320, 300});
      showItemIcon(row.part<Sprite>("Image_sIcon"), zone.cardItemId);
      row.click("Button_Play", SoundCue::Open, [this, zoneId = zone.id] {
        // The outer hall isn't entered from here. It leads to a choice among the dragon's halls,
        // while the other zone is entered directly.
        zoneId == Zone::OuterHall ? showDragonHalls(*this) : enterZone(*this, zoneId);
      });
      // The row is captured by value, because this function runs again long after the row callback
      // is over.
      const auto showLimit = [row, &zone] {
        const auto minCannonLevel = data().fishRooms.getClassicRoomMinPower(zone.id);
        // If the room data has no minimum for the zone, the level limit from the table is shown
        // instead.
        row.setText("Text_paobei",
                    "炮倍≥" + std::to_string(minCannonLevel.value_or(zone.levelLimit)));
      };
      data().fishRooms.changed.connect(&row.node, showLimit);
      showLimit();
    });
    pollZones();
  }
};

}  // namespace

REGISTER_VIEW(SpecialSelectView);
