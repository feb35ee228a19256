/*
 * Shows the playing cards that lie in the room and replays how dropped cards take others away.
 * Server messages and caught fish both end in addDrop, which stores the final cards at once and
 * queues the change; showNext then plays the queue one change at a time. setCards replaces
 * everything and has to come first, since drops before it are ignored. Gold that was won goes
 * through pay, apart from the queue, so its coins don't wait for earlier changes to finish
 * blinking.
 */
#include "module/kelpora/script/hud/GoldMedal.h"

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/utils/Awards.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/public/script/component/Motions.h"
#include "module/public/script/utils/Amounts.h"

namespace {

constexpr int kKing = Grow::FlowerFruitPai_Wang;
// Indexed by the distance of a card's id from kKing, so the order must follow the ids: kKing
// itself gives the first entry, kKing + 11 gives "J".
constexpr const char* kLetters[] = {"王", "A", "2", "3",  "4", "5", "6",
                                    "7",  "8", "9", "10", "J", "Q", "K"};

// Whether the zone has the card table. In these zones the second buff improves the cards.
bool hasCards(const Zone& zone) { return zone.secondBuff.high != 0; }

}  // namespace

void showCard(const Row& row, int card) {
  // An id below kKing wraps around to a huge number, so the single upper check below catches both
  // ends and falls back to the first letter.
  const auto number = size_t(card - kKing);
  row.setText("Text_card", kLetters[number < std::size(kLetters) ? number : 0]);
  // The colour depends on whether the id itself is odd, not on the letter.
  row.part("Text_card").setColor(card % 2 ? Color{200, 40, 40} : Color{40, 50, 90});
}

GoldMedal::GoldMedal(Room& room) : room_(room) {
  Node& side = addHudSide(*this, Corner::Left, "kelpora/res/hud/GoldMedal.csb");
  // Centres the layout over the field, although it is attached as a left side.
  side.setPositionX((FieldView::kField.width - side.getBoundingBox().width) / 2);
  constexpr float kButtonScale = 0.62f;
  showHudButton(side,
                {.name = "Button_goldMedal",
                 .picture = "gameUI/goldMedal.png",
                 .open = [] { showPopup("popupGoldMedal"); }},
                {436, 628})
      .setScale(kButtonScale);
  // Shows the empty list, which hides the table until cards arrive.
  show(cards_);
}

// Any value that isn't a list counts as an empty table.
void GoldMedal::setCards(const Value& cards) {
  // Cancels the delayed step of showNext together with the queue, because that step reads the
  // front of drops_ and must not meet an empty queue.
  stopAllActions();
  drops_.clear();
  hasReceivedCards_ = true;
  cards_ = cards.isList() ? cards : Value::list();
  show(cards_);
}

void GoldMedal::addDrop(const Value& record) {
  // Without the full list there is no valid state to start from, and the list that comes later
  // replaces everything anyway.
  if (!hasReceivedCards_) return;
  const int card = int(record["dropCardId"].toInt());
  Value before = cards_;
  // A card id of 0 means that nothing was dropped, so the state before equals the old cards.
  if (card) before.push(card);
  // The end state comes from the server instead of being worked out here. cards_ is thus ahead of
  // the display while changes are queued, and the next drop builds on it.
  cards_ = record["endCardList"].isList() ? record["endCardList"] : Value::list();
  const bool takesCards =
      record["cardElimitateGold"].toInt() > 0 && !record["eliminateCardList"].empty();
  drops_.push_back({before, cards_, card, takesCards});
  // Starts the replay only if the queue was empty. Otherwise a blink is already running, and its
  // delayed step goes on to this drop.
  if (drops_.size() == 1) showNext();
}

// Shows changes that take nothing at once, up to the first one that takes cards. That one stays at
// the front until its blink is over, which is how addDrop sees that a replay is running.
void GoldMedal::showNext() {
  constexpr double kBlinkSeconds = 0.9;
  while (!drops_.empty() && !drops_.front().takesCards) {
    show(drops_.front().after);
    drops_.pop_front();
  }
  if (drops_.empty()) return;
  show(drops_.front().before);
  blinkTaken(drops_.front());
  performWithDelay(
      [this] {
        show(drops_.front().after);
        drops_.pop_front();
        showNext();
      },
      kBlinkSeconds);
}

// Also signals changed, so listeners hear of it when a state becomes visible, not when its message
// arrives.
void GoldMedal::show(const Value& cards) {
  constexpr size_t kMaxCards = 14;
  cardRows_.clear();
  fillPanel(
      "Panel_cards", "Panel_card", firstFew(cards, kMaxCards),
      [this](Row row, const Value& card) {
        showCard(row, int(card.toInt()));
        cardRows_.push_back(row);
      },
      2);
  for (const char* part : {"Panel_table", "Text_word"}) setShown(part, !cards.empty());
  // The amount is worked out from the full list, even if there are more cards than the panel gets.
  setText("Text_word", "奖池:\n" + amountText(valueOfCards(cards), kNoDecimalsStyle));
  changed();
}

