/*
 * Turns the server's list of ranked players and its awards into rows, and shows such rows as a
 * leaderboard. listPlaces() sorts the players and adds free places, leaderboardRows() joins each
 * place with its award, and showLeaderboard() fills the list from the result. The rows are plain
 * records, so a caller can build or change them before they are shown. A missing player or award
 * is a null value along the whole path.
 */
#include "module/hall2/script/component/RankBoard.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Items.h"

std::vector<Place> listPlaces(const Value& players, int64_t maxPlace) {
  std::vector<Place> places;
  // Players without a positive rank aren't on the board. A `maxPlace` of 0 means no limit here,
  // and no free places are added below.
  for (const Value& player : players)
    if (const int64_t placeNumber = player["rank"].toInt();
        placeNumber > 0 && (!maxPlace || placeNumber <= maxPlace))
      places.push_back({placeNumber, player});
  // Players who share a place keep the server's order. The search below needs the sorted list.
  std::ranges::stable_sort(places, {}, &Place::number);
  // Adds the free places. If two players share the first place, the next one is the third.
  for (int64_t placeNumber = 1; placeNumber <= maxPlace; ++placeNumber) {
    // Counts the players up to this place. With the ranks 1, 1 and 4, two players cover the places
    // 1 and 2, but at 3 the count is still 2, so a free place 3 is inserted before the 4.
    const auto nextPlace = std::ranges::upper_bound(places, placeNumber, {}, &Place::number);
    if (nextPlace - places.begin() < placeNumber) places.insert(nextPlace, Place{placeNumber, {}});
  }
  return places;
}

// The first matching range wins. The result refers into `awards` or to a static null value, so
// `awards` must outlive it.
const Value& awardForPlace(const Value& awards, int64_t placeNumber) {
  static const Value kNoAward;
  const Value* found = std::ranges::find_if(awards, [&](const Value& award) {
    return award["rankMin"].toInt() <= placeNumber && placeNumber <= award["rankMax"].toInt();
  });
  return found == awards.end() ? kNoAward : *found;
}

// Without awards the result is 0, which listPlaces() takes as no limit.
int64_t lastPlaceWithAward(const Value& awards) {
  constexpr int64_t kMaxPlaces = 100;
  int64_t lastPlace = 0;
  for (const Value& award : awards) lastPlace = std::max(lastPlace, award["rankMax"].toInt());
  return std::min(lastPlace, kMaxPlaces);
}

Value leaderboardRows(const Value& players, const Value& awards, int64_t maxPlace,
                      int64_t requiredScore) {
  Value rows = Value::list();
  for (const auto& [placeNumber, player] : listPlaces(players, maxPlace)) {
    const Value& award = awardForPlace(awards, placeNumber);
    // A free place is worth a row only if it has an award.
    if (!player && !award) continue;
    Value items = itemsOf(award);
    // If the place has no award items, the player's own record may name the reward.
    if (player.has("growId") && items.empty()) items = itemsOf(player);
    rows.push({{"rank", placeNumber},
               {"playerId", player ? player["playerId"] : Value()},
               {"name", player ? Value(displayedName(player)) : Value("虚位待补")},
               {"vip", player.has("vip") ? player["vip"].toInt() : 0},
               {"credits", player ? player["credits"].toInt() : requiredScore},
               {"items", items}});
  }
  return rows;
}

void showMedalOrPlace(const Row& row, int64_t placeNumber) {
  const bool hasMedal = placeNumber >= 1 && placeNumber <= 3;
  row.setShown("Image_place", hasMedal);
  row.setShown("Image_rank", hasMedal);
  row.setShown("Text_rank", !hasMedal);
  // The number is also set when it is hidden. Place 2 shows rank/row2.png and rank/2.png instead.
  row.setText("Text_rank", placeNumber);
  if (!hasMedal) return;
  row.setPicture("Image_place", textf("rank/row%d.png", int(placeNumber)));
  row.setPicture("Image_rank", textf("rank/%d.png", int(placeNumber)));
}

void showLeaderboard(const Parts& page, const Value& rows) {
  page.setShown("Text_nolist", rows.empty());
  page.fillList("ListView_ranks", "Panel_rank", rows, [&](const Row& row, const Value& record) {
    showMedalOrPlace(row, record["rank"].toInt());
    row.setText("Text_name", record["name"], 190);
    const int vipLevel = int(record["vip"].toInt());
    row.setShown("Image_vip", vipLevel > 0);
    if (vipLevel > 0) row.setPicture("Image_vip", get_vip_img(vipLevel));
    row.setText("Text_score", record["credits"], 150);
    row.fillPanel(
        "Panel_items", "Panel_item", firstFew(record["items"], 3),
        [](const Row& cell, const Value& item) { showItem(cell, item, kUsualAmountStyle); }, 10);
    // Marks the player's own row. A free place has a null id.
    row.setChosen(record["playerId"] == data().player.getPlayerId());
  });
}

std::string displayedName(const Value& player) {
  if (ChannelData::isNickShow() && player.has("nick")) return player["nick"].toText();
  return player["playerId"].toText();
}

std::string ownPlaceText(const Value& players) {
  for (const Value& player : players)
    if (player["playerId"] == data().player.getPlayerId() && player["rank"].toInt() > 0)
      return player["rank"].toText();
  return "未上榜";
}
