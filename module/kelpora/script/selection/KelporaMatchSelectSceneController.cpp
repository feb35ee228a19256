#include "module/kelpora/script/selection/KelporaMatchSelectSceneController.h"

#include "host/Host.h"
#include "module/game/def/Grow.h"
#include "module/game/def/VQSceneDef.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/TaskData.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/KelporaUI.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/room/ZoneEntry.h"
#include "module/kelpora/script/selection/Greeting.h"
#include "module/kelpora/script/selection/PatternSelectView.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/scenestack/SceneBase.h"
#include "module/sdk/scenestack/SceneRegistry.h"
#include "module/sdk/scenestack/SceneStack.h"

namespace {

class KelporaMatchSelectScene : public SceneBase {
 public:
  using SceneBase::SceneBase;
  void initView() override { controller<KelporaMatchSelectSceneController>().showView(); }
};

std::string viewNameOf(SelectionPage page) {
  constexpr const char* kViewNames[] = {"", "matchSelectView", "PvpSelectView", "DragonSelectView",
                                        "SpecialSelectView"};
  return page == SelectionPage::Home ? KelporaUI::current().homeViewName : kViewNames[int(page)];
}

// If the fishing game is the only game, there is no lobby to return to.
void leaveWithoutLobby() {
  const std::string& channel = host().facts.channel;
  if (channel == "41801" || channel == "42001") return hall().showLogin();
  hall().addView("LeveGameView");
}

// Shows the rewards for a cannon level that was unlocked outside of a room. In a room,
// UnlockReply.cpp does this. If the player needed the level for a zone, he then sees that it is
// open.
void showUnlockRewards(const Value& reply) {
  storeUnlockReply(reply);
  int introducedZoneId = 0;  // 0 if no introduction is open
  if (const ViewBase* introduction = findPopup("popupintroduce"))
    introducedZoneId = introduction->getTag();
  for (const char* popupKey : {"popupOneClickUnlockTip", "popupintroduce"})
    if (ViewBase* popup = findPopup(popupKey)) popup->removeSelf();
  Value rewards = itemsOf(reply["upgradeAwardId"], reply["upgradeAwardCount"]);
  for (const Value& item : giftsForUnlock(reply)) rewards.push(item);
  Value shownItems = Value::list();
  for (const Value& item : mergeItems(rewards)) {
    if (item["growId"] != Grow::DIAMOND)  // the new total includes them
      data().player.addItems(Value::list({item}));
    if (item["growId"] != Grow::KVOR_HOOK_UNLOCK && item["growId"] != Grow::KVOR_CHAIN_LIGHTING)
      shownItems.push(item);
  }
  const auto showUnlockedZone = [introducedZoneId] {
    // The halls of the dragon's treasure have no such window.
    if (introducedZoneId && !tables().zones[introducedZoneId].isDragonHall())
      showPopup("UpgradeScene", introducedZoneId);
  };
  shownItems.empty() ? showUnlockedZone()
                     : hall().show_RewardList(shownItems, &hall(), {}, showUnlockedZone);
}

}  // namespace

// A player with coins of the fishing game has played it before and needs no guide. If the server
// doesn't send the number of these coins, there is no guide either.
KelporaMatchSelectSceneController::KelporaMatchSelectSceneController(const Value& params)
    : MatchSelectSceneController(params) {
  constexpr int kGuideDone = 9999;
  const PlayerStore& player = data().player;
  if (!player.hasGrow(Grow::KELPORA_GROW_FISHCOIN) || player.count(Grow::KELPORA_GROW_FISHCOIN))
    KelporaUserDefault::newcomerGuideStep.set(kGuideDone);
}

