// The entrance of the dragon's treasure, where players hunt for conches in two halls. In this view
// they exchange conches for warheads, a limited number a day, and see the weekly ranking.
#include "engine/node/Actions.h"
#include "engine/ui/ListView.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Grows.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/component/RankBoard.h"
#include "module/hall2/script/component/Requests.h"
#include "module/hall2/script/component/YuanMark.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/ZoneEntry.h"
#include "module/kelpora/script/selection/SelectView.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/utils/Prompt.h"
#include "module/kelpora/script/zones/conch/ConchOffers.h"

namespace {

// A change in the fish rooms or the player leads to refreshViews, which works out the texts, hints
// and hall buttons anew from these two stores. The view itself keeps just the chosen week and the
// treasure info last used for the ranking.
class DragonSelectView : public SelectView {
 public:
  DragonSelectView() : SelectView("dragonSelect/LayerDragonSelect.csb") {}

 private:
  void onCreate() override {
    addTopBar().click("Button_back", SoundCue::Close, [] {
      // Leaving with conches still in hand goes through the prompt registered below the class, and
      // its button does the same transferView as the other branch.
      if (data().player.count(Grow::KVOR_CONCH_ID) > 0)
        showPopup("popupConchExit");
      else
        transferView(SelectionPage::SpecialZones);
    });
    showConchCounts(*this);
    showConchOffers(*this);
    click("Button_ruls", SoundCue::Open, [] { showPopup("popupdragonruls"); });
    click("Button_hldr", SoundCue::Open, [] { showPopup("popupconcher"); });
    part("lingjiang_tip")
        .runAction(repeatForever(sequence(scaleTo(0.1, 0.8f, 1.2f), scaleTo(0.1, 1.2f, 0.8f),
                                          scaleTo(0.1, 1), wait(1))));
    click("But_waiDian", SoundCue::Open, [this] { enterHall(Zone::OuterHall); });
    click("But_neiDian", SoundCue::Open, [this] { enterHall(Zone::InnerHall); });
    setTabs({"But_thisWeek", "But_lastWeek"}, [this](size_t tab) {
      // The index has to be stored first because showRankInfo reads it to choose the week. The
      // jump comes last, so that the newly filled list starts at its top.
      weekTabIndex_ = tab;
      showRankInfo();
      part<ListView>("ListView_right").jumpToPercent(0);
    });
    observe(data().fishRooms.changed, [this] { refreshViews(); });
    observe(data().player.changed, [this](int) { refreshViews(); });
    refreshViews();
    pollZones();
    requestEveryMinutes(10, 2, [this] {
      loadFromServer(*this, "fish_conch_zone_info", {{"gameId", Kelpora::kId}});
    });
  }

  static const Value& treasureInfo() { return data().fishRooms.getDragonTreasureInfo(); }

  // If the player's cannon level is too low, opens the introduction of the hall: he can unlock a
  // higher level there.
  void enterHall(int zoneId) {
    // No treasure info means the tap does nothing. With it, openState 0 or 2 ends in a tip, and
    // only 1 lets the player through.
    if (!treasureInfo() || !checkDragonHallsAreOpen()) return;
    if (hasZoneIntroductionPopup() &&
        data().fishRooms.checkCanGoToZhiDingRoom(zoneId).neededCannonLevel)
      showPopup("popupintroduce", zoneId);
    else
      enterZone(*this, zoneId);
  }

  void refreshViews() {
    setText("week_have", "本周海螺：" + fullCountText(data().player.count(Grow::CONCH_WEEK_ID)));
    const int64_t ownRank = treasureInfo()["rank"].toInt();
    setText("rank_num", ownRank > 0 ? "我的排名：" + std::to_string(ownRank) : "我的排名：未上榜");
    // In the popup for conch experts the states count differently: there 1 is claimable.
    constexpr int kClaimableState = 2;
    // State 0 hides the button and the hint, 2 shows both, and any other state shows the button
    // alone.
    const int64_t expertState = treasureInfo()["expertState"].toInt();
    setShown("Button_hldr", expertState != 0);
    setShown("lingjiang_tip", expertState == kClaimableState);
    refreshHallButton(Zone::OuterHall, "But_waiDian", "Text_limit6");
    refreshHallButton(Zone::InnerHall, "But_neiDian", "Text_limit10");
    // The list is filled again only if it has changed, since the player may be about to press
    // something in it.
    if (shownTreasureInfo_ != treasureInfo()) {
      // The comparison covers the whole treasure info, so a new own rank or open state refills the
      // list too. Switching tabs goes straight to showRankInfo, since the info stays the same
      // then.
      shownTreasureInfo_ = treasureInfo();
      showRankInfo();
    }
  }

