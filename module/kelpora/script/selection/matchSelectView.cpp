// The selection of classic rooms. The one that suits the player's cannon is first.
#include <algorithm>

#include "engine/node/Sprite.h"
#include "engine/ui/ListView.h"
#include "module/config/config.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/room/ZoneEntry.h"
#include "module/kelpora/script/selection/LotteryTicketNode.h"
#include "module/kelpora/script/selection/SelectView.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/component/Arrows.h"

namespace {

// Chooses one of five fixed orders by the cannon level, then leaves out the beginners' zone for
// players who have outgrown it.
Value orderedZoneIds(int64_t cannonLevel, int64_t playerLevel) {
  using enum Zone::Id;
  // Each order starts with the suitable zone and the ones above it, followed by the lower ones
  // from high to low. The coupon zone stays last.
  constexpr Zone::Id kZoneOrders[][7] = {
      {Beginners, Pirates, Demon, Dragon, Gods, Monkey, Coupons},
      {Pirates, Demon, Dragon, Gods, Monkey, Beginners, Coupons},
      {Demon, Dragon, Gods, Monkey, Pirates, Beginners, Coupons},
      {Dragon, Gods, Monkey, Demon, Pirates, Beginners, Coupons},
      {Gods, Monkey, Dragon, Demon, Pirates, Beginners, Coupons}};
  const bool isNewPlayer = playerLevel < 10;
  int orderIndex = 0;
  // Each threshold reached moves one order further, so there must be one threshold fewer than
  // orders. A cannon level of 400 gives 0 for a new player but 1 for others, and 2000 gives 3 for
  // both.
  for (const int minLevel : {isNewPlayer ? 500 : 300, 1000, 2000, 5000})
    orderIndex += cannonLevel >= minLevel;
  Value zoneIds;
  // A player of level 20 with a cannon level of 1500 gets order 2 without the beginners' zone,
  // which leaves six cards.
  for (const Zone::Id zoneId : kZoneOrders[orderIndex])
    if (zoneId != Beginners || isNewPlayer || orderIndex == 0) zoneIds.push(int(zoneId));
  return zoneIds;
}

class matchSelectView : public SelectView {
 public:
  matchSelectView() : SelectView("matchselect/matchSelectView.csb") {}

  void back() override {
    // In the edition with only the fishing game, the back key does nothing here.
    if (!config().isFishingOnlyEdition) SelectView::back();
  }

 private:
  void onCreate() override {
    // Calls transferView directly instead of back(), so the button leads home in that edition,
    // too.
    addTopBar().click("Button_back", SoundCue::Close, [] { transferView(SelectionPage::Home); });
    const PlayerStore& player = data().player;
    // The order is kept as it was when the view opened. A stronger cannon doesn't move the cards
    // afterwards.
    zoneIds_ =
        orderedZoneIds(player.count(Grow::KELPORA_GROW_GUNMAX), player.count(Grow::KVOR_PLAYER_LV));
    fillList("ListView_1", "Panel_1", zoneIds_,
             [this](Row row, const Value& zoneId) { fillCard(row, int(zoneId.toInt())); });
    setUpScrollArrows(part<ListView>("ListView_1"), part("Button_left"), part("Button_right"));
    observe(data().fishRooms.changed, [this] { refreshZone(); });
    pollZones();
  }

  void fillCard(const Row& row, int zoneId) {
    const Zone& zone = tables().zones[zoneId];
    row.setPicture("Button_play", "matchselect/card_" + std::to_string(zoneId) + ".png");
    row.setPicture("Image_title", "matchselect/" + zone.cardTitlePicture + ".png");
    showFish(row.part("Image_spine_bg"), zone.bossFishId, {212, 236});
    showItemIcon(row.part<Sprite>("Image_drop"), zone.cardItemId);
    row.setText("Text_info", levelLimitText(zoneId));
    // Only the coupon zone shows the pool of lottery tickets on its card.
    if (zoneId == Zone::Coupons) row.part("Node_pool").addChild(make<LotteryTicketNode>());
    row.click("Button_play", SoundCue::Open, [this, zoneId] { enterZone(*this, zoneId); });
    row.setShown("Button_info", hasZoneIntroductionPopup());
    row.click("Button_info", SoundCue::Open, [zoneId] { showPopup("popupintroduce", zoneId); });
  }

  // Row i of the list belongs to zoneIds_[i], because the list was filled from the same values.
  // Only the limit texts are renewed.
  void refreshZone() {
    auto& list = part<ListView>("ListView_1");
    for (size_t i = 0; i < zoneIds_.size(); ++i)
      Parts(list.row(i)).setText("Text_info", levelLimitText(int(zoneIds_[i].toInt())));
  }

  Value zoneIds_;
};

}  // namespace

REGISTER_VIEW(matchSelectView);
