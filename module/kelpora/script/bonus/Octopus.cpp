// The bonus game of the octopus, which trades in goods. The player chooses a load, then three
// events change the prices. None of this changes his win, which is part of the message about the
// catch.
#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/action/Actions.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/utils/TableRows.h"
#include "module/public/script/utils/Random.h"

namespace {

constexpr size_t kEventCount = 3;

std::string percent(int64_t rate) { return (rate >= 0 ? "+" : "") + std::to_string(rate) + "%"; }

std::string changeText(const std::string& goods, int64_t rate) {
  return goods + (rate ? percent(rate) : "  0%");
}

Color colorOf(int64_t rate) {
  if (!rate) return {147, 149, 152};
  return rate > 0 ? Color{125, 255, 154} : Color{255, 122, 106};
}

std::string valueText(int64_t value) { return amountText(value, kFineAwardStyle); }

// The events that have an extra reward, one each. If there are fewer rewards than events, they are
// chosen at random.
std::vector<size_t> eventsWith(size_t rewardCount) {
  std::vector<size_t> events{0, 1, 2};
  if (rewardCount > events.size()) return {};
  while (events.size() > rewardCount)
    events.erase(events.begin() + randomBetween(0l, long(events.size()) - 1));
  return events;
}

class Octopus : public BonusGame {
 public:
  Octopus() : BonusGame("kelpora/res/plays/Octopus.csb") {}

 protected:
  bool begin() override {
    const Value& groups = arguments()["itemGroup"];
    if (groups.empty()) return false;
    setShown("Button_close", false);
    closeBy("Button_ok");
    load_ = groups[0]["items"];
    fillPanel("Panel_groups", "Panel_group", groups, [this](Row row, const Value& group) {
      row.fillPanel(
          "Panel_goods", "Panel_one", group["items"],
          [this](Row cell, const Value& goods) { showGoods(cell, goods); }, 8);
      row.setEnabled("Button_select", group.has("groupId"));
      row.click("Button_select", SoundCue::Open, [this, load = group["items"]] {
        load_ = load;
        endWait();
      });
    });
    fillPanel("Panel_offers", "Panel_offer", arguments()["showGrowId"], showReward);
    setShown("Text_offer", arguments()["showGrowId"].size());
    for (const Value& reward :
         itemsOf(arguments()["specialGrowId"], arguments()["specialGrowValue"]))
      if (reward["growId"].toInt() != Grow::GOLD) rewards_.push(reward["growId"]);
    waitForPlayer(5, "Text_choice", "{}s后自动选择第一组货物", [this] { trade(); });
    return true;
  }

 private:
  static void showReward(Row row, const Value& id) { showItem(row, {{"growId", id}}); }
  std::string nameOf(const Value& goods) const {
    return texts_["goods"][goods.toInt() - 1].toText();
  }
  void showGoods(Row row, const Value& goods) const {
    row.setPicture("Image_icon", "kelpora/res/img/kelpora/octopusPlay/picV530_octopusPlay_huoWu_" +
                                     goods["itemId"].toText() + ".png");
    row.setText("Text_name", nameOf(goods["itemId"]));
  }

  void trade() {
    setShown("Panel_choice", false);
    setShown("Panel_result", true);
    for (const Value& goods : load_) totalPrice_ += goods["originalValue"].toInt();
    setText("Text_level", "炮倍：" + arguments()["bulletLevel"].toText("1"));
    setText("Text_before", "原价：" + valueText(totalPrice_));
    priceChanges_.resize(load_.size());
    showLoad();
    showEvents();
    arguments()["eventInfo"].size() == kEventCount ? revealEvent(0) : finish();
  }

  void showLoad() {
    fillPanel(
        "Panel_loaded", "Panel_one", load_,
        [this](Row row, const Value& goods) {
          showGoods(row, goods);
          const auto& change = priceChanges_[row.index];
          row.setText("Text_value", valueText(goods["originalValue"].toInt()));
          row.setText("Text_change", change ? percent(*change) : "");
          row.part("Text_change").setColor(colorOf(change.value_or(0)));
        },
        8);
    setText("Text_total", "现价：" + valueText(totalPrice_));
  }

  // --- The events: they are turned over one after the other, and some have a reward ---

  void showEvents() {
    const std::vector<size_t> rewardedEvents = eventsWith(rewards_.size());
    fillPanel(
        "Panel_events", "Panel_event", arguments()["eventInfo"],
        [&](Row row, const Value& event) {
          events_.push_back(row);
          showEvent(row, event);
          const auto found = std::ranges::find(rewardedEvents, row.index);
          if (found == rewardedEvents.end()) return;
          row.setShown("Panel_badge", true);
          showReward(row, rewards_[found - rewardedEvents.begin()]);
        },
        12);
  }

