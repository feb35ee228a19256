// Tasks whose rewards are flower signs. These pay for draws in a ring of prizes, or for goods.
#include <cmath>
#include <numbers>

#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/TaskPage.h"
#include "module/public/script/mvc/Copies.h"

namespace {

constexpr int kFlowerSign = 1001974;

class HQRW : public TaskPage {
 public:
  HQRW()
      : TaskPage({.layout = "hall2/res/Activity/new/HQHD/HQRW.csb",
                  .request = "active_flower_sign_task_info",
                  .award = "active_flower_sign_task_award",
                  .categories = {{"签到任务", "提示：签到任务活动期间仅可完成一次"},
                                 {"每日任务", "提示：每日任务每天0时刷新"},
                                 {"每日挑战", "提示：每日挑战每天0时刷新"}},
                  .keptIfMissing = {"taskInfo", "turntableConsume"}}) {}

 private:
  void show(const Value& info) override {
    constexpr int kShop = 1, kWheel = 2;
    TaskPage::show(info);
    const Value &game = info["gameType"], &lots = info["gameInfo"];
    setText("Text_cost", "x" + info["turntableConsume"].toText("0"));
    showSigns(info["curFlowerCoin"]);
    setShown("Panel_wheel", game == kWheel);
    setShown("ListView_shop", game == kShop);
    if (game == kWheel) showRing(lots);
    if (game == kShop)
      fillGrid("ListView_shop", "Panel_good", lots,
               [this](const Row& row, const Value& lot) { fillGood(row, lot); });
    click("Button_cj", SoundCue::None, [this] { drawLots(); });
    click("Button_sell", SoundCue::Open, [this] { offerSale(); });
  }

  static void takeSigns(Value& info, const Value& reply) {
    info.set("curFlowerCoin", reply["curFlowerCoin"]);
  }
  void applyClaim(Value& info, const Value& reply) override {
    TaskPage::applyClaim(info, reply);
    takeSigns(info, reply);
  }

  int64_t drawsFor(const Value& signs) const {
    const int64_t cost = info()["turntableConsume"].toInt();
    return cost > 0 ? signs.toInt() / cost : 0;
  }
  void showSigns(const Value& signs) {
    setText("Text_signs", amountText(signs.toInt()));
    setEnabled("Button_cj", drawsFor(signs) > 0);
  }

  // --- The ring ---
  void showRing(const Value& lots) {
    ring_.clear();
    const Node& panel = part("Panel_wheel");
    const auto [width, height] = panel.getContentSize();
    fillPlaced(
        *this, "Panel_wheel", "Panel_lot", lots, [&, this](const Row& row, const Value& lot) {
          const float turn = 2 * std::numbers::pi_v<float> * float(row.index) / float(lots.size());
          row.node.setPosition(width / 2 + 168 * std::sin(turn), height / 2 + 178 * std::cos(turn));
          showItem(row, {{"growId", lot["growId"]}, {"value", lot["growValue"]}});
          ring_.push_back({lot["itemId"], &row.part("Image_flash")});
        });
    markWon();
  }

  // Lights the prizes of the last draw and shows how often each was won, until the next draw.
  void markWon() const {
    for (const auto& [lot, light] : ring_) {
      const auto times = std::ranges::count(won_, lot);
      light->setVisible(times > 0);
      showWins(*light->getParent(), times);
    }
  }

  void drawLots() {
    askAndReveal("active_flower_sign_turnplate", {{"times", drawsFor(info()["curFlowerCoin"])}},
                 {.play = [this](const Value& reply) { return turn(reply); },
                  .then = [this](const Value&) { refresh(); }});
  }

  double turn(const Value& reply) {
    won_ = Value::list();
    showSigns(reply["curFlowerCoin"]);
    markWon();
    return runLight(*this, {.lights = ring_,
                            .won = reply["itemIds"],
                            .reached = [this, won = reply["itemIds"]](size_t draw) {
                              won_.push(won[draw]);
                              markWon();
                            }});
  }

  // --- The shop ---
  void fillGood(const Row& row, const Value& lot) {
    const int64_t limit = lot["limitTimes"].toInt(), times = lot["exchangeTimes"].toInt();
    showUsual(row, {{"growId", lot["growId"]}, {"value", lot["growValue"]}});
    row.setText("Text_tip", limit > 0 ? "限兑" + std::to_string(times) + "/" + std::to_string(limit)
                                      : "无限制");
    row.setShown("Image_ydh", limit > 0 && times >= limit);
    setPrice(row.part<Button>("Button_excBtn"), kFlowerSign, lot["consume"].toInt());
    row.click("Button_excBtn", SoundCue::Open, [this, id = lot["itemId"]] {
      claimReward("active_flower_sign_exchange", {{"itemId", id}, {"times", 1}}, exchanged);
    });
  }

  static void exchanged(Value& info, const Value& reply) {
    takeSigns(info, reply);
    setFieldById(info.at("gameInfo"), {"itemId", reply["itemId"]},
                 {"exchangeTimes", reply["exchangeTimes"]});
  }

  void offerSale() {
    newDialog(
        *this,
        "是否出售所有花签，每个花签将获得" + amountText(info()["onceSellGold"].toInt()) + "金币。",
        [this] { claimReward("active_flower_sign_sell", {}, takeSigns); }, [] {}, {"出售", "取消"});
  }

  std::vector<LightRun::Light> ring_;  // by itemId
  Value won_ = Value::list();          // itemIds
};

}  // namespace

REGISTER_ACTIVITY(43, HQRW, "花签任务");
