// The card game of the dragon palace: the cards on the table, and the king card that takes all of
// them.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/GoldCards.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/zones/monkey/GoldMedal.h"
#include "module/public/script/utils/Amounts.h"
#include "module/sdk/pb/Cmd.h"

namespace {

struct PopupGoldMedal : ViewBase {
  PopupGoldMedal() : ViewBase("kelpora/res/popup/GoldMedal.csb") {}

  void onCreate() override {
    click("Button_take", SoundCue::Open, [] { cmd("kvor_eliminate_use_take_all_card"); });
    Room* room = Room::current();
    // Without a room or a table the popup still opens, but shows no cards and keeps the button
    // disabled.
    if (auto* cardTable = room ? room->part<GoldMedal>() : nullptr)
      observe(cardTable->changed, [this] { refresh(); });
    // The king cards aren't on the table, so a change of their number needs its own signal.
    observe(data().player.changed, [this](int growId) {
      if (growId == Grow::FlowerFruitPai_Wang) refresh();
    });
    // The signals tell only of later changes, so the first contents are filled in here.
    refresh();
  }

  void refresh() {
    const Room* room = Room::current();
    const auto* cardTable = room ? room->part<GoldMedal>() : nullptr;
    // This is the newest table. While the room is still playing earlier drops, the popup can
    // already show their outcome.
    const Value cards = cardTable ? cardTable->cards() : Value::list();
    fillPanel(
        "Panel_cards", "Panel_card", cards,
        [](Row row, const Value& card) { showCard(row, int(card.toInt())); }, 4);
    setShown("Text_none", cards.empty());
    setText("Text_pool", "奖池:" + amountText(valueOfGoldCards(cards), kNoDecimalsAmountStyle));
    const int64_t kingCardCount = data().player.count(Grow::FlowerFruitPai_Wang);
    showItem(Row(part("Panel_item")),
             {{"growId", Grow::FlowerFruitPai_Wang}, {"value", kingCardCount}});
    // Taking needs a king card to spend and at least one card on the table.
    setEnabled("Button_take", kingCardCount > 0 && !cards.empty());
  }
};
REGISTER_POPUP("popupGoldMedal", PopupGoldMedal);

}  // namespace
