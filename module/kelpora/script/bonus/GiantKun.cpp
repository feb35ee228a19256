// The bonus game of the giant kun, a mythical fish. It swallows the fish around it, and then one of
// seven stars. Both add to its multiplier. It can also have swallowed weapons, which the player
// wins.
#include "engine/node/Actions.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/catches/BlackHole.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/SkyGun.h"
#include "module/public/script/component/Motions.h"

namespace {

constexpr double kBlackHoleSeconds = 2.5;

// The course is a chain of delayed calls: setUp() finds the winning card, spin() and moveStrip()
// bring it to the middle, and swallow() plays the result. Then the window waits to be closed,
// after a chest if weapons were won. The player's taps only shorten waits; the result is known
// from the arguments before the strip moves.
class GiantKun : public BonusGame {
 public:
  GiantKun() : BonusGame("kelpora/res/plays/GiantKun.csb") {}

 protected:
  bool setUp() override {
    const Value& stars = arguments()["starIds"];
    // Looks for the card with the won star. hasStar() is asked first, so that no index past the
    // end of the lists is read. If no card matches, the index ends at kCardCount and the game
    // doesn't start.
    wonCardIndex_ = 0;
    while (wonCardIndex_ < kCardCount &&
           (!hasStar(wonCardIndex_) || stars[wonCardIndex_] != arguments()["starId"]))
      ++wonCardIndex_;
    if (wonCardIndex_ == kCardCount) return false;
    // All seven cards are made even if there are fewer stars, because the strip's arithmetic
    // counts on seven.
    for (size_t i = 0; i < kCardCount; ++i) addCard(i);
    setShown("Button_close", false);
    click("Button_swallow", SoundCue::Open, [this] { endWait(); });
    click("Panel_chest", SoundCue::Open, [this] {
      if (part("Image_chest").isVisible()) endWait();  // it is still closed
    });
    setVisible(false);  // until the hole in the sea has closed
    // The countdown starts only when the window is visible, so the player has the full five
    // seconds.
    after(kBlackHoleSeconds, [this] {
      setVisible(true);
      waitForPlayer(5, "Text_time", "吞噬{}s", [this] { spin(); });
    });
    return true;
  }

 private:
  // Slot 0 is at x = -95, the middle slot 3 at 475 and the last slot 6 at 1045.
  static constexpr size_t kCardCount = 7, kMiddleSlot = 3;
  static constexpr float kSlotDistance = 190, kFirstSlotX = -95;

  // --- The strip: cards with the stars move on until the winning one is in the middle ---

  bool hasStar(size_t index) const {
    return arguments()["starIds"].size() > index && arguments()["starMultis"].size() > index;
  }
  // The slot is signed because moveStrip() also asks for slot -1, the place from which a card
  // enters on the left.
  static float slotX(int slot) { return kFirstSlotX + kSlotDistance * float(slot); }

  void addCard(size_t index) {
    const Row card = addCopy("Panel_strip", "Panel_card", index);
    card.node.setPositionX(slotX(int(index)));
    if (hasStar(index)) {
      card.setPicture("Image_face",
                      "kelpora/res/img/kelpora/giantKunPlay/picV411_giantKunPlay_pai_" +
                          arguments()["starIds"][index].toText() + ".png");
      card.setText("Text_times", arguments()["starMultis"][index].toText() + "倍");
    }
    cards_.push_back(card);
  }

  void spin() {
    constexpr size_t kRoundCount = 2;
    setShown("Button_swallow", false);
    // After two full rounds come the steps that take the winner to the middle. For card 5 these
    // are (3 + 7 - 5) % 7 = 5, so 19 in all, and (5 + 19) % 7 is slot 3. Adding kCardCount first
    // keeps the unsigned difference from going below zero.
    moveStrip(kRoundCount * kCardCount + (kMiddleSlot + kCardCount - wonCardIndex_) % kCardCount);
  }
  void moveStrip(size_t stepsLeft) {
    constexpr double kStepSeconds = 0.15;
    if (!stepsLeft) return after(0.6, [this] { swallow(); });
    ++movedStepCount_;
    for (const Row& card : cards_) {
      // A card's slot follows from its index and the steps so far, so the cards need no positions
      // of their own. The one that leaves slot 6 gets slot 0 and comes in again from slot -1.
      const int slot = int((card.index + movedStepCount_) % kCardCount);
      // The last move may not be quite finished when the next step begins. Stopping it and setting
      // the exact start keeps the cards evenly spaced.
      card.node.stopAllActions();
      card.node.setPositionX(slotX(slot - 1));
      card.node.runAction(moveTo(kStepSeconds, {slotX(slot), card.node.getPositionY()}));
    }
    after(kStepSeconds, [this, stepsLeft] { moveStrip(stepsLeft - 1); });
  }

  // --- The result ---

