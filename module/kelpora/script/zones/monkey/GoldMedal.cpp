/*
 * Plays card drops on a shared table one after another, although messages can arrive faster than
 * the animation. A full list from the server resets the table and must come first; after it, each
 * drop is queued with the cards before and after it. Drops that take cards blink before the table
 * changes, the others are shown at once. The room messages and the catch rule at the end feed the
 * same queue, and start the coins for taken cards without waiting for it.
 */
#include "module/kelpora/script/zones/monkey/GoldMedal.h"

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/GoldCards.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/public/script/component/Motions.h"
#include "module/public/script/utils/Amounts.h"

namespace {

constexpr int kKingCard = Grow::FlowerFruitPai_Wang;
constexpr const char* kCardLetters[] = {"王", "A", "2", "3",  "4", "5", "6",
                                        "7",  "8", "9", "10", "J", "Q", "K"};

// Whether the zone has the card table. In these zones the second buff improves the cards.
bool hasCardTable(const Zone& zone) { return zone.secondBuff.highItemId != 0; }

}  // namespace

void showCard(const Row& row, int cardId) {
  // The letters follow the ids from the king on: 1 above it is "A", 11 above it is "J". A smaller
  // id wraps round to a huge index, so it falls back to the king's letter, as an id that is too
  // large does.
  const auto letterIndex = size_t(cardId - kKingCard);
  row.setText("Text_card", kCardLetters[letterIndex < std::size(kCardLetters) ? letterIndex : 0]);
  row.part("Text_card").setColor(cardId % 2 ? Color{200, 40, 40} : Color{40, 50, 90});
}

GoldMedal::GoldMedal(Room& room) : room_(room) {
  Node& layout = addHudLayout(*this, Side::Left, "kelpora/res/hud/GoldMedal.csb");
  layout.setPositionX((FieldView::kFieldSize.width - layout.getBoundingBox().width) / 2);
  constexpr float kButtonScale = 0.62f;
  createHudButton(layout,
                  {.name = "Button_goldMedal",
                   .picture = "gameUI/goldMedal.png",
                   .open = [] { showPopup("popupGoldMedal"); }},
                  {436, 628})
      .setScale(kButtonScale);
  showCards(cards_);
}

void GoldMedal::setCards(const Value& cards) {
  // This belongs together with emptying the queue. A delayed step of showNextDrop() that was left
  // running would read the front of an empty queue.
  stopAllActions();
  pendingDrops_.clear();
  hasReceivedCards_ = true;
  cards_ = cards.isList() ? cards : Value::list();
  showCards(cards_);
}

void GoldMedal::addDrop(const Value& record) {
  // Drops before the first setCards() are ignored, because the full list replaces the table
  // anyway.
  if (!hasReceivedCards_) return;
  const int cardId = int(record["dropCardId"].toInt());
  // With A and 5 on the table, a dropped 5 gives A, 5, 5 as the cards before, and the cards after
  // are what the server reports, such as A. `cards_` moves on at once, even if earlier drops are
  // still waiting, so the next drop builds on the right table.
  Value cardsBefore = cards_;
  if (cardId) cardsBefore.push(cardId);
  cards_ = record["endCardList"].isList() ? record["endCardList"] : Value::list();
  const bool takesCards =
      record["cardElimitateGold"].toInt() > 0 && !record["eliminateCardList"].empty();
  pendingDrops_.push_back({cardsBefore, cards_, cardId, takesCards});
  // A drop that blinks stays in the queue until it is over, so a size of 1 means that nothing is
  // playing. Otherwise the running chain reaches this drop by itself.
  if (pendingDrops_.size() == 1) showNextDrop();
}

void GoldMedal::showNextDrop() {
  constexpr double kBlinkSeconds = 0.9;
  // Drops that take nothing need no pause, so all of them up to the next one that takes cards are
  // shown in one go.
  while (!pendingDrops_.empty() && !pendingDrops_.front().takesCards) {
    showCards(pendingDrops_.front().cardsAfter);
    pendingDrops_.pop_front();
  }
  if (pendingDrops_.empty()) return;
  showCards(pendingDrops_.front().cardsBefore);
  blinkTakenCards(pendingDrops_.front());
  // The 0.9 seconds are the wait of 0.3 and the blinking of 0.6 in blinkTakenCards(). The drop
  // stays at the front until then, because the callback still reads it.
  performWithDelay(
      [this] {
        showCards(pendingDrops_.front().cardsAfter);
        pendingDrops_.pop_front();
        showNextDrop();
      },
      kBlinkSeconds);
}

void GoldMedal::showCards(const Value& cards) {
  constexpr size_t kMaxCards = 14;
  // The old rows must go first, because blinkTakenCards() uses the index of each row to look up
  // its card.
  cardRows_.clear();
  fillPanel(
      "Panel_cards", "Panel_card", firstFew(cards, kMaxCards),
      [this](Row row, const Value& card) {
        showCard(row, int(card.toInt()));
        cardRows_.push_back(row);
      },
      2);
  for (const char* part : {"Panel_table", "Text_word"}) setShown(part, !cards.empty());
  // The prize is for the whole list, including cards beyond the 14 that are shown.
  setText("Text_word", "奖池:\n" + amountText(valueOfGoldCards(cards), kNoDecimalsAmountStyle));
  // While drops are waiting, cards() is ahead of the cards shown here. Listeners that read it get
  // the newest table.
  changed();
}

