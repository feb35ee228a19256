// The selection of classic rooms. The one that suits the player's cannon is first.
#include <algorithm>

#include "engine/draw/Sprite.h"
#include "engine/ui/ListView.h"
#include "module/config/config.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/utils/ZoneEntry.h"
#include "module/kelpora/script/views/LotteryTicketNode.h"
#include "module/kelpora/script/views/SelectView.h"
#include "module/public/script/component/Arrows.h"

namespace {

// Returns the ids of the zones in the order of their cards. Each threshold that the cannon reaches
// moves on by one row of kOrders. A cannon of 1500 at level 12 reaches 300 and 1000, so row 2
// applies and Demon comes first.
Value orderFor(int64_t cannon, int64_t level) {
  using enum Zone::Id;
  constexpr Zone::Id kOrders[][7] = {{Beginners, Pirates, Demon, Dragon, Gods, Monkey, Coupons},
                                     {Pirates, Demon, Dragon, Gods, Monkey, Beginners, Coupons},
                                     {Demon, Dragon, Gods, Monkey, Pirates, Beginners, Coupons},
                                     {Dragon, Gods, Monkey, Demon, Pirates, Beginners, Coupons},
                                     {Gods, Monkey, Dragon, Demon, Pirates, Beginners, Coupons}};
  // New players keep the first row longer. A cannon of 400 starts with Beginners at level 5, but
  // with Pirates at level 12, where Beginners is left out. With a cannon of 200, Beginners stays
  // at any level.
  const bool isNew = level < 10;
  int order = 0;
  // There is one threshold less than there are rows, so the index can't pass the last row.
  for (const int from : {isNew ? 500 : 300, 1000, 2000, 5000}) order += cannon >= from;
  Value zones;
  for (const Zone::Id zone : kOrders[order])
    if (zone != Beginners || isNew || order == 0) zones.push(int(zone));
  return zones;
}

class matchSelectView : public SelectView {
 public:
  matchSelectView() : SelectView("matchselect/matchSelectView.csb") {}

  void back() override {
    // If the fishing game is all there is, the back key does nothing here.
    if (!config().onlyFishGame) SelectView::back();
  }

 private:
  void onCreate() override {
    showTop().click("Button_back", SoundCue::Close, [] { transferView(MatchView::Home); });
    const PlayerStore& player = data().player;
    // Decided once, when the view is created. A better cannon doesn't reorder the cards while they
    // are on the screen, and refreshZone() relies on that.
    zones_ = orderFor(player.grow(Grow::KELPORA_GROW_GUNMAX), player.grow(Grow::KVOR_PLAYER_LV));
    fillList("ListView_1", "Panel_1", zones_,
             [this](Row row, const Value& zone) { fill(row, int(zone.toInt())); });
    showArrows(part<ListView>("ListView_1"), part("Button_left"), part("Button_right"));
    observe(data().fishRooms.changed, [this] { refreshZone(); });
    pollZones();
  }

  void fill(const Row& row, int id) {
    const Zone& zone = tables().zones[id];
    row.setPicture("Button_play", "matchselect/card_" + std::to_string(id) + ".png");
    row.setPicture("Image_title", "matchselect/" + zone.cardTitle + ".png");
    showFish(row.part("Image_spine_bg"), zone.cardBoss, {212, 236});
    showItemIcon(row.part<Sprite>("Image_drop"), zone.cardItem);
    row.setText("Text_info", limitOf(id));
    // Only the card of the coupon room shows the pool, and its node follows the pool by itself.
    if (id == Zone::Coupons) row.part("Node_pool").addChild(make<LotteryTicketNode>());
    row.click("Button_play", SoundCue::Open, [this, id] { enterZone(*this, id); });
    // The button is hidden where the popup that it opens isn't available.
    row.setShown("Button_info", hasIntroduction());
    row.click("Button_info", SoundCue::Open, [id] { showPopup("popupintroduce", id); });
  }

  // Changes only the texts of the limits. The rows stay, so the fish keep moving and the list
  // keeps its position when the zones are polled.
  void refreshZone() {
    auto& list = part<ListView>("ListView_1");
    for (size_t i = 0; i < zones_.size(); ++i)
      Parts(list.row(i)).setText("Text_info", limitOf(int(zones_[i].toInt())));
  }

  // The zone of each row, in the order of the list: row i shows `zones_[i]`.
  Value zones_;
};

}  // namespace

REGISTER_VIEW(matchSelectView);