  void swallow() {
    const int64_t starMultiplier = arguments()["starGoldMulti"].toInt();
    const int64_t totalMultiplier = arguments()["goldMulti"].toInt(),
                  swallowedMultiplier = totalMultiplier - starMultiplier;
    // The delayed calls below hold a reference to this element. It stays valid because no card is
    // added to cards_ after setUp().
    const Row& card = cards_[wonCardIndex_];
    card.setShown("Image_glow", true);
    for (const Row& otherCard : cards_)
      if (otherCard.index != wonCardIndex_) otherCard.node.runAction(scaleTo(0.5, 0));
    after(0.5, [this, starMultiplier] { showMultiplier("Text_star", starMultiplier); });
    after(1, [this] {
      constexpr Vec2 kStarOffset{-130, -190};
      // The kun swims to the star, waits while the card shrinks, and returns by the opposite
      // offset, so it ends where it began.
      part("kun").runAction(
          sequence(moveBy(0.5, kStarOffset), wait(1.8), moveBy(0.6, Vec2{} - kStarOffset)));
    });
    after(1.5, [&card] { card.node.runAction(sequence(scaleTo(0.3, 1.2f), scaleTo(1.2, 0))); });
    // Counts up in four steps, 0.6 seconds apart: 100 is shown as 0, 33, 66 and 100. Multiplying
    // before dividing makes the last step exact.
    for (int thirds = 0; thirds < 4; ++thirds)
      after(1.5 + 0.6 * thirds,
            [=, this] { showMultiplier("Text_swallowed", swallowedMultiplier * thirds / 3); });
    // By now the winning card has shrunk to nothing, and the count has reached its last step.
    after(3.3,
          [this, &card] { showEffect("coins", part("Panel_strip"), card.node.getPosition()); });
    after(4.2, [this, totalMultiplier] { showMultiplier("Text_total", totalMultiplier); });
    // With weapons the chest comes next, and the sum stays where it is. openChest() leads to
    // waitForClose() later.
    if (!arguments()["weaponGrowId"].empty()) return after(5.5, [this] { offerChest(); });
    after(5, [this] {  // the sum takes the place of the cards
      part("Panel_sum")
          .runAction(together(moveTo(0.3, part("Panel_strip").getPosition()), scaleTo(0.3, 1.3f)));
    });
    after(5.5, [this] { waitForClose(); });
  }
  void showMultiplier(const char* labelName, int64_t multiplier) {
    setText(labelName, multiplier);
    setShown(labelName, true);
    popIn(part(labelName));
  }

  void offerChest() {
    setShown("Panel_chest", true);
    // If the player doesn't tap, the chest opens by itself, so the weapons are shown in either
    // case.
    waitForPlayer(3, "Text_chest", "点击打开宝箱{}s", [this] { openChest(); });
  }
  void openChest() {
    setShown("Image_chest", false);
    fillPanel("Panel_items", "Panel_item",
              itemsOf(arguments()["weaponGrowId"], arguments()["weaponGrowValue"]), showItem);
    waitForClose();
  }

  void waitForClose() {
    setShown("Button_close", true);
    // The same button now closes the window: its click only ends the current wait, and that wait's
    // callback is now removeSelf().
    setShown("Button_swallow", true);
    waitForPlayer(5, "Text_time", "自动关闭{}s", [this] { removeSelf(); });
  }

  std::vector<Row> cards_;
  size_t wonCardIndex_ = 0, movedStepCount_ = 0;
};

REGISTER_POPUP("popupGiantKunPlay", GiantKun, PopupKind::NoBackKey);

// The won weapons, then the other items. dropGoodsInfo can contain the weapons too: those are left
// out.
Value weaponsAndItems(const Value& message) {
  Value items = itemsOf(message["weaponGrowId"], message["weaponGrowValue"]);
  const Value weapons = items;
  // The comparison is by growId, so a weapon is left out even if its amount here differs.
  for (const Value& item : droppedItems(message["dropGoodsInfo"]))
    if (!amountOf(weapons, int(item["growId"].toInt()))) items.push(item);
  return items;
}

void handleCatch(Room& room, const Value& message) {
  const Value& fishIds = message["fishId"];
  // This comes before the check for duplicates, so a repeated message still updates the gold but
  // doesn't start a second game.
  SeatRecord* seat = room.updateSeatGold(message);
  if (isDuplicate(room, message)) return;
  // The fish may be gone from the field already. Then the hole opens in the middle, and the sound
  // and the report of the catch are left out.
  const Ref<Fish> kun(room.part<FishField>()->find(fishIds[0].toInt()));
  const Vec2 kunPosition = kun ? kun->getPosition() : FieldView::kMiddle;
  if (!seat) return void(openBlackHole(room, "starHole", kunPosition, fishIds, [] {}));

  HeldWeapons& heldWeapons = *room.part<HeldWeapons>();
  if (seat->isSelf && heldWeapons.aimKind() == HeldWeapons::AimKind::SuperWeapon)
    heldWeapons.stopAiming();
  const int cannonLevel = int(message["bulletLevel"].toInt());
  const int64_t multiplier = message["goldMulti"].toInt();
  // The prize gets a cannon level of at least 1, but the coins are calculated with the level as it
  // was sent: level 100 and multiplier 150 give 15000, level 0 gives none.
  const auto prize = std::make_shared<BonusPrize>(
      room, *seat, kun ? &kun->kind : nullptr, std::max(cannonLevel, 1), cannonLevel * multiplier,
      multiplier, weaponsAndItems(message));
  // The message is captured by value because the items fly long after this handler has returned.
  prize->onItemsFly = [message](Room& currentRoom, SeatRecord* winner) {
    if (winner) giveSkyGun(currentRoom, *winner, message);
  };
  if (kun) {
    sounds().playFishDeadSound(kun->kind, seat->isSelf);
    room.fishCaught({*seat, kun->kind, cannonLevel * multiplier});
  }
  room.seatChanged(*seat);
  // The local player's game exists from the start, so that the prize is paid whatever happens.
  if (prize->isOwn) startBonusGame("popupGiantKunPlay", "", message, prize);
  // For other players' catches the sign appears only after the hole. The callback shares ownership
  // of the prize, which keeps it alive until then.
  openBlackHole(room, "starHole", kunPosition, fishIds, [message, prize] {
    if (!prize->isOwn) startBonusGame("", "kunSign", message, prize);
  });
}

const bool areHandlersAdded = Room::addHandlers({{"fish_giant_kun_catch", handleCatch}});

}  // namespace