// The taken cards begin with the first one that is like the dropped card, which is the last one on
// the table. A king takes all cards.
void GoldMedal::blinkTakenCards(const Drop& drop) {
  // With K, 5, A and 5 on the table and a dropped 5, the first 5 sets this and it stays set, so
  // the last three cards blink.
  bool isTaken = drop.cardId == kKingCard;
  for (const Row& cardRow : cardRows_) {
    isTaken = isTaken || drop.cardsBefore[cardRow.index] == drop.cardId;
    if (isTaken) cardRow.node.runAction(sequence(wait(0.3), blink(0.6, 2)));
  }
}

void GoldMedal::payForTakenCards(SeatRecord& seat, const Value& record) {
  constexpr int kFishValue = 45;  // shows as many coins as for such a fish
  const int64_t gold = record["cardElimitateGold"].toInt();
  if (gold <= 0) return;
  const Node& table = part("Panel_cards");
  const Vec2 from = room_.part<Coins>()->convertToNodeSpace(
      table.convertToWorldSpace({table.getContentSize().width / 2, -50}));
  room_.part<Coins>()->burst(from, seat.seatNumber, seat.purse().holdBack(gold), kFishValue, 0.3);
}

REGISTER_ROOM_PART(GoldMedal, RoomLayer::Hud, hasCardTable);

namespace {

// Does nothing in a room without the table, so the handlers needn't check for it.
void withTable(Room& room, auto act) {
  if (auto* table = room.part<GoldMedal>()) act(*table);
}

const bool areHandlersAdded = Room::addHandlers({
    {"kvor_eliminate_list",
     [](Room& room, const Value& message) {
       withTable(room, [&](GoldMedal& table) { table.setCards(message["cardList"]); });
     }},
    {"kvor_eliminate_use_take_all_card", Room::OnlyWithRoomState,
     [](Room& room, SeatRecord& seat, const Value& message) {
       withTable(room, [&](GoldMedal& table) {
         table.addDrop(message);
         table.payForTakenCards(seat, message);
       });
       if (!seat.isSelf) return;
       if (const Value& gold = message["cardElimitateGold"];
           gold.toInt() > 0 && findPopup("popupGoldMedal"))
         hall().show_RewardList(Value::list({{{"growId", Grow::GOLD}, {"value", gold}}}));
       // The message gives the new number of king cards, not a difference. If it is missing, the
       // old number is kept.
       if (message.has("eliminateCardCount"))
         data().player.setGrow(kKingCard, message["eliminateCardCount"].toInt());
     }},
    {"kvor_eliminate_use_take_all_card_fail",
     [](Room&, const Value& message) {
       if (message.has("eliminateCardCount"))
         data().player.setGrow(kKingCard, message["eliminateCardCount"].toInt());
     }},
    {"kvor_other_eliminate_card_drop", Room::OnlyWithRoomState,
     [](Room& room, const Value& drop) {
       withTable(room, [&](GoldMedal& table) { table.addDrop(drop); });
     }},
});

void showTakenCards(Room& room, int seatNumber, const Value& cards) {
  constexpr double kVisibleSeconds = 4;
  if (cards.empty()) return;
  Node& panel = room.part<Coins>()->addChild(loadLayout("kelpora/res/hud/TakenCards.csb"), 5);
  panel.setPosition(platePosition(room, seatNumber));
  Parts(panel).fillPanel(
      "Panel_cards", "Panel_card", cards,
      [](const Row& row, const Value& card) { showCard(row, int(card.toInt())); }, 2);
  popIn(panel);
  panel.runAction(sequence(wait(kVisibleSeconds), call([&panel] {
                             shrinkAway(panel, [&panel] { panel.removeFromParent(); });
                           })));
}

// If its items include coins, these fly as coins and are all that the fish pays.
void dropWonItems(Catch& caught) {
  const Value items = itemsOf(caught.message["growId"], caught.message["growCnt"]);
  const int64_t coins = amountOf(items, Grow::GOLD);
  if (coins && !caught.fishList.empty()) caught.wonCoins = caught.fishList.front().wonCoins = coins;
  Value otherItems = Value::list();
  // Coins are left out here, otherwise they would drop as an item as well.
  for (const Value& item : items)
    if (item["growId"].toInt() != Grow::GOLD) otherItems.push(item);
  caught.coinsLayer().dropItems(FieldView::kMiddle, caught.seat.seatNumber, otherItems);
}

// The card flies to the table, like other items fly to their counters.
const bool areRulesAdded = Catch::addRules(
    {.name = "kvor_eliminate_fish_catch",
     .when = Room::OnlyWithRoomState,
     .wonCoinsField = "fishGold",
     .itemsField = ""},
    {{.beforeShowing = dropWonItems, .extraStep = [](Catch& caught) {
        showTakenCards(caught.room, caught.seat.seatNumber, caught.message["eliminateCardList"]);
        withTable(caught.room, [&](GoldMedal& table) {
          const ItemTarget kTablePosition{617, 92};
          // Without a card nothing flies, but the record is still added below, because it also
          // brings the new list of cards.
          if (const int cardId = int(caught.message["dropCardId"].toInt()))
            caught.coinsLayer().dropItems(caught.position, caught.seat.seatNumber,
                                          Value::list({{{"growId", cardId}, {"value", 1}}}), 1,
                                          kTablePosition);
          table.addDrop(caught.message);
          table.payForTakenCards(caught.seat, caught.message);
        });
      }}});

}  // namespace
