// The arena: two races, with their opening hours and the price of a new start.
#include "module/hall2/script/component/Requests.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/room/ZoneEntry.h"
#include "module/kelpora/script/selection/SelectView.h"
#include "module/kelpora/script/tasks/Race.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Shows one card for each of the two races. onCreate builds the cards once through fillRace, and
// refresh then changes only their texts and the button whenever the room data changes.
class PvpSelectView : public SelectView {
 public:
  PvpSelectView() : SelectView("pvpSelect/LayerPvpSelect.csb") {}

 private:
  void onCreate() override {
    addTopBar();
    // The rows carry only an index into kRaces, and fillRace gets the element itself.
    fillPanel("Panel_content", "Panel_race", Value::list({0, 1}),
              [this](Row row, const Value& index) { fillRace(row, kRaces[index.toInt()]); });
    observe(data().fishRooms.changed, [this] { refresh(); });
    refresh();
    pollZones();
    requestEveryMinutes(5, 1, [this] {
      loadFromServer(*this, "fish_match_info", {{"gameId", Kelpora::kId}});
      loadFromServer(*this, "fish_score_zone_info");
    });
  }

  void fillRace(const Row& row, const RaceKind& race) {
    const std::string zoneId = std::to_string(race.zoneId);
    row.setPicture("Image_race", "pvpSelect/card_" + zoneId + ".png");
    row.setPicture("Image_title", "pvpSelect/title_" + zoneId + ".png");
    showFish(row.part("Node_figure"), race.figureName, {280, 220});
    // The card picture and the button do the same, so a race can still be opened by its card while
    // the button is hidden.
    for (const char* button : {"Image_race", "But_challenge"})
      row.click(button, SoundCue::Open, [this, &race] {
        // The handler keeps a reference to the element of kRaces, not a copy.
        runIfZoneAllowed(*this, race.zoneId, [&race] { showPopup(race.mainPopup); });
      });
    // refresh() pairs rows_[i] with kRaces[i], so the rows must be stored in the order of the
    // indexes above.
    rows_.push_back(row);
  }

  void refresh() {
    for (size_t i = 0; i < rows_.size(); ++i) {
      const RaceKind& race = kRaces[i];
      const FishRooms& rooms = data().fishRooms;
      const auto minCannonLevel = rooms.getClassicRoomMinPower(race.zoneId),
                 minVipLevel = rooms.getClassicRoomMinVip(race.zoneId);
      const std::string buttonText = race.enterButtonText();
      // A missing minimum leaves its part out, as does a VIP level of 0. Minimums of 1000 and 3
      // give "炮倍≥1000    vip≥3".
      std::string limits = minCannonLevel ? "炮倍≥" + std::to_string(*minCannonLevel) : "";
      if (minVipLevel.value_or(0) > 0) limits += "    vip≥" + std::to_string(*minVipLevel);
      rows_[i].setText("Text_pao", limits);
      rows_[i].setText("Text_time", race.matchInfo()["startTime"], 440);
      rows_[i].setText("But_challenge", buttonText);
      rows_[i].setShown("But_challenge", !buttonText.empty());
    }
  }

  std::vector<Parts> rows_;
};

}  // namespace

REGISTER_VIEW(PvpSelectView);
