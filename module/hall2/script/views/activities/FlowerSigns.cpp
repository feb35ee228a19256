// Tasks whose rewards are flower signs. These pay for draws in a ring of prizes, or for goods.
#include <cmath>
#include <numbers>

#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/TaskPage.h"
#include "module/public/script/mvc/Copies.h"

namespace {

constexpr int kFlowerSignId = 1001974;

class HQRW : public TaskPage {
 public:
  HQRW()
      : TaskPage({.layout = "hall2/res/Activity/new/HQHD/HQRW.csb",
                  .request = "active_flower_sign_task_info",
                  .claimRequest = "active_flower_sign_task_award",
                  .categories = {{"签到任务", "提示：签到任务活动期间仅可完成一次"},
                                 {"每日任务", "提示：每日任务每天0时刷新"},
                                 {"每日挑战", "提示：每日挑战每天0时刷新"}},
                  .keptIfMissing = {"taskInfo", "turntableConsume"}}) {}

 private:
  void show(const Value& info) override {
    constexpr int kShopGame = 1, kWheelGame = 2;
    TaskPage::show(info);
    const Value &gameType = info["gameType"], &prizes = info["gameInfo"];
    setText("Text_cost", "x" + info["turntableConsume"].toText("0"));
    showSigns(info["curFlowerCoin"]);
    setShown("Panel_wheel", gameType == kWheelGame);
    setShown("ListView_shop", gameType == kShopGame);
    if (gameType == kWheelGame) showRing(prizes);
    if (gameType == kShopGame)
      fillGrid("ListView_shop", "Panel_good", prizes,
               [this](const Row& row, const Value& prize) { fillGood(row, prize); });
    click("Button_cj", SoundCue::None, [this] { drawLots(); });
    click("Button_sell", SoundCue::Open, [this] { offerSale(); });
  }

  static void saveSigns(Value& info, const Value& reply) {
    info.set("curFlowerCoin", reply["curFlowerCoin"]);
  }
  void applyClaim(Value& info, const Value& reply) override {
    TaskPage::applyClaim(info, reply);
    saveSigns(info, reply);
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
  void showRing(const Value& prizes) {
    lights_.clear();
    const Node& panel = part("Panel_wheel");
    const auto [width, height] = panel.getContentSize();
    fillPlaced(*this, "Panel_wheel", "Panel_lot", prizes,
               [&, this](const Row& row, const Value& prize) {
                 const float angle =
                     2 * std::numbers::pi_v<float> * float(row.index) / float(prizes.size());
                 row.node.setPosition(width / 2 + 168 * std::sin(angle),
                                      height / 2 + 178 * std::cos(angle));
                 showItem(row, {{"growId", prize["growId"]}, {"value", prize["growValue"]}});
                 lights_.push_back({prize["itemId"], &row.part("Image_flash")});
               });
    markWon();
  }

  // Lights the prizes of the last draw and shows how often each was won, until the next draw.
  void markWon() const {
    for (const auto& [prize, light] : lights_) {
      const auto winCount = std::ranges::count(wonIds_, prize);
      light->setVisible(winCount > 0);
      showWins(*light->getParent(), winCount);
    }
  }

  void drawLots() {
    askAndReveal("active_flower_sign_turnplate", {{"times", drawsFor(info()["curFlowerCoin"])}},
                 {.play = [this](const Value& reply) { return playDraw(reply); },
                  .ended = [this](const Value&) { refresh(); }});
  }

  double playDraw(const Value& reply) {
    wonIds_ = Value::list();
    showSigns(reply["curFlowerCoin"]);
    markWon();
    return runLight(*this, {.lights = lights_,
                            .won = reply["itemIds"],
                            .reached = [this, wonIds = reply["itemIds"]](size_t draw) {
                              wonIds_.push(wonIds[draw]);
                              markWon();
                            }});
  }

  // --- The shop ---
  void fillGood(const Row& row, const Value& prize) {
    const int64_t limit = prize["limitTimes"].toInt(),
                  exchangeCount = prize["exchangeTimes"].toInt();
    showItemExactly(row, {{"growId", prize["growId"]}, {"value", prize["growValue"]}});
    row.setText("Text_tip",
                limit > 0 ? "限兑" + std::to_string(exchangeCount) + "/" + std::to_string(limit)
                          : "无限制");
    row.setShown("Image_ydh", limit > 0 && exchangeCount >= limit);
    setPrice(row.part<Button>("Button_excBtn"), kFlowerSignId, prize["consume"].toInt());
    row.click("Button_excBtn", SoundCue::Open, [this, id = prize["itemId"]] {
      claimReward("active_flower_sign_exchange", {{"itemId", id}, {"times", 1}}, applyExchange);
    });
  }

  static void applyExchange(Value& info, const Value& reply) {
    saveSigns(info, reply);
    setFieldById(info.at("gameInfo"), {"itemId", reply["itemId"]},
                 {"exchangeTimes", reply["exchangeTimes"]});
  }

  void offerSale() {
    newDialog(
        *this,
        "是否出售所有花签，每个花签将获得" + amountText(info()["onceSellGold"].toInt()) + "金币。",
        [this] { claimReward("active_flower_sign_sell", {}, saveSigns); }, [] {}, {"出售", "取消"});
  }

  std::vector<LightRun::Light> lights_;  // by itemId
  Value wonIds_ = Value::list();         // itemIds
};

}  // namespace

REGISTER_ACTIVITY(43, HQRW, "花签任务");
