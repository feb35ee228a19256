// Three star plates with six products each. A draw decides which of them the player can buy, and
// sometimes adds a bonus for a limited time.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

// The index of a button is also the index of its plate in `starPlateGroupInfo`.
constexpr const char* kTabButtons[] = {"Panel_item1", "Panel_item2", "Panel_item3"};

// Also decides when the total reward is reached: the limit of purchases is its goal.
bool hasReachedPurchaseLimit(const Value& plate) {
  return plate["curBuyProgress"].toInt() >= plate["totalBuyProgress"].toInt();
}
// The cast relies on the numbers of AwardState: false, or 0, must be NotReached, and true, or 1,
// must be Claimable.
AwardState totalRewardState(const Value& plate) {
  return plate["alreadyGetTotalAward"].toBool() ? AwardState::Claimed
                                                : AwardState(hasReachedPurchaseLimit(plate));
}
// With 3 free draws and 1 used, 2 are left. A higher used count gives 0.
int64_t drawsLeft(const Value& plate) {
  return std::max<int64_t>(
      0, plate["freeLotteryCount"].toInt() - plate["alreadyLotteryCount"].toInt());
}
// Needs an item and an end that is still ahead, in seconds. It takes a plate or the reply to a
// draw, since both have these two fields.
bool hasLuckyBonus(const Value& plate) {
  return !plate["luckyGrowId"].empty() &&
         plate["luckyPlateExpiredTime"].toInt() > VQTimeUtil::getCurrentSecondInt();
}

// show() sets up the tabs, and showPlate() fills the rest from chosenPlate(). A draw runs through
// RevealPage: startDraw() sends it, playDrawAnimation() runs the light to the drawn product, and
// applyDraw() then writes the result into the record. The record stays as it was until the light
// has stopped, so the page doesn't give away the result.
class MYXP : public RevealPage {
 public:
  MYXP()
      : RevealPage({.layout = "hall2/res/Activity/new/MYXP/MYXP.csb",
                    .request = "active_star_plate_info",
                    .fieldsKeptIfMissing = {"starPlateGroupInfo"}}) {}

 private:
  void show(const Value& info) override {
    const Value& plates = info["starPlateGroupInfo"];
    bool isAnyClaimable = false;
    // Goes through the buttons instead of the plates, so that buttons without a plate are hidden.
    for (size_t i = 0; i < std::size(kTabButtons); ++i) {
      const bool isClaimable =
          i < plates.size() && totalRewardState(plates[i]) == AwardState::Claimable;
      isAnyClaimable = isAnyClaimable || isClaimable;
      setShown(kTabButtons[i], i < plates.size());
      setText(kTabButtons[i], yuanText(plates[i]["price"].toInt(), "元星盘"));
      setRedDot(part(kTabButtons[i]), isClaimable);
    }
    setEntryRedDot(isAnyClaimable);
    showPeriod("Text_timeWord");
    click("Button_rule", SoundCue::Open, [] { showActivityRules("starPlate"); });
    setTabs(
        {std::begin(kTabButtons), std::end(kTabButtons)},
        [this](size_t tab) {
          chosenTab_ = tab;
          // The popup shows the bonus of the plate that was chosen before, so it closes when the
          // tab changes.
          closeLuckyPopup();
          showPlate();
        },
        chosenTab_);
    reloadAtMidnight();
  }

  // Free draws are available again at midnight.
  void reloadAtMidnight() {
    constexpr int kMidnightTag = 12;
    // show() runs again after each reload, and without this the timers would pile up, each with a
    // reload of its own.
    stopActionByTag(kMidnightTag);
    // The extra second makes sure that the new day has begun when the page is loaded again.
    runAction(sequence(wait(double(secondsToNextDay() + 1)), call([this] { reload(); })),
              kMidnightTag);
  }

  // Refers into the current record, so the reference must not be kept for later. Callbacks that
  // run after a tap hold their own `plateId` instead.
  const Value& chosenPlate() const { return currentInfo()["starPlateGroupInfo"][chosenTab_]; }

