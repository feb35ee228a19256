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

struct Board {
  const char *button, *scoreTitle, *note;
  int type;  // the server's number
};
constexpr Board kBoards[] = {
    {"Button_wealth", "累积金币", "注：财富榜每小时更新一次，根据当前用户金币排名进行统计。", 1},
    {"Button_banker", "坐庄次数", "注：坐庄榜每周二6点更新，根据玩家坐庄次数进行排名。", 3},
    {"Button_burst", "爆庄次数", "注：爆庄榜每周二6点更新，根据玩家爆庄次数进行排名。", 2},
    {"Button_victims", "被爆次数", "注：被爆榜每月一号6点更新，根据玩家被爆庄次数进行排名。", 4},
};

class RankView : public ViewBase {
 public:
  RankView() : ViewBase("hall2/res/rank/LayerRank.csb") {}

 protected:
  void onCreate() override {
    closeByMask();
    std::vector<std::string> buttons;
    for (const Board& board : kBoards) buttons.emplace_back(board.button);
    setTabs(buttons, [this](size_t tab) { choose(kBoards[tab]); });
    observe(data().rank.changed, [this](int type) {
      if (type == type_) show(data().rank.getRank(type));
    });
    observe(loginManager().loggedIn, [this](const Value&) { requestIfOld(); });
  }

 private:
  void choose(const Board& board) {
    type_ = board.type;
    part<ListView>("ListView").jumpToPercent(0);
    setText("Text_info", board.scoreTitle);
    setText("Text_notice", board.note);
    requestIfOld();
    if (const Value& cachedBoard = data().rank.getRank(type_)) return show(cachedBoard);
    for (const char* name : {"my_item", "Text_nolist"}) setShown(name, false);
    showLoadingInstead(part("ListView"), [this] { requestIfOld(); });
  }
  void requestIfOld() const {
    if (!data().rank.isCurrent(type_)) cmd("game_rank_seach", {{"rankType", type_}});
  }

  void show(const Value& board) {
    const bool hasRanks = !board["ranks"].empty();
    hideLoading(part("ListView"));
    setShown("ListView", hasRanks);
    setShown("my_item", hasRanks);
    setShown("Text_nolist", !hasRanks);
    std::vector<Value> ranks(board["ranks"].begin(), board["ranks"].end());
    std::ranges::stable_sort(ranks, {}, [](const Value& entry) { return entry["rank"].toInt(); });
    fillList("ListView", "Panel_item", ranks, fillRow);

    const auto& player = data().player;
    const auto ownEntry = std::ranges::find_if(
        ranks, [&](const Value& entry) { return entry["playerId"] == player.getPlayerId(); });
    Node& ownRow = part("my_item");
    fillRow(Row(ownRow, 0), ownEntry != ranks.end()
                                ? *ownEntry
                                : Value{{"name", player.getPlayer()["nick"]},
                                        {"playerId", player.getPlayerId()},
                                        {"logo", player.grow(Grow::PLAYER_LOGO)},
                                        {"vipLevel", player.getMemberInfo().level}});
  }

  // If the player has no rank, he isn't on the leaderboard.
  static void fillRow(Row row, const Value& player) {
    constexpr AmountStyle kScoreStyle{10'000, 2, "万", "亿"};
    const int64_t rank = player["rank"].toInt();
    showPlace(row, rank);
    if (!rank) row.setText("Text_rank", "20+");
    row.setText("Text_name", player["name"], 370);
    row.setText("Text_num", "ID:" + player["playerId"].toText());
    row.setText("Label_text", rank ? amountText(player["score"].toInt(), kScoreStyle) : "未上榜");
    Node& avatar = row.part("Image_header");
    avatar.removeAllChildren();
    showHead(avatar.addChild(newHeadCell()), int(player["logo"].toInt()),
             int(player["vipLevel"].toInt()));
  }

  int type_ = 1;
};

}  // namespace

REGISTER_VIEW(RankView);