// The taken cards begin with the first one that is like the dropped card, which is the last one on
// the table. A king takes all cards.
void GoldMedal::blinkTaken(const Drop& drop) {
  // Once true it stays true for the following cards. With 3, 8, 5 on the table and another 8
  // dropped, 8, 5 and 8 blink.
  bool isTaken = drop.card == kKing;
  for (const Row& card : cardRows_) {
    isTaken = isTaken || drop.before[card.index] == drop.card;
    // The wait and the blink last 0.9 seconds together, the same as kBlinkSeconds in showNext;
    // change them together, or the cards are replaced before the blink ends.
    if (isTaken) card.node.runAction(sequence(wait(0.3), blink(0.6, 2)));
  }
}

void GoldMedal::pay(SeatRecord& seat, const Value& record) {
  constexpr int kFishPoints = 45;
  const int64_t gold = record["cardElimitateGold"].toInt();
  if (gold <= 0) return;
  // The coins start 50 points below the middle of the card panel. The point is converted through
  // world space because the coins live in another node.
  const Node& table = part("Panel_cards");
  const Vec2 from = room_.part<Coins>()->convertToNodeSpace(
      table.convertToWorldSpace({table.getContentSize().width / 2, -50}));
  room_.part<Coins>()->burst(from, seat.seat, seat.purse().hold(gold), kFishPoints, 0.3);
}

// The part exists only in zones that pass hasCards, so other code has to reach it through
// withTable.
REGISTER_ROOM_PART(GoldMedal, RoomLayer::Hud, hasCards);

namespace {

void withTable(Room& room, auto act) {
  // Does nothing in a room without the card table.
  if (auto* table = room.part<GoldMedal>()) act(*table);
}

const bool handlers = Room::addHandlers({
    {"kvor_eliminate_list",
     [](Room& room, const Value& message) {
       withTable(room, [&](GoldMedal& table) { table.setCards(message["cardList"]); });
     }},
    {"kvor_eliminate_use_take_all_card", Room::SinceState,
     [](Room& room, SeatRecord& seat, const Value& message) {
       withTable(room, [&](GoldMedal& table) {
         table.addDrop(message);
         table.pay(seat, message);
       });
       // Every seat's cards and coins are shown above, but the reward list and the count of kings
       // concern only the own player.
       if (!seat.isSelf) return;
       if (const Value& gold = message["cardElimitateGold"];
           gold.toInt() > 0 && findPopup("popupGoldMedal"))
         hall().show_RewardList(Value::list({{{"growId", Grow::GOLD}, {"value", gold}}}));
       // A message without the count leaves the stored one as it is instead of setting it to 0.
       if (message.has("eliminateCardCount"))
         data().player.setGrow(kKing, message["eliminateCardCount"].toInt());
     }},
    {"kvor_eliminate_use_take_all_card_fail",
     [](Room&, const Value& message) {
       if (message.has("eliminateCardCount"))
         data().player.setGrow(kKing, message["eliminateCardCount"].toInt());
     }},
    {"kvor_other_eliminate_card_drop", Room::SinceState,
     [](Room& room, const Value& drop) {
       // Carries no seat to pay, so only the table changes.
       withTable(room, [&](GoldMedal& table) { table.addDrop(drop); });
     }},
});

void showTakenCards(Room& room, int seat, const Value& cards) {
  constexpr double kReadSeconds = 4;
  if (cards.empty()) return;
  Node& panel = room.part<Coins>()->addChild(loadLayout("kelpora/res/hud/TakenCards.csb"), 5);
  panel.setPosition(placeForPlate(room, seat));
  Parts(panel).fillPanel(
      "Panel_cards", "Panel_card", cards,
      [](const Row& row, const Value& card) { showCard(row, int(card.toInt())); }, 2);
  popIn(panel);
  // After 4 seconds the panel shrinks away, and it is removed only when that has finished.
  panel.runAction(sequence(wait(kReadSeconds), call([&panel] {
                             popOut(panel, [&panel] { panel.removeFromParent(); });
                           })));
}

// If its items include coins, these fly as coins and are all that the fish pays.
void pay(Catch& caught) {
  const Value items = itemsOf(caught.message["growId"], caught.message["growCnt"]);
  const int64_t coins = amountOf(items, Grow::GOLD);
  // With 500 gold among the items, the catch and its first fish both count 500 as their win.
  // Without gold, or without a fish, the win stays as it was.
  if (coins && !caught.fish.empty()) caught.win = caught.fish.front().win = coins;
  Value otherItems = Value::list();
  // Gold is left out here, or it would drop as an item besides flying as coins.
  for (const Value& item : items)
    if (item["growId"].toInt() != Grow::GOLD) otherItems.push(item);
  caught.coins().dropItems(FieldView::kMiddle, caught.seat.seat, otherItems);
}

// The card flies to the table, like other items fly to their counters.
const bool catchRules = Catch::addRules(
    {.name = "kvor_eliminate_fish_catch", .when = Room::SinceState, .win = "fishGold", .items = ""},
    {{.prepare = pay, .showMore = [](Catch& caught) {
        // Independent of the table, so the taken cards are shown at the seat even where withTable
        // finds none.
        showTakenCards(caught.room, caught.seat.seat, caught.message["eliminateCardList"]);
        withTable(caught.room, [&](GoldMedal& table) {
          const Counter kTableCounter{617, 92};
          if (const int card = int(caught.message["dropCardId"].toInt()))
            caught.coins().dropItems(caught.from, caught.seat.seat,
                                     Value::list({{{"growId", card}, {"value", 1}}}), 1,
                                     kTableCounter);
          table.addDrop(caught.message);
          table.pay(caught.seat, caught.message);
        });
      }}});

}  // namespace