  // If all prices change in the same direction, the title has the colour of this direction.
  void showEvent(Row row, const Value& event) const {
    row.setText("Text_title", texts_["events"][event["itemId"].toInt() - 1]);
    const auto changesTowards = [&](int64_t direction) {
      return std::ranges::any_of(event["propRates"], [direction](const Value& rate) {
        return rate.toInt() * direction > 0;
      });
    };
    if (changesTowards(1) != changesTowards(-1))
      row.part("Text_title").setColor(colorOf(changesTowards(1) ? 1 : -1));
    row.fillPanel(
        "Panel_lines", "Panel_line", itemsOf(event["propIds"], event["propRates"]),
        [this](Row line, const Value& change) {
          const int64_t rate = change["value"].toInt();
          line.setText("Text_line", changeText(nameOf(change["growId"]), rate));
          line.part("Text_line").setColor(colorOf(rate));
        },
        4);
  }

  static void hideCover(Node& cover) { cover.runAction(scaleTo(0.25, 0, 1)); }

  void revealEvent(size_t index) {
    const Row event = events_[index];
    after(1, [event] { hideCover(event.part("Panel_cover")); });
    if (!event.part("Panel_badge").isVisible())
      return after(1.75, [this, index] { applyEvent(index); });
    after(1.75, [this, event] { collectReward(event); });
    after(2.75, [event] { hideCover(event.part("Panel_badge")); });
    after(3.5, [this, index] { applyEvent(index); });
  }

  void collectReward(const Row& event) {
    Node& icon = event.part("Panel_badge/Image_icon");
    Node& flying = part("Panel_result").addChild(icon.clone(), 1);
    const auto middleOf = [&](const Node& node) {
      const Size size = node.getContentSize();
      return part("Panel_result")
          .convertToNodeSpace(node.convertToWorldSpace({size.width / 2, size.height / 2}));
    };
    flying.setPosition(middleOf(icon));
    icon.setVisible(false);
    flying.runAction(sequence(spawn(moveTo(0.5, middleOf(part("Panel_won"))), scaleTo(0.5, 0.5f)),
                              call([this] { showRewards(++shownRewards_); }), ::removeSelf()));
  }
  void showRewards(size_t count) {
    fillPanel("Panel_won", "Panel_offer", firstFew(rewards_, count), showReward);
  }

  // Changes the prices. After the last event, the prices are those that the server has calculated.
  void applyEvent(size_t index) {
    if (index + 1 == kEventCount) return finish();
    const Value& event = arguments()["eventInfo"][index];
    double increase = 0;
    for (size_t i = 0; i < load_.size(); ++i)
      for (const Value& change : itemsOf(event["propIds"], event["propRates"])) {
        if (change["growId"] != load_[i]["itemId"]) continue;
        if (const int64_t rate = change["value"].toInt())
          priceChanges_[i] = priceChanges_[i].value_or(0) + rate;
        increase += load_[i]["originalValue"].toDouble() * change["value"].toDouble() / 100;
        break;
      }
    totalPrice_ += std::llround(std::floor(increase));
    showLoad();
    revealEvent(index + 1);
  }

  void finish() {
    totalPrice_ = 0;
    for (size_t i = 0; i < load_.size(); ++i) {
      priceChanges_[i] = load_[i]["rateAll"].toInt();
      totalPrice_ += load_[i]["realValue"].toInt();
    }
    showLoad();
    showRewards(rewards_.size());  // also those that were on no event
    setShown("Button_close", true);
    setShown("Button_ok", true);
    waitForPlayer(9, "Text_end", "{}s后自动关闭", [this] { removeSelf(); });
  }

  const Value texts_ = readTable("octopus");
  Value load_;                                        // the chosen goods
  std::vector<std::optional<int64_t>> priceChanges_;  // for each of these goods, in percent
  int64_t totalPrice_ = 0;
  std::vector<Row> events_;
  Value rewards_ = Value::list();
  size_t shownRewards_ = 0;  // how many of the rewards were shown
};

REGISTER_POPUP("popupOctopusPlay", Octopus, PopupKind::NoBackKey);

void startGame(Catch& caught) {
  const Value& message = caught.message;
  int64_t coins = 0;
  for (const Value& item : itemsOf(message["specialGrowId"], message["specialGrowValue"]))
    if (item["growId"].toInt() == Grow::GOLD && !coins) coins = item["value"].toInt();
  startBonusGame("popupOctopusPlay", "octopusSign", message,
                 std::make_shared<BonusPrize>(caught, coins, message["goldMulti"].toDouble(),
                                              goodsOf(message["dropGoodsInfo"])));
}

const bool catches = Catch::addRules(
    {.name = "fish_octopus_catch", .skill = "", .items = ""},
    {{.coins = false, .plate = false, .prepare = payNothing, .showMore = startGame}});

}  // namespace
