// Three star plates with six products each. A draw decides which of them the player can buy, and
// sometimes adds a bonus for a limited time.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

constexpr const char* kTabButtons[] = {"Panel_item1", "Panel_item2", "Panel_item3"};

bool isFull(const Value& group) {
  return group["curBuyProgress"].toInt() >= group["totalBuyProgress"].toInt();
}
AwardState boxState(const Value& group) {
  return group["alreadyGetTotalAward"].toBool() ? AwardState::Claimed : AwardState(isFull(group));
}
int64_t drawsLeft(const Value& group) {
  return std::max<int64_t>(
      0, group["freeLotteryCount"].toInt() - group["alreadyLotteryCount"].toInt());
}
bool isLucky(const Value& group) {
  return !group["luckyGrowId"].empty() &&
         group["luckyPlateExpiredTime"].toInt() > VQTimeUtil::getCurrentSecondInt();
}

class MYXP : public RevealPage {
 public:
  MYXP()
      : RevealPage({.layout = "hall2/res/Activity/new/MYXP/MYXP.csb",
                    .request = "active_star_plate_info",
                    .keptIfMissing = {"starPlateGroupInfo"}}) {}

 private:
  void show(const Value& info) override {
    const Value& groups = info["starPlateGroupInfo"];
    bool isAnyClaimable = false;
    for (size_t i = 0; i < std::size(kTabButtons); ++i) {
      const bool isClaimable = i < groups.size() && boxState(groups[i]) == AwardState::Claimable;
      isAnyClaimable = isAnyClaimable || isClaimable;
      setShown(kTabButtons[i], i < groups.size());
      setText(kTabButtons[i], yuanText(groups[i]["price"].toInt(), "元星盘"));
      setRedDot(part(kTabButtons[i]), isClaimable);
    }
    setEntryRedDot(isAnyClaimable);
    showPeriod("Text_timeWord");
    click("Button_rule", SoundCue::Open, [] { showActivityRules("starPlate"); });
    setTabs(
        {std::begin(kTabButtons), std::end(kTabButtons)},
        [this](size_t tab) {
          chosenTab_ = tab;
          closeLucky();
          showGroup();
        },
        chosenTab_);
    refreshAtMidnight();
  }

  // Free draws are available again at midnight.
  void refreshAtMidnight() {
    constexpr int kMidnightTag = 12;
    stopActionByTag(kMidnightTag);
    runAction(sequence(wait(double(secondsToNextDay() + 1)), call([this] { refresh(); })),
              kMidnightTag);
  }

  const Value& group() const { return info()["starPlateGroupInfo"][chosenTab_]; }

  void showGroup() {
    const Value &group = this->group(), &id = group["groupId"],
                &drawnShopId = group["lotteryShopId"];
    const bool isAvailable = !isFull(group), isDrawn = drawnShopId.toInt() != 0;
    const std::string price = yuanText(group["price"].toInt(), "元购买");
    showBox(group);
    showGoodsOf(group, drawnShopId.toInt());
    setBuyButton(part<Button>("Button_buy"), int(drawnShopId.toInt()), group["price"].toInt(),
                 !isAvailable || !isDrawn, {"元购买", price.c_str()});
    setText("Text_word2", "限购" + progressText(group["curBuyProgress"].toInt(),
                                                group["totalBuyProgress"].toInt()));
    setEnabled("But_beginChou", isAvailable && drawsLeft(group) > 0);
    setText("Text_chouWord", "剩余次数：" + std::to_string(drawsLeft(group)) + "次");
    click("But_beginChou", SoundCue::Open, [this, id] { drawStar(id); });
    setText("But_rest", "x" + group["resetDiamondCost"].toText("0") + " 重置" +
                            group["freeLotteryCount"].toText("0") + "次");
    setEnabled("But_rest", isAvailable && drawsLeft(group) == 0);
    click("But_rest", SoundCue::Open, [this, id] { reset(id); });
    showLuckyButton(group);
  }

  void showBox(const Value& group) {
    const int64_t purchaseCount = group["curBuyProgress"].toInt(),
                  purchaseLimit = group["totalBuyProgress"].toInt();
    setText("Text_wordTip", "购买" + std::to_string(purchaseLimit) + "次后可得以下奖励");
    setText("Image_barBase/Text_word", progressText(purchaseCount, purchaseLimit));
    part<LoadingBar>("LoadingBar_1").setPercent(percentOf(purchaseCount, purchaseLimit));
    fillPanel("Panel_award", "Panel_item", itemsOf(group["totalGrowId"], group["totalGrowValue"]),
              showItem, 4);
    setClaimButton(part<Button>("But_getAward"), boxState(group),
                   [this, id = group["groupId"]] {
                     claimReward("active_star_plate_get_total_award", {{"groupId", id}},
                                 [id](Value& info, const Value&) {
                                   setFieldById(info.at("starPlateGroupInfo"), {"groupId", id},
                                                {"alreadyGetTotalAward", true});
                                 });
                   },
                   {.notReached = "领取"});
  }

