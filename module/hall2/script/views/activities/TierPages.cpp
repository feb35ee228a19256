// Tier pages that need little more than their texts.
#include "module/hall2/script/views/activities/TierPage.h"

namespace {

// The points text has its number put in at the braces: 120 points read 情缘值：120. Goals keep the
// default template and appear as bare numbers.
struct HQQY : TierPage {
  HQQY()
      : TierPage({.layout = "hall2/res/Activity/new/HQHD/HQQY.csb",
                  .request = "active_flower_relation_info",
                  .claimRequest = "active_flower_relation_award",
                  .pointsField = "curRelationCoin",
                  .goalsField = "valueItems",
                  .tierNames = {"初识礼", "相知礼", "相守礼"},
                  .pointsTemplate = "情缘值：{}"}) {}
};

// Both templates keep their default, so points and goals are bare numbers. Items are drawn by
// showItem instead of the default function.
struct ZJXF : TierPage {
  ZJXF()
      : TierPage({.layout = "hall2/res/Activity/new/ZJHD/ZJXF.csb",
                  .request = "active_warship_repair_info",
                  .claimRequest = "active_warship_repair_award",
                  .pointsField = "curPartCoin",
                  .goalsField = "valueItems",
                  .tierNames = {"水手奖励", "大副奖励", "船长奖励"},
                  .fillItem = showItem}) {}
};

// One purchase unlocks the second tier. Caught fish are counted, or the gold that they give.
struct XYRLB : TierPage {
  XYRLB()
      : TierPage({.layout = "hall2/res/Activity/new/XYRLB/XYRLB.csb",
                  .request = "active_tiddler_task_info",
                  .claimRequest = "active_tiddler_award",
                  .pointsField = "curProgress",
                  .goalsField = "valueItems",
                  .tierNames = {"免费奖励", "渔夫礼包"},
                  .pointsTemplate = "当前 {}",
                  .fillItem = showItem}) {}

  void show(const Value& info) override {
    constexpr int kFishTaskType = 4, kGoldTaskType = 13;
    constexpr float kTwoTierBarY = 360;
    TierPage::show(info);
    // Has to come after TierPage::show(), which fills the list that these bars belong to. It is
    // repeated at every show because the rows are filled again.
    for (Node* bar : findAll("ListView_goals/Panel_bar")) bar->setPositionY(kTwoTierBarY);
    // For a task type other than these two, Text_info keeps the text it has.
    if (info["taskType"] == kFishTaskType)
      setText("Text_info", "捕获任意鱼一定条数后，可领取对应进度奖励");
    if (info["taskType"] == kGoldTaskType)
      setText("Text_info", "通过捕鱼获得一定金币后，可领取对应进度奖励");
  }
};

// Shared by the page and by its gift window, so that names and item display agree in both. A goal
// of 50 reads 50密令可领.
const TierPageConfig kMedalPageConfig{.layout = "hall2/res/Activity/new/MLGX/MLGX.csb",
                                      .request = "active_secret_order_medal_info",
                                      .claimRequest = "active_secret_order_medal_award",
                                      .pointsField = "curSecretOrder",
                                      .goalsField = "secretOrderItems",
                                      .tierNames = {"青铜勋章", "白银勋章", "黄金勋章"},
                                      .goalTemplate = "{}密令可领"};

// The window that sells the medal tiers.
class MLGXGiftView : public ViewBase {
 public:
  MLGXGiftView() : ViewBase("hall2/res/Activity/new/MLGX/MLGXGiftLayer.csb") {}

  // Called when the window is created, and again by MLGX::show() while it is open. The
  // configuration is copied first, so the longer price suffix applies to this window alone and the
  // page keeps its own.
  void showView(const Value& tiers) {
    TierPageConfig pageConfig = kMedalPageConfig;
    pageConfig.priceSuffix = "元解锁购买";
    showTiersForSale(*this, tiers, pageConfig);
  }

 protected:
  void onCreate() override {
    closeOnMaskTap(SoundCue::Close);
    // The tiers come from the arguments that MLGX::openUnlockPopup() passes, so the key shopInfo
    // must be the same in both places.
    showView(arguments()["shopInfo"]);
  }
};

struct MLGX : TierPage {
  MLGX() : TierPage(kMedalPageConfig) {}

  void show(const Value& info) override {
    TierPage::show(info);
    // A purchase changes the record while the window may still be open, so a new record is passed
    // on to it and its buy buttons follow. Without an open window there is nothing to update.
    if (auto* popup = hall().getView<MLGXGiftView>("MLGXGiftView"))
      popup->showView(info["shopInfo"]);
  }
  // Replaces the base behaviour of showing Panel_gift inside the page: the offers are in a window
  // of their own here. The tiers are read at the moment of the tap.
  void openUnlockPopup() override {
    hall().open("showMLGXGiftLayer", {{"shopInfo", currentInfo()["shopInfo"]}});
  }
};

}  // namespace

REGISTER_VIEW(MLGXGiftView);
REGISTER_ACTIVITY(41, MLGX, "密令勋章");
REGISTER_ACTIVITY(44, HQQY, "花前情缘");
REGISTER_ACTIVITY(47, ZJXF, "战舰修复");
REGISTER_ACTIVITY(48, XYRLB, "小鱼任务");
