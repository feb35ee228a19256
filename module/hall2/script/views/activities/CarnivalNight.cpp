// Packs that contain fireworks. A shot uses ten of them and gives points, which are rewarded.
#include "engine/anim/Skeleton.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

constexpr int kShot = 10;

class CarnivalNight : public RevealPage {
 public:
  CarnivalNight()
      : RevealPage({"hall2/res/Activity/new/carnivalNight/carnivalNightLayer.csb",
                    "active_revelry_night_info"}) {}

 private:
  void show(const Value& info) override {
    constexpr int kUsualPrice = 3000;
    const int64_t own = info["hasFireworks"].toInt();
    if (!chosen_)
      for (const Value& pack : info["shopInfo"])
        if (!chosen_ && pack["price"] == kUsualPrice) chosen_ = pack["shopId"];
    showPeriod("Text_time", Period::Dots, "");
    setEntryRedDot(false);
    showPacks();
    setText("Text_yanHuaCount", own);
    for (const auto& [button, shots] :
         {std::pair<const char*, int64_t>("But_show1", 1), {"But_show2", own / kShot}}) {
      setEnabled(button, own >= kShot);
      click(button, SoundCue::Open, [this, shots = shots] { fire(shots); });
    }
    const Value next = itemsOf(info);
    setShown("Panel_awardBase", !next.empty());
    if (!next.empty()) showItem(Row(part("Panel_awardBase"), 0), next[0]);
    if (!isPlaying()) showSplendour();
  }

  void showPacks() {
    const Value& packs = info()["shopInfo"];
    fillPanel(
        "Panel_packs", "Panel_giftBut", firstFew(packs, 5),
        [this](const Row& row, const Value& pack) {
          auto& button = dynamic_cast<Button&>(row.node);
          row.setText("Text_price", yuanText(pack["price"].toInt()));
          row.setText("Text_with", pack["fireworks"].toText("0") + "枚烟花");
          row.setShown("Image_orn", pack["shopId"] == chosen_);
          button.setActsWhenPressed(true);
          button.onClick = [this, id = pack["shopId"]] {
            if (id == chosen_) return;
            playCue(SoundCue::Open);
            chosen_ = id;
            showPacks();
          };
        },
        10);
    const Value* pack =
        std::ranges::find_if(packs, [this](const Value& one) { return one["shopId"] == chosen_; });
    const bool isChosen = pack != packs.end();
    setShown("Panel_pack", isChosen);
    if (!isChosen) return;
    fillPanel("Panel_items", "Panel_item", itemsOf(*pack), showItem, 10);
    setText("Text_zeng", "送" + (*pack)["fireworks"].toText("0") + "枚烟花");
    buyButton(part<Button>("But_buy"), int(chosen_.toInt()), (*pack)["price"].toInt(), false,
              {"元购买"});
  }

  // A reached reward is claimed automatically. Then the next one is shown.
  void showSplendour() {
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
    if (info()["hasFireworks"].toInt() < kShot) return newTip("您的烟花数量不足");
    askAndReveal(
        "active_revelry_night_fire", {{"times", shots}},
        {.play = [this](const Value& reply) { return playFireworks(reply["times"].toInt()); },
         .now = [](Value& info,
                   const Value& reply) { copyFields(info, reply, {"hasFireworks", "hasPoint"}); },
         .then = [this](const Value&) { showSplendour(); }});
  }
  double playFireworks(int64_t shots) {
    constexpr int kGreat = 10;
    constexpr double kSalvo = 2.6, kGreatShow = 5;  // seconds; the length of the animations
    if (shots <= 0) return 0;
    auto& sky = part("Node_sky")
                    .addChild(make<Skeleton>("hall2/res/Activity/new/carnivalNight/huodongyanhua"));
    sky.on(Skeleton::Event::End, [&sky](const std::string&) { sky.removeFromParent(); });
    sky.play(shots >= kGreat ? "yanhua100" : "yanhua10", Skeleton::Play::Once);
    return shots >= kGreat ? kGreatShow : kSalvo;
  }

  Value chosen_;  // the shop id of a pack
};

}  // namespace

REGISTER_ACTIVITY(26, CarnivalNight, "烟花盛典");