void KelporaMatchSelectSceneController::showView() {
  if (!getScene()) return;
  data().task.getTaskDatas(Kelpora::kId);  // catches in rooms change them
  ViewBase& view = kelpora().addView(viewNameOf(currentPage_), {}, &getScene()->getRootView());
  view.RefreshSize();
  if (currentPage_ != SelectionPage::Home) return;
  const int64_t realNameWindow = data().player.getPlayer()["realNameWindow"].toInt();
  if (realNameWindow != RealName::Optional && realNameWindow != RealName::Required) return;
  const Value arguments{{"identityTag", realNameWindow},
                        {"hideClose", realNameWindow == RealName::Required},
                        {"picture", KelporaUI::current().loadingPicture}};
  // With a delay, so that it is on top.
  view.performWithDelay([arguments] { hall().open("showCertificationLayer", arguments); }, 0);
}

void KelporaMatchSelectSceneController::transferView(SelectionPage page) {
  if (page == currentPage_) return;
  kelpora().removeView(viewNameOf(std::exchange(currentPage_, page)));
  showView();
}

void KelporaMatchSelectSceneController::onBackPressed() {
  if (currentPage_ == SelectionPage::Home && data().games.isSingle()) return leaveWithoutLobby();
  if (auto* view = kelpora().getView<SelectView>(viewNameOf(currentPage_))) view->back();
}

// --- Messages that open something in any view. Others change stores, which the views observe ---

void KelporaMatchSelectSceneController::handleMsg(const Message& message) {
  const Value& reply = message.data;
  if (message.name == "KVOR_FIRST_ENTER_GAME") {
    if (auto* homeView = kelpora().getView<PatternSelectView>(KelporaUI::current().homeViewName))
      homeView->showFirstEnterFish();
  } else if (message.name == "KVOR_GOTO_CONCH") {  // the player wants to exchange conches
    hall().removeView("PersonalView");
    currentPage_ == SelectionPage::Home ? transferView(SelectionPage::SpecialZones)
                                        : showDragonHalls(*getScene());
  } else if (message.name == "jinPaiGui") {  // the player has tapped an advert for this zone
    constexpr int kZoneId = Zone::Monkey;
    hall().removeView("ActivityView");
    if (data().fishRooms.checkCanGoToZhiDingRoom(kZoneId).canEnter)
      return enterZone(*getScene(), kZoneId);
    transferView(SelectionPage::Classical);
    showPopup("popupintroduce", kZoneId);  // it says what the player needs
  } else if (message.name == "KVOR_UPDATE_CONCH_HALL") {
    // Sent after a reconnect. In spite of its name, it isn't about conches.
    showVipNews();
  } else if (message.name == "fish_cannon_upgrade") {
    showUnlockRewards(reply);
  } else if (message.name == "torpeno_rank_type") {
    showPopup("popupPdRank", reply);
  } else if (message.name == "conch_exchange_torpedo" && reply["result"] == 2) {
    showPopup("popupStoneTip");
  } else if (message.name == "world_boss_start_or_over_push") {
    cmd("world_boss_rank_info");
  }
}

void transferView(SelectionPage page) {
  if (auto* topController = dynamic_cast<KelporaMatchSelectSceneController*>(sceneStack().getTop()))
    topController->transferView(page);
}

bool checkDragonHallsAreOpen() {
  const Value& openState = data().fishRooms.getDragonTreasureInfo()["openState"];
  if (openState == 0) newTip("亲，还未到开放时间！");
  if (openState == 2) newTip("龙宫夺宝维护中...");
  return openState == 1;
}

void showDragonHalls(const Node& owner) {
  askServer(owner, "fish_conch_zone_info", {{"gameId", Kelpora::kId}}, [](const Value&) {
    if (checkDragonHallsAreOpen()) transferView(SelectionPage::DragonHalls);
  });
}

REGISTER_CONTROLLER(Kelpora::kId, VQSceneDef::ID_MATCH_SELECT, KelporaMatchSelectSceneController);
REGISTER_SCENE(Kelpora::kId, VQSceneDef::ID_MATCH_SELECT, KelporaMatchSelectScene);
