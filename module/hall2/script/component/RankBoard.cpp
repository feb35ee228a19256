#include "module/hall2/script/component/RankBoard.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Items.h"

std::vector<Place> listPlaces(const Value& players, int64_t maxPlace) {
  std::vector<Place> board;
  for (const Value& player : players)
    if (const int64_t place = player["rank"].toInt(); place > 0 && (!maxPlace || place <= maxPlace))
      board.push_back({place, player});
  std::ranges::stable_sort(board, {}, &Place::number);
  // Adds the free places. If two players share the first place, the next one is the third.
  for (int64_t place = 1; place <= maxPlace; ++place) {
    const auto nextPlayer = std::ranges::upper_bound(board, place, {}, &Place::number);
    if (nextPlayer - board.begin() < place) board.insert(nextPlayer, Place{place, {}});
  }
  return board;
}

const Value& awardOf(const Value& awards, int64_t place) {
  static const Value kNoAward;
  const Value* found = std::ranges::find_if(awards, [&](const Value& award) {
    return award["rankMin"].toInt() <= place && place <= award["rankMax"].toInt();
  });
  return found == awards.end() ? kNoAward : *found;
}

int64_t lastPlaceWithAward(const Value& awards) {
  constexpr int64_t kMaxPlaces = 100;
  int64_t last = 0;
  for (const Value& award : awards) last = std::max(last, award["rankMax"].toInt());
  return std::min(last, kMaxPlaces);
}

Value placeRows(const Value& players, const Value& awards, int64_t maxPlace,
                int64_t requiredScore) {
  Value places = Value::list();
  for (const auto& [place, player] : listPlaces(players, maxPlace)) {
    const Value& award = awardOf(awards, place);
    if (!player && !award) continue;
    Value items = itemsOf(award);
    if (player.has("growId") && items.empty()) items = itemsOf(player);
    places.push({{"rank", place},
                 {"playerId", player ? player["playerId"] : Value()},
                 {"name", player ? Value(displayedName(player)) : Value("虚位待补")},
                 {"vip", player.has("vip") ? player["vip"].toInt() : 0},
                 {"credits", player ? player["credits"].toInt() : requiredScore},
                 {"items", items}});
  }
  return places;
}

void showPlace(const Row& row, int64_t place) {
  const bool hasMedal = place >= 1 && place <= 3;
  row.setShown("Image_place", hasMedal);
  row.setShown("Image_rank", hasMedal);
  row.setShown("Text_rank", !hasMedal);
  row.setText("Text_rank", place);
  if (!hasMedal) return;
  row.setPicture("Image_place", textf("rank/row%d.png", int(place)));
  row.setPicture("Image_rank", textf("rank/%d.png", int(place)));
}

void showPlaces(const Parts& page, const Value& places) {
  page.fillList("ListView_ranks", "Panel_rank", places, [&](const Row& row, const Value& place) {
    showPlace(row, place["rank"].toInt());
    row.setText("Text_name", place["name"], 190);
    const int vip = int(place["vip"].toInt());
    row.setShown("Image_vip", vip > 0);
    if (vip > 0) row.setPicture("Image_vip", get_vip_img(vip));
    row.setText("Text_score", place["credits"], 150);
    row.fillPanel(
        "Panel_items", "Panel_item", firstFew(place["items"], 3),
        [](const Row& cell, const Value& item) { showItem(cell, item, kUsualStyle); }, 10);
    row.setChosen(place["playerId"] == data().player.getPlayerId());
  });
}

std::string displayedName(const Value& player) {
  if (ChannelData::isNickShow() && player.has("nick")) return player["nick"].toText();
  return player["playerId"].toText();
}

std::string ownPlace(const Value& players) {
  for (const Value& player : players)
    if (player["playerId"] == data().player.getPlayerId() && player["rank"].toInt() > 0)
      return player["rank"].toText();
  return "未上榜";
}
