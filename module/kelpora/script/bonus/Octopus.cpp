// The bonus game of the octopus, which trades in goods. The player chooses a load, then three
// events change the prices. None of this changes his win, which is part of the message about the
// catch.
#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/node/Actions.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/TableRows.h"
#include "module/public/script/utils/Random.h"

namespace {

// The index list in chooseRewardedEvents() has to match this number.
constexpr size_t kEventCount = 3;

// Only the plus needs adding, as to_string() writes the minus itself: 5 becomes "+5%", -5 becomes
// "-5%" and 0 becomes "+0%".
std::string percentText(int64_t percent) {
  return (percent >= 0 ? "+" : "") + std::to_string(percent) + "%";
}

std::string priceChangeText(const std::string& goodsName, int64_t percent) {
  return goodsName + (percent ? percentText(percent) : "  0%");
}

Color priceChangeColor(int64_t percent) {
  if (!percent) return {147, 149, 152};
  return percent > 0 ? Color{125, 255, 154} : Color{255, 122, 106};
}

std::string priceText(int64_t price) { return amountText(price, kTwoDecimalsAmountStyle); }

// The events that have an extra reward, one each. If there are fewer rewards than events, they are
// chosen at random.
std::vector<size_t> chooseRewardedEvents(size_t rewardCount) {
  std::vector<size_t> eventIndexes{0, 1, 2};
  // With more rewards than events, no event gets one. They then appear together in
  // showFinalPrices().
  if (rewardCount > eventIndexes.size()) return {};
  // Erasing keeps the rest in ascending order, on which the matching of rewards to events relies.
  // With two rewards, erasing index 1 leaves {0, 2}: the first reward belongs to event 0 and the
  // second to event 2.
  while (eventIndexes.size() > rewardCount)
    eventIndexes.erase(eventIndexes.begin() + randomBetween(0l, long(eventIndexes.size()) - 1));
  return eventIndexes;
}

// After the choice, trade() sets up the prices and the event cards. Then revealEvent() and
// applyEvent() call each other in turn until the last event leads to showFinalPrices(). The prices
// on the way are worked out here for show; the final ones are read from the message.
class Octopus : public BonusGame {
 public:
  Octopus() : BonusGame("kelpora/res/plays/Octopus.csb") {}

 protected:
  bool setUp() override {
    const Value& groups = arguments()["itemGroup"];
    if (groups.empty()) return false;
    setShown("Button_close", false);
    closeBy("Button_ok");
    // The first group is chosen in advance, so that trade() has goods if the time runs out.
    chosenGoods_ = groups[0]["items"];
    fillPanel("Panel_groups", "Panel_group", groups, [this](Row row, const Value& group) {
      row.fillPanel(
          "Panel_goods", "Panel_one", group["items"],
          [this](Row cell, const Value& goods) { showGoods(cell, goods); }, 8);
      // A group without an id is shown but can't be selected.
      row.setEnabled("Button_select", group.has("groupId"));
      row.click("Button_select", SoundCue::Open, [this, groupGoods = group["items"]] {
        // The choice must be stored before endWait(), because the wait's callback, trade(), reads
        // it.
        chosenGoods_ = groupGoods;
        endWait();
      });
    });
    fillPanel("Panel_offers", "Panel_offer", arguments()["showGrowId"], showReward);
    setShown("Text_offer", arguments()["showGrowId"].size());
    // Gold is no reward on an event card; startGame() takes it from the same fields as the coins
    // of the prize.
    for (const Value& reward :
         itemsOf(arguments()["specialGrowId"], arguments()["specialGrowValue"]))
      if (reward["growId"].toInt() != Grow::GOLD) rewardIds_.push(reward["growId"]);
    waitForPlayer(5, "Text_choice", "{}s后自动选择第一组货物", [this] { trade(); });
    return true;
  }

 private:
  static void showReward(Row row, const Value& growId) { showItem(row, {{"growId", growId}}); }
  // Ids start at 1 and the table's entries at 0, so id 1 is the first entry.
  std::string nameOf(const Value& goodsId) const {
    return texts_["goods"][goodsId.toInt() - 1].toText();
  }
  void showGoods(Row row, const Value& goods) const {
    row.setPicture("Image_icon", "kelpora/res/img/kelpora/octopusPlay/picV530_octopusPlay_huoWu_" +
                                     goods["itemId"].toText() + ".png");
    row.setText("Text_name", nameOf(goods["itemId"]));
  }

