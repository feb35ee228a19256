// The entrance of the dragon's treasure, a hunt for conches in two halls. Here they are exchanged
// for warheads, so many a day, and the best of a week are ranked.
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Grows.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/utils/ZoneEntry.h"
#include "module/kelpora/script/views/SelectView.h"
#include "module/public/script/component/Arrows.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr Color kEnough{255, 255, 255}, kTooFew{254, 86, 86};

// All that is shown comes from two stores, the treasure's record in fishRooms and the player's
// grows. Both report changes to refreshViews(), which updates the texts and halls every time but
// the two lists only if their content differs.
class DragonSelectView : public SelectView {
 public:
  DragonSelectView() : SelectView("dragonSelect/LayerDragonSelect.csb") {}

 private:
  void onCreate() override {
    showTop().click("Button_back", Cue::Close, [] { transferView(MatchView::SpecialSelect); });
    showGrow(part<Label>("Text_myconch"), Grow::KVOR_CONCH_ID);
    showGrow(part<Label>("Text_dhlNum"), Grow::CONCH_TIMES_STONE_ID);
    click("Button_addExc", Cue::Open, [] { hall().open("showVip"); });
    click("Button_dhl", Cue::Open, [] { showItemView(Grow::CONCH_TIMES_STONE_ID); });
    click("Button_ruls", Cue::Open, [] { showPopup("popupdragonruls"); });
    click("Button_hldr", Cue::Open, [] { showPopup("popupconcher"); });
    // 6 and 10 are the zone ids of the two halls. refreshViews() uses the same pairs of id and
    // button.
    click("But_waiDian", Cue::Open, [this] { onEnroll(6); });
    click("But_neiDian", Cue::Open, [this] { onEnroll(10); });
    // The index of the tab is stored as the week: 0 for this week, 1 for the last one. The list is
    // filled directly, because refreshViews() doesn't look at the tab and would find nothing
    // changed.
    tabs({"But_thisWeek", "But_lastWeek"}, [this](size_t tab) {
      week_ = tab;
      showRankInfo();
    });
    observe(data().fishRooms.changed, [this] { refreshViews(); });
    observe(data().player.changed, [this](int) { refreshViews(); });
    // The observers above react to later changes only, so the first state is shown here.
    refreshViews();
    pollZones();
    askAtMarks(10, 2, [] { cmd("fish_conch_zone_info", {{"gameId", Kelpora::kId}}); });
  }

  static const Value& record() { return data().fishRooms.getDragonTreasureInfo(); }

  // Whose cannon is too weak can unlock a better one where the hall is explained.
  void onEnroll(int hall) {
    // Without a record a tap does nothing. If the treasure is closed, isDragonOpen() has already
    // shown the tip.
    if (!record() || !isDragonOpen()) return;
    // Only a cannon that is too weak leads to the introduction, and only if that popup exists.
    // Other refusals are left to enterZone(), which names the reason in a tip.
    if (hasIntroduction() && data().fishRooms.checkCanGoToZhiDingRoom(hall).noPower)
      showPopup("popupintroduce", hall);
    else
      enterZone(*this, hall);
  }

  void refreshViews() {
    // A negative count is shown as 0.
    setText("Text_excNum", std::max<int64_t>(0, FishRooms::getDragonConchTimes()));
    setText("week_have", "本周海螺：" + plainText(data().player.grow(Grow::CONCH_WEEK_ID)));
    // A rank of 0 or less means that the player isn't on the list.
    const int64_t rank = record()["rank"].toInt();
    setText("rank_num", rank > 0 ? "我的排名：" + std::to_string(rank) : "我的排名：未上榜");
    constexpr int kReady = 2;
    // 0 hides the button. Any other state shows it, and only kReady adds the sign that there is
    // something to collect.
    const int64_t expert = record()["expertState"].toInt();
    setShown("Button_hldr", expert != 0);
    setShown("lingjiang_tip", expert == kReady);
    showHall(6, "But_waiDian", "Text_limit6");
    showHall(10, "But_neiDian", "Text_limit10");
    // A list that stays the same stays as it is: somebody may be about to press something in it.
    if (const Value now = Value::list({record(), data().player.grow(Grow::KVOR_CONCH_ID)});
        now != shown_) {
      // The number of conches belongs to the comparison although it isn't part of the record,
      // because the colours of the costs depend on it.
      shown_ = now;
      showLeftExchangeItem();
      showRankInfo();
    }
  }

  // Its guardian shows itself to whoever may come in.
  void showHall(int zone, const std::string& button, const char* limit) {
    // The minimum may not be known, and then the text stays empty.
    const auto power = data().fishRooms.getClassicRoomMinPower(zone);
    const bool isOpen =
        record()["openState"] == 1 && data().fishRooms.checkCanGoToZhiDingRoom(zone).isGo;
    // The glow is grey unless the treasure is open and this player may enter this hall. With the
    // treasure open and a cannon too weak for zone 10, only the glow of zone 6 can be lit.
    part(button + "/Node_glow").setGrey(!isOpen);
    setText(limit, power ? "炮倍≥" + std::to_string(*power) : "");
  }

