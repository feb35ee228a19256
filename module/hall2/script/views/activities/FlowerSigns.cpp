// Tasks whose rewards are flower signs. These pay for draws in a ring of prizes, or for goods.
#include <cmath>
#include <numbers>

#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/TaskPage.h"
#include "module/public/script/mvc/Copies.h"

namespace {

constexpr int kFlowerSignId = 1001974;

// Adds a game to the task page. Claims, exchanges and sales take the new number of signs from
// their reply, while a draw shows it at once and reloads the record at the end.
class HQRW : public TaskPage {
 public:
  HQRW()
      : TaskPage({.layout = "hall2/res/Activity/new/HQHD/HQRW.csb",
                  .request = "active_flower_sign_task_info",
                  .claimRequest = "active_flower_sign_task_award",
                  .categories = {{"签到任务", "提示：签到任务活动期间仅可完成一次"},
                                 {"每日任务", "提示：每日任务每天0时刷新"},
                                 {"每日挑战", "提示：每日挑战每天0时刷新"}},
                  .fieldsKeptIfMissing = {"taskInfo", "turntableConsume"}}) {}

 private:
  void show(const Value& info) override {
    constexpr int kShopGame = 1, kWheelGame = 2;
    TaskPage::show(info);
    const Value &gameType = info["gameType"], &prizes = info["gameInfo"];
    setText("Text_cost", "x" + info["turntableConsume"].toText("0"));
    showFlowerSignCount(info["curFlowerCoin"]);
    setShown("Panel_wheel", gameType == kWheelGame);
    setShown("ListView_shop", gameType == kShopGame);
    // gameType decides which game is filled. For an unknown type both panels stay hidden.
    if (gameType == kWheelGame) showRing(prizes);
    if (gameType == kShopGame)
      fillGrid("ListView_shop", "Panel_good", prizes,
               [this](const Row& row, const Value& goods) { fillGoods(row, goods); });
    click("Button_cj", SoundCue::None, [this] { drawPrizes(); });
    click("Button_sell", SoundCue::Open, [this] { askToConfirmSale(); });
  }

  static void copyFlowerSignCount(Value& info, const Value& reply) {
    info.set("curFlowerCoin", reply["curFlowerCoin"]);
  }
  void applyClaim(Value& info, const Value& reply) override {
    // The base class updates the tasks. The number of signs is this page's own field and has to be
    // copied here.
    TaskPage::applyClaim(info, reply);
    copyFlowerSignCount(info, reply);
  }

  int64_t affordableDraws(const Value& flowerSignCount) const {
    const int64_t cost = currentInfo()["turntableConsume"].toInt();
    // At a cost of 200, 950 signs pay for 4 draws. A cost of 0 gives no draws, which disables the
    // button and avoids a division by zero.
    return cost > 0 ? flowerSignCount.toInt() / cost : 0;
  }
  void showFlowerSignCount(const Value& flowerSignCount) {
    setText("Text_signs", amountText(flowerSignCount.toInt()));
    setEnabled("Button_cj", affordableDraws(flowerSignCount) > 0);
  }

  // --- The ring ---
  void showRing(const Value& prizes) {
    // The list points to nodes of the ring. It is emptied first, or a refresh would add the same
    // prizes again.
    lights_.clear();
    const Node& panel = part("Panel_wheel");
    const auto [width, height] = panel.getContentSize();
    fillAtPositions(*this, "Panel_wheel", "Panel_lot", prizes,
                    [&, this](const Row& row, const Value& prize) {
                      // Starts at the top and goes clockwise. Of 8 prizes, number 2 has the angle
                      // π/2, so it lies 168 to the right of the centre at the same height.
                      const float angle =
                          2 * std::numbers::pi_v<float> * float(row.index) / float(prizes.size());
                      row.node.setPosition(width / 2 + 168 * std::sin(angle),
                                           height / 2 + 178 * std::cos(angle));
                      showItem(row, {{"growId", prize["growId"]}, {"value", prize["growValue"]}});
                      lights_.push_back({prize["itemId"], &row.part("Image_flash")});
                    });
    // The reload after a draw fills the ring again, so the wins are marked again from
    // litPrizeIds_.
    markWonPrizes();
  }

  // Lights the prizes of the last draw and shows how often each was won, until the next draw.
  void markWonPrizes() const {
    for (const auto& [prizeId, light] : lights_) {
      // A prize can be won several times in one request: the ids 5, 7, 5 light two prizes and
      // count 2 for the first.
      const auto winCount = std::ranges::count(litPrizeIds_, prizeId);
      light->setVisible(winCount > 0);
      showWinCount(*light->getParent(), winCount);
    }
  }

  void drawPrizes() {
    requestAndReveal("active_flower_sign_turnplate",
                     {{"times", affordableDraws(currentInfo()["curFlowerCoin"])}},
                     {.playAndGetSeconds = [this](const Value& reply) { return playDraw(reply); },
                      .onEnded = [this](const Value&) { reload(); }});
  }

  double playDraw(const Value& reply) {
    // The old wins are forgotten and their lights put out before the light runs. Then the list
    // grows by one id for each prize reached, so the marks appear one after the other.
    litPrizeIds_ = Value::list();
    showFlowerSignCount(reply["curFlowerCoin"]);
    markWonPrizes();
    return runLight(*this, {.lights = lights_,
                            .wonPrizeIds = reply["itemIds"],
                            .onPrizeLit = [this, wonPrizeIds = reply["itemIds"]](size_t drawIndex) {
                              litPrizeIds_.push(wonPrizeIds[drawIndex]);
                              markWonPrizes();
                            }});
  }

  // --- The shop ---
  void fillGoods(const Row& row, const Value& goods) {
    const int64_t limit = goods["limitTimes"].toInt(),
                  exchangeCount = goods["exchangeTimes"].toInt();
    showItemWithUsualAmount(row, {{"growId", goods["growId"]}, {"value", goods["growValue"]}});
    // A limit of 0 means unlimited. Such goods never get the sold-out mark either.
    row.setText("Text_tip",
                limit > 0 ? "限兑" + std::to_string(exchangeCount) + "/" + std::to_string(limit)
                          : "无限制");
    row.setShown("Image_ydh", limit > 0 && exchangeCount >= limit);
    setPrice(row.part<Button>("Button_excBtn"), kFlowerSignId, goods["consume"].toInt());
    row.click("Button_excBtn", SoundCue::Open, [this, id = goods["itemId"]] {
      claimReward("active_flower_sign_exchange", {{"itemId", id}, {"times", 1}}, applyExchange);
    });
  }

  static void applyExchange(Value& info, const Value& reply) {
    copyFlowerSignCount(info, reply);
    // Changes the count of this one item in the record, so the list needs no reload.
    setFieldById(info.at("gameInfo"), {"itemId", reply["itemId"]},
                 {"exchangeTimes", reply["exchangeTimes"]});
  }

  void askToConfirmSale() {
    newDialog(
        *this,
        "是否出售所有花签，每个花签将获得" + amountText(currentInfo()["onceSellGold"].toInt()) +
            "金币。",
        [this] { claimReward("active_flower_sign_sell", {}, copyFlowerSignCount); }, [] {},
        {"出售", "取消"});
  }

  // The pointers belong to the ring's panel. showRing() renews them and runLight() gets them for
  // the animation.
  std::vector<LightRun::Light> lights_;  // one for each prize
  Value litPrizeIds_ = Value::list();    // one for each win that is shown
};

}  // namespace

REGISTER_ACTIVITY(43, HQRW, "花签任务");
