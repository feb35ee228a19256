// Packs that contain fireworks. A shot uses ten of them and gives points, which are rewarded.
#include "engine/anim/Skeleton.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

constexpr int kFireworksPerShot = 10;

class CarnivalNight : public RevealPage {
 public:
  CarnivalNight()
      : RevealPage({"hall2/res/Activity/new/carnivalNight/carnivalNightLayer.csb",
                    "active_revelry_night_info"}) {}

 private:
  void show(const Value& info) override {
    constexpr int kDefaultPrice = 3000;
    const int64_t ownFireworks = info["hasFireworks"].toInt();
    if (!chosenShopId_)
      for (const Value& pack : info["shopInfo"])
        if (!chosenShopId_ && pack["price"] == kDefaultPrice) chosenShopId_ = pack["shopId"];
    showPeriod("Text_time", Period::Dots, "");
    setEntryRedDot(false);
    showPacks();
    setText("Text_yanHuaCount", ownFireworks);
    for (const auto& [button, shots] : {std::pair<const char*, int64_t>("But_show1", 1),
                                        {"But_show2", ownFireworks / kFireworksPerShot}}) {
      setEnabled(button, ownFireworks >= kFireworksPerShot);
      click(button, SoundCue::Open, [this, shots = shots] { fire(shots); });
    }
    const Value nextReward = itemsOf(info);
    setShown("Panel_awardBase", !nextReward.empty());
    if (!nextReward.empty()) showItem(Row(part("Panel_awardBase"), 0), nextReward[0]);
    if (!isPlaying()) showPoints();
  }

  void showPacks() {
    const Value& packs = info()["shopInfo"];
    fillPanel(
        "Panel_packs", "Panel_giftBut", firstFew(packs, 5),
        [this](const Row& row, const Value& pack) {
          auto& button = dynamic_cast<Button&>(row.node);
          row.setText("Text_price", yuanText(pack["price"].toInt()));
          row.setText("Text_with", pack["fireworks"].toText("0") + "枚烟花");
          row.setShown("Image_orn", pack["shopId"] == chosenShopId_);
          button.setActsWhenPressed(true);
          button.onClick = [this, id = pack["shopId"]] {
            if (id == chosenShopId_) return;
            playCue(SoundCue::Open);
            chosenShopId_ = id;
            showPacks();
          };
        },
        10);
    const Value* pack = std::ranges::find_if(
        packs, [this](const Value& candidate) { return candidate["shopId"] == chosenShopId_; });
    const bool isFound = pack != packs.end();
    setShown("Panel_pack", isFound);
    if (!isFound) return;
    fillPanel("Panel_items", "Panel_item", itemsOf(*pack), showItem, 10);
    setText("Text_zeng", "送" + (*pack)["fireworks"].toText("0") + "枚烟花");
    setBuyButton(part<Button>("But_buy"), int(chosenShopId_.toInt()), (*pack)["price"].toInt(),
                 false, {"元购买"});
  }

  // A reached reward is claimed automatically. Then the next one is shown.
  void showPoints() {
    const int64_t points = info()["hasPoint"].toInt(), goal = info()["nextNeedPoint"].toInt();
    setText("Text_jinDu", progressText(points, goal));
    part<LoadingBar>("LoadingBar_orn").setPercent(goal > 0 ? 100 * float(points) / float(goal) : 0);
    if (goal <= 0 || points < goal) return;
    ask(*this, "active_revelry_night_receive_award", {}, {}, {},
        [page = Weak(this)](const Value& reply) {
          addAndShowItems(itemsOf(reply["alreadyGrowId"], reply["alreadyGrowValue"]), [page] {
            if (page) page->refresh();
          });
        });
  }

  void fire(int64_t shots) {
    if (info()["hasFireworks"].toInt() < kFireworksPerShot) return newTip("您的烟花数量不足");
    askAndReveal(
        "active_revelry_night_fire", {{"times", shots}},
        {.play = [this](const Value& reply) { return playFireworks(reply["times"].toInt()); },
         .change =
             [](Value& info, const Value& reply) {
               copyFields(info, reply, {"hasFireworks", "hasPoint"});
             },
         .ended = [this](const Value&) { showPoints(); }});
  }
  double playFireworks(int64_t shots) {
    constexpr int kManyShots = 10;
    constexpr double kSalvoSeconds = 2.6, kGreatShowSeconds = 5;  // of the animations
    if (shots <= 0) return 0;
    auto& sky = part("Node_sky")
                    .addChild(make<Skeleton>("hall2/res/Activity/new/carnivalNight/huodongyanhua"));
    sky.on(Skeleton::Event::End, [&sky](const std::string&) { sky.removeFromParent(); });
    sky.play(shots >= kManyShots ? "yanhua100" : "yanhua10", Skeleton::Play::Once);
    return shots >= kManyShots ? kGreatShowSeconds : kSalvoSeconds;
  }

  Value chosenShopId_;  // of a pack
};

}  // namespace

REGISTER_ACTIVITY(26, CarnivalNight, "烟花盛典");