  // --- What conches buy ---

  void showLeftExchangeItem() {
    // An `exchangeCount` with this value has no limit, so the badge for limited offers is hidden.
    // As it isn't 0, such an offer also passes the filter below.
    constexpr int kNoLimit = -9;
    Value offers = Value::list();
    // The record holds one array for each field, and the entries with the same index make up one
    // offer. This turns the columns into rows, with the length of `propId` as the number of
    // offers.
    for (size_t i = 0; i < record()["propId"].size(); ++i) {
      Value offer = Value::record();
      for (const char* field :
           {"propId", "propValue", "torpedoConch", "exchangeId", "exchangeCount"})
        offer.set(field, record()[field][i]);
      // An offer that is used up, with a count of 0, is left out.
      if (offer["exchangeCount"].toInt() != 0) offers.push(offer);
    }
    const int64_t conches = data().player.grow(Grow::KVOR_CONCH_ID);
    // `conches` is captured as a number, so the colours keep the amount of this call until the
    // list is filled again.
    fillList("ListView_left", "exchangeItem", offers, [conches](Row row, const Value& offer) {
      const int64_t left = offer["exchangeCount"].toInt(), cost = offer["torpedoConch"].toInt(),
                    count = offer["propValue"].toInt();
      const int prize = int(offer["propId"].toInt());
      row.setShown("Image_xianGou", left != kNoLimit);
      row.setText("Text_word", "剩余次数：" + std::to_string(left));
      showItemIcon(row.part<Sprite>("Image_icon"), prize);
      row.click("Image_icon", [prize] { showItemView(prize); });
      row.setText("iconCount", count > 0 ? itemAmount(prize, count) : "");
      // An offer without a cost has no text for it, and one without an exchange id has no button
      // below.
      row.setShown("Text_cost", !offer["torpedoConch"].isNull());
      row.setText("Text_cost", "消耗:" + std::to_string(cost) + "海螺");
      // Having exactly the cost is enough: with 50 conches, a cost of 50 is white and one of 51 is
      // red.
      row.part<Label>("Text_cost").setTextColor(cost <= conches ? kEnough : kTooFew);
      row.setShown("But_exchange", !offer["exchangeId"].isNull());
      row.part<Button>("But_exchange").setActsWhenPressed(true);
      row.click("But_exchange", Cue::Open,
                [id = offer["exchangeId"]] { showPopup("popuprewardexc", id); });
    });
    showArrows(part<ListView>("ListView_left"), part("Button_left"), part("Button_right"));
  }

  // --- The ranks of a week. Of the last one, only the winners count. ---

  void showRankInfo() {
    constexpr int kMedals = 3;
    // `week_` is the index of the tab, and 1 is the second one, the last week.
    const bool isLast = week_ == 1;
    Value entries = Value::list();
    for (const Value& entry : record()[isLast ? "lastWeekShow" : "weekShow"])
      if (entry.has("startRank") && entry.has("endRank") &&
          (!isLast || entry["endRank"].toInt() <= kMedals))
        entries.push(entry);
    // Tells that there are no ranks, also if all entries were dropped by the filter above.
    setShown("Text_wurank", entries.empty());
    fillList("ListView_right", "Panel_rankItem", entries, [](Row row, const Value& entry) {
      const int64_t first = entry["startRank"].toInt(), last = entry["endRank"].toInt();
      // Only a single place among the first three is a medal. 2 to 2 shows the picture 2.png and a
      // player's name, while 4 to 10 shows "4-10".
      const bool isMedal = first == last && last <= kMedals;
      row.setShown("rank_img", isMedal);
      row.setShown("rank_band", !isMedal);
      if (isMedal) row.setPicture("rank_img", "hall2/res/rank/" + std::to_string(last) + ".png");
      row.setText("rank_band", std::to_string(first) + "-" + std::to_string(last), 72);
      // A band covers several places and names nobody. It tells what it takes to get in: for 4 to
      // 10, the text says that the credits below are needed for the first 10.
      row.setText("Text_name", isMedal ? nameOf(entry) : "进入前" + std::to_string(last) + "所需");
      row.setText("Text_hlnum", "海螺 " + plainText(entry["credits"].toInt()));
      row.fillPanel("Panel_awards", "awardItem", itemsOf(entry), showItem, 4);
    });
  }

  static std::string nameOf(const Value& entry) {
    // The nickname needs both the channel's permission and an entry that has one. Otherwise the
    // player's id stands in for it, or nothing if the id is 0.
    if (ChannelData::isNickShow() && entry.has("nick")) return entry["nick"].toText();
    const int64_t player = entry["playerId"].toInt();
    return player ? std::to_string(player) : "";
  }

  size_t week_ = 0;
  // What the two lists were last filled from. refreshViews() compares it with the current data
  // before it fills them again.
  Value shown_;
};

}  // namespace

REGISTER_VIEW(DragonSelectView);