  void trade() {
    setShown("Panel_choice", false);
    setShown("Panel_result", true);
    for (const Value& goods : chosenGoods_) totalPrice_ += goods["originalValue"].toInt();
    setText("Text_level", "炮倍：" + arguments()["bulletLevel"].toText("1"));
    setText("Text_before", "原价：" + priceText(totalPrice_));
    // One empty entry for each of the goods. This must come before showChosenGoods(), which reads
    // the entries by row index.
    percentChanges_.resize(chosenGoods_.size());
    showChosenGoods();
    showEvents();
    // With another number of events the cards aren't played through, and the final prices appear
    // at once. So revealEvent() and applyEvent() can count on exactly three.
    arguments()["eventInfo"].size() == kEventCount ? revealEvent(0) : showFinalPrices();
  }

  void showChosenGoods() {
    fillPanel(
        "Panel_loaded", "Panel_one", chosenGoods_,
        [this](Row row, const Value& goods) {
          showGoods(row, goods);
          // Empty means that no event has changed this price yet, and the text stays blank. A
          // value of 0 is shown as "+0%".
          const auto& percentChange = percentChanges_[row.index];
          row.setText("Text_value", priceText(goods["originalValue"].toInt()));
          row.setText("Text_change", percentChange ? percentText(*percentChange) : "");
          row.part("Text_change").setColor(priceChangeColor(percentChange.value_or(0)));
        },
        8);
    setText("Text_total", "现价：" + priceText(totalPrice_));
  }

  // --- The events: they are turned over one after the other, and some have a reward ---

  void showEvents() {
    // Drawn once for all cards, before the first is filled, so that they share the same choice.
    const std::vector<size_t> rewardedEventIndexes = chooseRewardedEvents(rewardIds_.size());
    fillPanel(
        "Panel_events", "Panel_event", arguments()["eventInfo"],
        [&](Row row, const Value& event) {
          eventRows_.push_back(row);
          showEvent(row, event);
          // The place in this list is also the index of the reward: with {0, 2}, the card of event
          // 2 is at place 1 and gets rewardIds_[1].
          const auto found = std::ranges::find(rewardedEventIndexes, row.index);
          if (found == rewardedEventIndexes.end()) return;
          row.setShown("Panel_badge", true);
          showReward(row, rewardIds_[found - rewardedEventIndexes.begin()]);
        },
        12);
  }

  // If all prices change in the same direction, the title has the colour of this direction.
  void showEvent(Row row, const Value& event) const {
    row.setText("Text_title", texts_["events"][event["itemId"].toInt() - 1]);
    const auto changesTowards = [&](int64_t direction) {
      return std::ranges::any_of(event["propRates"], [direction](const Value& percent) {
        return percent.toInt() * direction > 0;
      });
    };
    // The two answers are equal if prices go both ways or none changes, and the title then keeps
    // its colour. Changes of 10 and 0 make it green; 10 and -5 don't.
    if (changesTowards(1) != changesTowards(-1))
      row.part("Text_title").setColor(priceChangeColor(changesTowards(1) ? 1 : -1));
    row.fillPanel(
        "Panel_lines", "Panel_line", itemsOf(event["propIds"], event["propRates"]),
        [this](Row line, const Value& priceChange) {
          const int64_t percent = priceChange["value"].toInt();
          line.setText("Text_line", priceChangeText(nameOf(priceChange["growId"]), percent));
          line.part("Text_line").setColor(priceChangeColor(percent));
        },
        4);
  }

  // Only the width shrinks, so the cover seems to turn on its upright axis.
  static void flipAway(Node& node) { node.runAction(scaleTo(0.25, 0, 1)); }

  // Without a badge, the event applies at 1.75 seconds, after the cover has turned away. With one,
  // the reward flies off at that time, the badge turns away at 2.75, and the event applies at 3.5.
  void revealEvent(size_t index) {
    const Row eventRow = eventRows_[index];
    after(1, [eventRow] { flipAway(eventRow.part("Panel_cover")); });
    if (!eventRow.part("Panel_badge").isVisible())
      return after(1.75, [this, index] { applyEvent(index); });
    after(1.75, [this, eventRow] { collectReward(eventRow); });
    after(2.75, [eventRow] { flipAway(eventRow.part("Panel_badge")); });
    after(3.5, [this, index] { applyEvent(index); });
  }