  // Two products of each colour: blue, purple, orange. After a draw the others are dark.
  void showGoodsOf(const Value& group, int64_t drawnShopId) {
    constexpr Color kTierColors[] = {{60, 140, 255}, {180, 90, 255}, {255, 140, 40}};
    const Value& goods = group["awardItems"];
    fillPanel(
        "Panel_tiles", "Image_item", firstFew(goods, 6),
        [&](const Row& row, const Value& product) {
          const bool isDrawn = product["shopId"] == drawnShopId;
          row.part("Image_base").setColor(kTierColors[std::min<size_t>(row.index / 2, 2)]);
          row.fillPanel("Panel_items", "Panel_good", itemsOf(product), showItem, 2);
          row.setShown("Image_blackOrn", drawnShopId != 0 && !isDrawn);
          row.setShown("Image_orn", isDrawn);
          if (isDrawn)
            row.part("Image_orn")
                .runAction(repeatForever(sequence(fadeTo(0.25, 60), fadeTo(0.25, 255))));
        },
        8);
    setShown("Text_zuiGaoTip", drawnShopId != 0 && isLucky(group) && !goods.empty() &&
                                   goods[goods.size() - 1]["shopId"] == drawnShopId);
  }

  // --- Draws ---
  void drawStar(const Value& id) {
    askAndReveal("active_star_plate_lottery", {{"groupId", id}},
                 {.play = [this](const Value& reply) { return playDraw(reply["lotteryShopId"]); },
                  .ended = [this](const Value& reply) { applyDraw(reply); }});
  }
  double playDraw(const Value& drawnShopId) {
    closeLucky();
    showGoodsOf(group(), 0);
    const Value& goods = group()["awardItems"];
    std::vector<LightRun::Light> lights;
    for (Node* light : all("Panel_tiles/Image_orn"))
      if (light->getParent()->isVisible() && lights.size() < goods.size())
        lights.push_back({goods[lights.size()]["shopId"], light});
    return runLight(*this, {.lights = std::move(lights), .won = drawnShopId});
  }
  void applyDraw(const Value& reply) {
    change(
        [](Value& info, const Value& reply) {
          Value& groups = info.at("starPlateGroupInfo");
          for (size_t i = 0; i < groups.size(); ++i)
            if (groups[i]["groupId"] == reply["groupId"])
              copyFields(groups.at(i), reply,
                         {"alreadyLotteryCount", "lotteryShopId", "luckyPlateExpiredTime",
                          "luckyGrowId", "luckyGrowValue"});
        },
        reply);
    if (isLucky(reply)) openLucky();
  }
  void reset(const Value& id) {
    if (data().player.grow(Grow::DIAMOND) < group()["resetDiamondCost"].toInt())
      return newTip("您的钻石不足！");
    sendRequest("active_star_plate_diamond_reset", {{"groupId", id}},
                [](Value& info, const Value& reply) {
                  setFieldById(info.at("starPlateGroupInfo"), {"groupId", reply["groupId"]},
                               {"alreadyLotteryCount", reply["alreadyLotteryCount"]});
                });
  }

  // --- The lucky plate: the bonus for a limited time ---
  void showLuckyButton(const Value& group) {
    const bool hasBonus = isLucky(group);
    setShown("Button_xYXP", hasBonus);
    setShown("Text_hint", !hasBonus);
    if (!hasBonus) return;
    showCountdown(part<Label>("Button_xYXP/Text_time"),
                  1000 * group["luckyPlateExpiredTime"].toInt(), [this] {
                    closeLucky();
                    showGroup();
                  });
    click("Button_xYXP", SoundCue::Open, [this] { openLucky(); });
  }
  void openLucky() {
    constexpr double kVisibleSeconds = 3;
    const Value& group = this->group();
    Node& popup = part("Panel_tanCBase");
    fillPanel("Panel_lucky", "Panel_item", itemsOf(group["luckyGrowId"], group["luckyGrowValue"]),
              showItem);
    showCountdown(part<Label>("Text_word1"), 1000 * group["luckyPlateExpiredTime"].toInt(), {},
                  [](int64_t secondsLeft) { return timeText(secondsLeft) + "之后消失"; });
    click("Button_ok", SoundCue::Close, [this] { closeLucky(); });
    popup.stopAllActions();
    popup.setVisible(true);
    popIn(popup);
    popup.performWithDelay([this] { closeLucky(); }, kVisibleSeconds);
  }
  void closeLucky() { setShown("Panel_tanCBase", false); }

  size_t chosenTab_ = 0;
};

}  // namespace

REGISTER_ACTIVITY(55, MYXP, "命运星盘");