  void showPlate() {
    const Value &plate = chosenPlate(), &plateId = plate["groupId"],
                &drawnShopId = plate["lotteryShopId"];
    // A `lotteryShopId` of 0 means that nothing has been drawn, and then there is nothing to buy.
    const bool canBuyMore = !hasReachedPurchaseLimit(plate),
               hasDrawnProduct = drawnShopId.toInt() != 0;
    const std::string priceText = yuanText(plate["price"].toInt(), "元购买");
    showTotalReward(plate);
    showProducts(plate, drawnShopId.toInt());
    setBuyButton(part<Button>("Button_buy"), int(drawnShopId.toInt()), plate["price"].toInt(),
                 !canBuyMore || !hasDrawnProduct, {"元购买", priceText.c_str()});
    setText("Text_word2", "限购" + progressText(plate["curBuyProgress"].toInt(),
                                                plate["totalBuyProgress"].toInt()));
    // Drawing and resetting exclude each other. With 2 draws left just the draw button works, with
    // 0 just the reset button, and at the purchase limit neither of them.
    setEnabled("But_beginChou", canBuyMore && drawsLeft(plate) > 0);
    setText("Text_chouWord", "剩余次数：" + std::to_string(drawsLeft(plate)) + "次");
    click("But_beginChou", SoundCue::Open, [this, plateId] { startDraw(plateId); });
    setText("But_rest", "x" + plate["resetDiamondCost"].toText("0") + " 重置" +
                            plate["freeLotteryCount"].toText("0") + "次");
    setEnabled("But_rest", canBuyMore && drawsLeft(plate) == 0);
    click("But_rest", SoundCue::Open, [this, plateId] { resetDraws(plateId); });
    showLuckyButton(plate);
  }

  void showTotalReward(const Value& plate) {
    const int64_t purchaseCount = plate["curBuyProgress"].toInt(),
                  purchaseLimit = plate["totalBuyProgress"].toInt();
    setText("Text_wordTip", "购买" + std::to_string(purchaseLimit) + "次后可得以下奖励");
    setText("Image_barBase/Text_word", progressText(purchaseCount, purchaseLimit));
    part<LoadingBar>("LoadingBar_1").setPercent(percentOf(purchaseCount, purchaseLimit));
    fillPanel("Panel_award", "Panel_item", itemsOf(plate["totalGrowId"], plate["totalGrowValue"]),
              showItem, 4);
    setClaimButton(part<Button>("But_getAward"), totalRewardState(plate),
                   [this, plateId = plate["groupId"]] {
                     // The change sets the flag that totalRewardState() checks first, so the
                     // reward then counts as claimed though the limit is still reached.
                     claimReward("active_star_plate_get_total_award", {{"groupId", plateId}},
                                 [plateId](Value& info, const Value&) {
                                   setFieldById(info.at("starPlateGroupInfo"), {"groupId", plateId},
                                                {"alreadyGetTotalAward", true});
                                 });
                   },
                   {.notReached = "领取"});
  }

  // Two products of each colour: blue, purple, orange. After a draw the others are dark.
  void showProducts(const Value& plate, int64_t drawnShopId) {
    constexpr Color kProductColors[] = {{60, 140, 255}, {180, 90, 255}, {255, 140, 40}};
    const Value& products = plate["awardItems"];
    fillPanel(
        "Panel_tiles", "Image_item", firstFew(products, 6),
        [&](const Row& row, const Value& product) {
          const bool isDrawn = product["shopId"] == drawnShopId;
          // Rows 0 and 1 get the first colour, 2 and 3 the second, 4 and 5 the third. The limit of
          // 2 keeps the index inside the array.
          row.part("Image_base").setColor(kProductColors[std::min<size_t>(row.index / 2, 2)]);
          row.fillPanel("Panel_items", "Panel_good", itemsOf(product), showItem, 2);
          // With 0 as the drawn product no tile is dark, which playDrawAnimation() uses to clear
          // the plate.
          row.setShown("Image_blackOrn", drawnShopId != 0 && !isDrawn);
          row.setShown("Image_orn", isDrawn);
          if (isDrawn)
            row.part("Image_orn")
                .runAction(repeatForever(sequence(fadeTo(0.25, 60), fadeTo(0.25, 255))));
        },
        8);
    // The tip appears if the last product of the plate was drawn while a bonus is running. The
    // check for an empty list must come first, because size() - 1 would wrap around at 0.
    setShown("Text_zuiGaoTip", drawnShopId != 0 && hasLuckyBonus(plate) && !products.empty() &&
                                   products[products.size() - 1]["shopId"] == drawnShopId);
  }

