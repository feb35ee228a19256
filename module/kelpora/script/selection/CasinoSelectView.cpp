// The selection of small games: treasure chests for rich VIP players, and the games that the lobby
// offers for download.
#include "engine/ui/ListView.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/views/hall/GameItemView.h"
#include "module/kelpora/script/selection/SelectView.h"
#include "module/public/script/component/Arrows.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"

namespace {

constexpr int64_t kMinChestGold = 1'000'000;

bool isVip() { return data().player.count(Grow::VIP) > 0; }
bool hasEnoughGold() { return data().player.count(Grow::GOLD) >= kMinChestGold; }

// Shows one card for the chests, followed by a card for each open game. The chest card checks VIP
// level and gold on the spot and only then asks the server, whose reply decides between the chest
// view and a tip.
class CasinoSelectView : public SelectView {
 public:
  CasinoSelectView() : SelectView("casinoselect/LayerCasinoSelect.csb") {}

  void back() override {
    // The view stays open as long as warnIfDownloading() returns true.
    if (!hall().warnIfDownloading()) SelectView::back();
  }

 private:
  void onCreate() override {
    addTopBar();
    // An empty Value counts as false, which is how the row callback tells the chest card from a
    // game.
    Value games = Value::list({Value()});  // the first card is for the chests
    for (const Value& game : data().games.getFishGames())
      if (game["gameOpen"].toBool()) games.push(game);
    fillList("ListView_casino", "Panel_item", games, [this](Row row, const Value& game) {
      row.setShown("Button_box", !game);
      // Game cards end here, so the limit panel and the click below belong to the chest card
      // alone.
      if (game) return void(row.node.addChild(make<GameItemView>(game, Size{300, 376}, 1)));
      // This is decided when the row is filled. Gold and VIP level can change later, so
      // openChests() checks them again.
      row.setShown("Panel_limit", !isVip() || !hasEnoughGold());
      row.click("Button_box", SoundCue::Open, [this] { openChests(); });
    });
    setUpScrollArrows(part<ListView>("ListView_casino"), part("Button_left"), part("Button_right"));
  }

  void openChests() {
    if (hall().warnIfDownloading() || !hall().acceptGameTap()) return;
    // The case that both are missing comes first, as the checks below would name only one of them.
    if (!isVip() && !hasEnoughGold()) return newTip("VIP等级和金币不足");
    if (!isVip()) return newTip("VIP等级需要达到1级以上");
    if (!hasEnoughGold()) return newTip("金币需要达到100万以上");
    askServer(*this, "open_box_info", {}, [](const Value& reply) {
      const int64_t neededGold = reply["conditionGold"].toInt();
      // The server has a minimum of its own: with 1,500,000 gold and a conditionGold of 2,000,000,
      // the player passes the checks above but gets a tip here.
      if (data().player.count(Grow::GOLD) < neededGold)
        newTip("您的金币不足" + amountText(neededGold) + "，不能进行开宝箱游戏哦");
      else if (hall().hasView("OpenBoxView"))
        hall().addView("OpenBoxView", reply);
      else
        newTip("活动尚未开放");
    });
  }
};

}  // namespace

REGISTER_VIEW(CasinoSelectView);
