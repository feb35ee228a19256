// Packs that contain fireworks. A shot uses ten of them and gives points, which are rewarded.
#include "engine/layout/Skeleton.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

constexpr int kFireworksPerShot = 10;

// show() fills the page from the server's info, and fire() spends fireworks. The new counts go
// into the stored info, while the points on screen wait until the animation has ended. Then
// showPointsAndClaim() moves the bar, claims a reached reward and reloads the page.
class CarnivalNight : public RevealPage {
 public:
  CarnivalNight()
      : RevealPage({"hall2/res/Activity/new/carnivalNight/carnivalNightLayer.csb",
                    "active_revelry_night_info"}) {}

 private:
  void show(const Value& info) override {
    constexpr int kDefaultPackPrice = 3000;
    const int64_t ownFireworks = info["hasFireworks"].toInt();
    // Preselects the first pack with the default price. The inner test keeps a later pack of the
    // same price from replacing it, and the outer one keeps the player's own choice when show()
    // runs again.
    if (!chosenPackShopId_)
      for (const Value& pack : info["shopInfo"])
        if (!chosenPackShopId_ && pack["price"] == kDefaultPackPrice)
          chosenPackShopId_ = pack["shopId"];
    showPeriod("Text_time", PeriodFormat::DottedDates, "");
    setEntryRedDot(false);
    showPacks();
    setText("Text_yanHuaCount", ownFireworks);
    // Both buttons need ten fireworks. The second one spends as many full shots as possible: with
    // 37 fireworks it fires 3 and leaves 7.
    for (const auto& [button, shotCount] : {std::pair<const char*, int64_t>("But_show1", 1),
                                            {"But_show2", ownFireworks / kFireworksPerShot}}) {
      setEnabled(button, ownFireworks >= kFireworksPerShot);
      // The count is copied into the handler, because the loop's list is gone by the time of the
      // click.
      click(button, SoundCue::Open, [this, shotCount = shotCount] { fire(shotCount); });
    }
    const Value nextRewardItems = itemsOf(info);
    setShown("Panel_awardBase", !nextRewardItems.empty());
    if (!nextRewardItems.empty()) showItem(Row(part("Panel_awardBase")), nextRewardItems[0]);
    // During an animation the points would give away the result too early. In that case onEnded in
    // fire() shows them.
    if (!isAnimating()) showPointsAndClaim();
  }

  // Fills the pack list and the details of the chosen pack. It runs again after a choice, so that
  // the mark and the details move together.
  void showPacks() {
    const Value& packs = currentInfo()["shopInfo"];
    fillPanel(
        "Panel_packs", "Panel_giftBut", firstFew(packs, 5),
        [this](const Row& row, const Value& pack) {
          auto& button = dynamic_cast<Button&>(row.node);
          row.setText("Text_price", yuanText(pack["price"].toInt()));
          row.setText("Text_with", pack["fireworks"].toText("0") + "枚烟花");
          row.setShown("Image_orn", pack["shopId"] == chosenPackShopId_);
          // Pulses the mark between opacity 120 and full, half a second each way.
          row.part("Image_orn")
              .runAction(repeatForever(sequence(fadeTo(0.5, 120), fadeTo(0.5, 255))));
          button.setActsWhenPressed(true);
          // The id is copied, since the handler runs long after this pack was visited. Choosing
          // the same pack again does nothing and plays no sound.
          button.onClick = [this, id = pack["shopId"]] {
            if (id == chosenPackShopId_) return;
            playCue(SoundCue::Open);
            chosenPackShopId_ = id;
            showPacks();
          };
        },
        10);
    // Looks through the whole list, not just the five packs in the panel. If the id is not found,
    // the result is the end pointer, which must not be read, so the details are hidden instead.
    const Value* chosenPack = std::ranges::find_if(
        packs, [this](const Value& candidate) { return candidate["shopId"] == chosenPackShopId_; });
    const bool isPackFound = chosenPack != packs.end();
    setShown("Panel_pack", isPackFound);
    if (!isPackFound) return;
    fillPanel("Panel_items", "Panel_item", itemsOf(*chosenPack), showItem, 10);
    setText("Text_zeng", "送" + (*chosenPack)["fireworks"].toText("0") + "枚烟花");
    setBuyButton(part<Button>("But_buy"), int(chosenPackShopId_.toInt()),
                 (*chosenPack)["price"].toInt(), false, {"元购买"});
  }

  // A reached reward is claimed automatically. Then the next one is shown.
  void showPointsAndClaim() {
    const int64_t points = currentInfo()["hasPoint"].toInt(),
                  goal = currentInfo()["nextNeedPoint"].toInt();
    setText("Text_jinDu", progressText(points, goal));
    // With 150 points and a goal of 200 the bar stands at 75. A goal of 0 gives an empty bar
    // instead of a division by zero.
    part<LoadingBar>("LoadingBar_orn").setPercent(goal > 0 ? 100 * float(points) / float(goal) : 0);
    // A goal of 0 or less means there is nothing to claim. This also ends the cycle of claim,
    // reload and new check once the points are below the next goal.
    if (goal <= 0 || points < goal) return;
    askServer(*this, "active_revelry_night_receive_award", {}, {}, {},
              [page = Weak(this)](const Value& reply) {
                // The page may be closed before the reply comes or while the items are shown, so
                // the callback holds a weak reference and tests it before reloading.
                addAndShowItems(itemsOf(reply["alreadyGrowId"], reply["alreadyGrowValue"]), [page] {
                  if (page) page->reload();
                });
              });
  }

  void fire(int64_t shotCount) {
    // Checks the stored count again, as the count in the button's handler dates from the last
    // show().
    if (currentInfo()["hasFireworks"].toInt() < kFireworksPerShot)
      return newTip("您的烟花数量不足");
    requestAndReveal(
        "active_revelry_night_fire", {{"times", shotCount}},
        {.playAndGetSeconds =
             [this](const Value& reply) { return playFireworks(reply["times"].toInt()); },
         .applyChange =
             [](Value& info, const Value& reply) {
               // The next goal is not copied. It stays the same until the reload that follows a
               // claim.
               copyFields(info, reply, {"hasFireworks", "hasPoint"});
             },
         .onEnded = [this](const Value&) { showPointsAndClaim(); }});
  }
  // Starts the animation and returns its length, which tells the reveal how long to wait. 1 to 9
  // shots get the short show, 10 or more the long one. With 0 shots nothing is added.
  double playFireworks(int64_t shotCount) {
    constexpr int kMinShotsForLongShow = 10;
    constexpr double kShortShowSeconds = 2.6, kLongShowSeconds = 5;  // of the animations
    if (shotCount <= 0) return 0;
    auto& fireworks =
        part("Node_sky")
            .addChild(make<Skeleton>("hall2/res/Activity/new/carnivalNight/huodongyanhua"));
    // Each call adds a skeleton of its own, which has to remove itself at the end, or they would
    // pile up in the sky.
    fireworks.on(Skeleton::Event::End,
                 [&fireworks](const std::string&) { fireworks.removeFromParent(); });
    fireworks.play(shotCount >= kMinShotsForLongShow ? "yanhua100" : "yanhua10",
                   Skeleton::Play::Once);
    return shotCount >= kMinShotsForLongShow ? kLongShowSeconds : kShortShowSeconds;
  }

  Value chosenPackShopId_;
};

}  // namespace

REGISTER_ACTIVITY(26, CarnivalNight, "烟花盛典");