  // --- Draws ---
  void startDraw(const Value& plateId) {
    // The result is applied in `onEnded` and not in `applyChange`, which would run before the
    // animation.
    requestAndReveal(
        "active_star_plate_lottery", {{"groupId", plateId}},
        {.playAndGetSeconds =
             [this](const Value& reply) { return playDrawAnimation(reply["lotteryShopId"]); },
         .onEnded = [this](const Value& reply) { applyDraw(reply); }});
  }
  double playDrawAnimation(const Value& drawnShopId) {
    closeLuckyPopup();
    // Removes the marks of the previous draw, so that the light starts on a plate without a chosen
    // tile.
    showProducts(chosenPlate(), 0);
    const Value& products = chosenPlate()["awardItems"];
    std::vector<LightRun::Light> lights;
    // Pairs the lights with the products by position. Hidden tiles are skipped, and there are no
    // more lights than products, so the index into `products` stays valid.
    for (Node* light : findAll("Panel_tiles/Image_orn"))
      if (light->getParent()->isVisible() && lights.size() < products.size())
        lights.push_back({products[lights.size()]["shopId"], light});
    // The result is the length of the animation in seconds, after which RevealPage releases the
    // prizes and calls applyDraw().
    return runLight(*this, {.lights = std::move(lights), .wonPrizeIds = drawnShopId});
  }
  void applyDraw(const Value& reply) {
    changeRecord(
        [](Value& info, const Value& reply) {
          Value& plates = info.at("starPlateGroupInfo");
          // Looks for the plate by `groupId` instead of using the chosen tab, since the reply
          // belongs to the plate of the draw.
          for (size_t i = 0; i < plates.size(); ++i)
            if (plates[i]["groupId"] == reply["groupId"])
              copyFields(plates.at(i), reply,
                         {"alreadyLotteryCount", "lotteryShopId", "luckyPlateExpiredTime",
                          "luckyGrowId", "luckyGrowValue"});
        },
        reply);
    // Comes after changeRecord(), because openLuckyPopup() reads the bonus from the record and not
    // from the reply.
    if (hasLuckyBonus(reply)) openLuckyPopup();
  }
  void resetDraws(const Value& plateId) {
    // Without enough diamonds the player gets a tip, and no request is sent.
    if (data().player.count(Grow::DIAMOND) < chosenPlate()["resetDiamondCost"].toInt())
      return newTip("您的钻石不足！");
    sendRequest("active_star_plate_diamond_reset", {{"groupId", plateId}},
                [](Value& info, const Value& reply) {
                  // Changes just the number of used draws. `lotteryShopId` stays, so the product
                  // that was drawn before can still be bought after a reset. If the count goes
                  // from 3 back to 0 with 3 free draws, drawsLeft() gives 3 again.
                  setFieldById(info.at("starPlateGroupInfo"), {"groupId", reply["groupId"]},
                               {"alreadyLotteryCount", reply["alreadyLotteryCount"]});
                });
  }

  // --- The lucky plate: the bonus for a limited time ---
  void showLuckyButton(const Value& plate) {
    const bool hasBonus = hasLuckyBonus(plate);
    setShown("Button_xYXP", hasBonus);
    setShown("Text_hint", !hasBonus);
    if (!hasBonus) return;
    // The end is stored in seconds, and the countdown gets it multiplied by 1000, in milliseconds.
    // When it ends, showPlate() runs again, and hasLuckyBonus() is false by then, so the button
    // gives way to the hint.
    showCountdown(part<Label>("Button_xYXP/Text_time"),
                  1000 * plate["luckyPlateExpiredTime"].toInt(), [this] {
                    closeLuckyPopup();
                    showPlate();
                  });
    // A second tap on the button closes the popup again.
    click("Button_xYXP", SoundCue::Open,
          [this] { part("Panel_tanCBase").isVisible() ? closeLuckyPopup() : openLuckyPopup(); });
  }
  void openLuckyPopup() {
    constexpr double kVisibleSeconds = 3;
    const Value& plate = chosenPlate();
    Node& popup = part("Panel_tanCBase");
    fillPanel("Panel_lucky", "Panel_item", itemsOf(plate["luckyGrowId"], plate["luckyGrowValue"]),
              showItem);
    // Has no action at its end, as the countdown of showLuckyButton() already closes the popup
    // then.
    showCountdown(part<Label>("Text_word1"), 1000 * plate["luckyPlateExpiredTime"].toInt(), {},
                  [](int64_t secondsLeft) { return timeText(secondsLeft) + "之后消失"; });
    click("Button_ok", SoundCue::Close, [this] { closeLuckyPopup(); });
    // Stops the timer of an earlier opening. Otherwise a popup that was closed and opened again
    // after 2 seconds would vanish 1 second later instead of 3.
    popup.stopAllActions();
    popup.setVisible(true);
    popIn(popup);
    popup.performWithDelay([this] { closeLuckyPopup(); }, kVisibleSeconds);
  }
  // Just hides the popup. Its timer may still run, and hiding it a second time changes nothing.
  void closeLuckyPopup() { setShown("Panel_tanCBase", false); }

  // Index of the tab and of its plate. It outlasts a reload, so the player stays on the same
  // plate.
  size_t chosenTab_ = 0;
};

}  // namespace

REGISTER_ACTIVITY(55, MYXP, "命运星盘");