  // The hall is grey if the player can't enter it.
  void refreshHallButton(int zoneId, const std::string& buttonName, const char* limitLabelName) {
    const auto minCannonLevel = data().fishRooms.getClassicRoomMinPower(zoneId);
    const bool canEnter = treasureInfo()["openState"] == 1 &&
                          data().fishRooms.checkCanGoToZhiDingRoom(zoneId).canEnter;
    // Grey is only a look here. The button keeps its click handler, and enterHall decides again
    // what a tap does.
    part(buttonName + "/Node_glow").setGrey(!canEnter);
    setText(limitLabelName, minCannonLevel ? "炮倍≥" + std::to_string(*minCannonLevel) : "");
  }

  // --- The ranking of this week, or the first three places of last week ---

  void showRankInfo() {
    constexpr int kMedalCount = 3;
    const bool isLastWeek = weekTabIndex_ == 1;
    // Entries that lack one of the two ranks are dropped in both weeks. For last week the end rank
    // must also be 3 or less: 3 to 3 stays, 4 to 10 goes.
    Value entries = Value::list();
    for (const Value& entry : treasureInfo()[isLastWeek ? "lastWeekShow" : "weekShow"])
      if (entry.has("startRank") && entry.has("endRank") &&
          (!isLastWeek || entry["endRank"].toInt() <= kMedalCount))
        entries.push(entry);
    setShown("Text_wurank", entries.empty());
    fillList("ListView_right", "Panel_rankItem", entries, [](Row row, const Value& entry) {
      const int64_t startRank = entry["startRank"].toInt(), endRank = entry["endRank"].toInt();
      // A medal needs a single place among the first three. An entry for 2 to 2 gets medal 2 and
      // the player's name; 4 to 10 gets the text "4-10" and, in place of a name, the line about
      // reaching the first 10.
      const bool hasMedal = startRank == endRank && endRank <= kMedalCount;
      showMedalOrPlace(row, hasMedal ? endRank : 0);
      if (!hasMedal)
        row.setText("Text_rank", std::to_string(startRank) + "-" + std::to_string(endRank), 72);
      row.setText("Text_name",
                  hasMedal ? nameOf(entry) : "进入前" + std::to_string(endRank) + "所需", 118);
      row.setText("Text_hlnum", "海螺 " + fullCountText(entry["credits"].toInt()));
      row.fillPanel("Panel_awards", "awardItem", itemsOf(entry), showAward, 4);
    });
  }

  static void showAward(const Row& row, const Value& item) {
    showItem(row, item);
    createYuanMark(row.node, item);
  }

  // Falls back from the nickname, if the channel shows it and the entry has one, to the player's
  // id, and with an id of 0 to an empty text.
  static std::string nameOf(const Value& entry) {
    if (ChannelData::isNickShow() && entry.has("nick")) return entry["nick"].toText();
    const int64_t playerId = entry["playerId"].toInt();
    return playerId ? std::to_string(playerId) : "";
  }

  // Position in the tab list of onCreate: 0 is this week, 1 is last week.
  size_t weekTabIndex_ = 0;
  Value shownTreasureInfo_;
};

// The constant exists for its initializer, which registers the prompt when the program starts. The
// key must equal the one onCreate passes to showPopup.
const bool isExitPromptAdded = addPrompt("popupConchExit", [](const Value&) {
  return Prompt{"您还有海螺未兑换，是否退出？\n（海螺会在每日0点清空）",
                [] { transferView(SelectionPage::SpecialZones); }};
});

}  // namespace

REGISTER_VIEW(DragonSelectView);
