// The leaderboards, and the player's own place on each.
#include <algorithm>

#include "engine/ui/ListView.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/component/RankBoard.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/RankData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/component/Waiting.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/Amounts.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// One tab of the screen: the node of its button, the texts above and below the list, and the type
// to request.
struct Board {
  const char *button, *scoreTitle, *note;
  int type;  // the server's number
};
// The position here is the tab's index, which differs from the type: the second tab requests type
// 3.
constexpr Board kBoards[] = {
    {"Button_wealth", "累积金币", "注：财富榜每小时更新一次，根据当前用户金币排名进行统计。", 1},
    {"Button_banker", "坐庄次数", "注：坐庄榜每周二6点更新，根据玩家坐庄次数进行排名。", 3},
    {"Button_burst", "爆庄次数", "注：爆庄榜每周二6点更新，根据玩家爆庄次数进行排名。", 2},
    {"Button_victims", "被爆次数", "注：被爆榜每月一号6点更新，根据玩家被爆庄次数进行排名。", 4},
};

// Shows one board at a time from the records in data().rank. Choosing a tab shows the stored
// record at once, even an old one, and requests a newer one if needed. The reply changes the data,
// and the observer then fills the list again.
class RankView : public ViewBase {
 public:
  RankView() : ViewBase("hall2/res/rank/LayerRank.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap(SoundCue::Click);
    std::vector<std::string> buttonNames;
    for (const Board& board : kBoards) buttonNames.emplace_back(board.button);
    setTabs(buttonNames, [this](size_t tab) { chooseBoard(kBoards[tab]); });
    // A reply for a board that the player has left meanwhile isn't drawn. chooseBoard() finds it
    // in the data later.
    observe(data().rank.changed, [this](int boardType) {
      if (boardType == boardType_) showBoard(data().rank.getRank(boardType));
    });
    // A request may have been lost with the connection, so this asks again for the board on
    // display.
    observe(loginManager().loggedInOrReconnected, [this](const Value&) { requestIfOld(); });
  }

 private:
  void chooseBoard(const Board& board) {
    // Set first, because requestIfOld() and the observer go by this type.
    boardType_ = board.type;
    // The boards share one list, so it would otherwise keep the scroll position of the previous
    // board.
    part<ListView>("ListView").jumpToPercent(0);
    setText("Text_info", board.scoreTitle);
    setText("Text_notice", board.note);
    requestIfOld();
    if (const Value& cachedBoard = data().rank.getRank(boardType_)) return showBoard(cachedBoard);
    // Nothing is stored for this board yet, so what belongs to the previous one is hidden until
    // showBoard() runs.
    for (const char* name : {"my_item", "Text_nolist"}) setShown(name, false);
    showLoadingInPlaceOf(part("ListView"), [this] { requestIfOld(); });
  }
  void requestIfOld() const {
    // Going back and forth between tabs sends nothing as long as the record is up to date.
    if (!data().rank.isUpToDate(boardType_)) cmd("game_rank_seach", {{"rankType", boardType_}});
  }

  // A record without entries hides the list and the player's own row, and shows Text_nolist
  // instead.
  void showBoard(const Value& boardRecord) {
    const bool hasEntries = !boardRecord["ranks"].empty();
    hideLoading(part("ListView"));
    setShown("ListView", hasEntries);
    setShown("my_item", hasEntries);
    setShown("Text_nolist", !hasEntries);
    std::vector<Value> entries(boardRecord["ranks"].begin(), boardRecord["ranks"].end());
    // Sorts a copy by place, because the record itself is const.
    std::ranges::stable_sort(entries, {}, [](const Value& entry) { return entry["rank"].toInt(); });
    fillList("ListView", "Panel_item", entries, fillRow);

    const auto& player = data().player;
    const auto ownEntry = std::ranges::find_if(
        entries, [&](const Value& entry) { return entry["playerId"] == player.getPlayerId(); });
    Node& ownRow = part("my_item");
    // The substitute for a player who isn't listed has no rank or score. Its rank reads as 0, so
    // fillRow() shows "20+" and no amount.
    fillRow(Row(ownRow), ownEntry != entries.end()
                             ? *ownEntry
                             : Value{{"name", player.getPlayer()["nick"]},
                                     {"playerId", player.getPlayerId()},
                                     {"logo", player.count(Grow::PLAYER_LOGO)},
                                     {"vipLevel", player.getMemberInfo().level}});
  }

  // If the player has no rank, he isn't on the leaderboard.
  static void fillRow(Row row, const Value& entry) {
    const int64_t rank = entry["rank"].toInt();
    showMedalOrPlace(row, rank);
    // Comes after showMedalOrPlace(), so that this text is the one that stays for rank 0.
    if (!rank) row.setText("Text_rank", "20+");
    row.setText("Text_name", entry["name"], 370);
    row.setText("Text_num", "ID:" + entry["playerId"].toText());
    row.setText("Label_text",
                rank ? amountText(entry["score"].toInt(), kTwoDecimalsAmountStyle) : "未上榜");
    Node& avatar = row.part("Image_header");
    // The player's own row is filled again with each record, and the heads would pile up without
    // this.
    avatar.removeAllChildren();
    showHead(avatar.addChild(newHeadCell()), int(entry["logo"].toInt()),
             int(entry["vipLevel"].toInt()));
  }

  // Type of the board on display, not its index in kBoards. It starts with the type of the first
  // tab.
  int boardType_ = 1;
};

}  // namespace

REGISTER_VIEW(RankView);