  void collectReward(const Row& eventRow) {
    Node& icon = eventRow.part("Panel_badge/Image_icon");
    // A copy flies, as a child of the panel that holds the whole result, so its path can lead from
    // the card to the won rewards.
    Node& flyingIcon = part("Panel_result").addChild(icon.clone(), 1);
    // The icon and its target have different parents, so both middles are converted through world
    // space into the coordinates of Panel_result.
    const auto middleOf = [&](const Node& node) {
      const Size size = node.getContentSize();
      return part("Panel_result")
          .convertToNodeSpace(node.convertToWorldSpace({size.width / 2, size.height / 2}));
    };
    flyingIcon.setPosition(middleOf(icon));
    icon.setVisible(false);
    // The count rises only on arrival, so the reward doesn't appear in the row before its icon
    // gets there. The :: picks the action that removes the icon; without it, the name would mean
    // the window's own method.
    flyingIcon.runAction(
        sequence(together(moveTo(0.5, middleOf(part("Panel_won"))), scaleTo(0.5, 0.5f)),
                 call([this] { showRewards(++shownRewardCount_); }), ::removeSelf()));
  }
  void showRewards(size_t count) {
    // A count is enough, because the events are turned over in the order in which the rewards were
    // given to them.
    fillPanel("Panel_won", "Panel_offer", firstFew(rewardIds_, count), showReward);
  }

  // Changes the prices. After the last event, the prices are those that the server has calculated.
  void applyEvent(size_t index) {
    // The last event's own changes aren't added up, since the final prices replace the sum anyway.
    if (index + 1 == kEventCount) return showFinalPrices();
    const Value& event = arguments()["eventInfo"][index];
    double priceIncrease = 0;
    for (size_t i = 0; i < chosenGoods_.size(); ++i)
      for (const Value& priceChange : itemsOf(event["propIds"], event["propRates"])) {
        if (priceChange["growId"] != chosenGoods_[i]["itemId"]) continue;
        // A change of zero leaves the entry empty if it was empty, so no text appears.
        if (const int64_t percent = priceChange["value"].toInt())
          percentChanges_[i] = percentChanges_[i].value_or(0) + percent;
        // Each change is taken from the original price, so changes add up and don't compound: 1000
        // with 10 and then 20 percent becomes 1300, not 1320.
        priceIncrease +=
            chosenGoods_[i]["originalValue"].toDouble() * priceChange["value"].toDouble() / 100;
        break;
      }
    // Rounded down once for the whole event, not for each of the goods. A fall is rounded down
    // too: -2.5 becomes -3.
    totalPrice_ += std::llround(std::floor(priceIncrease));
    showChosenGoods();
    revealEvent(index + 1);
  }

  void showFinalPrices() {
    totalPrice_ = 0;
    for (size_t i = 0; i < chosenGoods_.size(); ++i) {
      // From here each entry has a value, so goods without a change show "+0%" instead of a blank.
      percentChanges_[i] = chosenGoods_[i]["rateAll"].toInt();
      totalPrice_ += chosenGoods_[i]["realValue"].toInt();
    }
    showChosenGoods();
    showRewards(rewardIds_.size());  // also those that were on no event
    setShown("Button_close", true);
    setShown("Button_ok", true);
    waitForPlayer(9, "Text_end", "{}s后自动关闭", [this] { removeSelf(); });
  }

  const Value texts_ = readTable("octopus");
  Value chosenGoods_;
  std::vector<std::optional<int64_t>> percentChanges_;  // for each of these goods, in percent
  int64_t totalPrice_ = 0;
  std::vector<Row> eventRows_;
  Value rewardIds_ = Value::list();
  size_t shownRewardCount_ = 0;
};

REGISTER_POPUP("popupOctopusPlay", Octopus, PopupKind::NoBackKey);

void startGame(Catch& caught) {
  const Value& message = caught.message;
  int64_t coins = 0;
  // Takes the first gold entry that isn't zero; later ones aren't added.
  for (const Value& item : itemsOf(message["specialGrowId"], message["specialGrowValue"]))
    if (item["growId"].toInt() == Grow::GOLD && !coins) coins = item["value"].toInt();
  startBonusGame("popupOctopusPlay", "octopusSign", message,
                 std::make_shared<BonusPrize>(caught, coins, message["goldMulti"].toDouble(),
                                              droppedItems(message["dropGoodsInfo"])));
}

// The usual coins and win plate are turned off, because the win goes into the BonusPrize that
// startGame() creates.
const bool areRulesAdded =
    Catch::addRules({.name = "fish_octopus_catch", .skillField = "", .itemsField = ""},
                    {{.hasFlyingCoins = false,
                      .showsWinPlate = false,
                      .beforeShowing = clearWonCoins,
                      .extraStep = startGame}});

}  // namespace
