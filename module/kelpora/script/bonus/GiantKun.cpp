// The bonus game of the giant kun, a mythical fish. It swallows the fish around it, and then one of
// seven stars. Both add to its multiplier. It can also have swallowed weapons, which the player
// wins.
#include "engine/action/Actions.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/catches/BlackHole.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/SkyGun.h"
#include "module/public/script/component/Motions.h"

namespace {

constexpr double kHoleSeconds = 2.5;

class GiantKun : public BonusGame {
 public:
  GiantKun() : BonusGame("kelpora/res/plays/GiantKun.csb") {}

 protected:
  bool begin() override {
    const Value& stars = arguments()["starIds"];
    wonCard_ = 0;
    while (wonCard_ < kCardCount &&
           (!hasCard(wonCard_) || stars[wonCard_] != arguments()["starId"]))
      ++wonCard_;
    if (wonCard_ == kCardCount) return false;
    for (size_t i = 0; i < kCardCount; ++i) addCard(i);
    setShown("Button_close", false);
    click("Button_swallow", SoundCue::Open, [this] { endWait(); });
    click("Panel_chest", SoundCue::Open, [this] {
      if (part("Image_chest").isVisible()) endWait();  // it is still closed
    });
    setVisible(false);  // until the hole in the sea has closed
    after(kHoleSeconds, [this] {
      setVisible(true);
      waitForPlayer(5, "Text_time", "吞噬{}s", [this] { spin(); });
    });
    return true;
  }

 private:
  static constexpr size_t kCardCount = 7, kMiddleSlot = 3;
  static constexpr float kSlotDistance = 190, kFirstX = -95;

  // --- The strip: the cards move on until the winning one is in the middle ---

  bool hasCard(size_t index) const {
    return arguments()["starIds"].size() > index && arguments()["starMultis"].size() > index;
  }
  static float slotX(int slot) { return kFirstX + kSlotDistance * float(slot); }

  void addCard(size_t index) {
    const Row card = addCopy("Panel_strip", "Panel_card", index);
    card.node.setPositionX(slotX(int(index)));
    if (hasCard(index)) {
      card.setPicture("Image_face",
                      "kelpora/res/img/kelpora/giantKunPlay/picV411_giantKunPlay_pai_" +
                          arguments()["starIds"][index].toText() + ".png");
      card.setText("Text_times", arguments()["starMultis"][index].toText() + "倍");
    }
    cards_.push_back(card);
  }

  void spin() {
    constexpr size_t kRounds = 2;
    setShown("Button_swallow", false);
    moveStrip(kRounds * kCardCount + (kMiddleSlot + kCardCount - wonCard_) % kCardCount);
  }
  void moveStrip(size_t stepsLeft) {
    constexpr double kStepSeconds = 0.15;
    if (!stepsLeft) return after(0.6, [this] { swallow(); });
    ++steps_;
    for (const Row& card : cards_) {
      const int slot = int((card.index + steps_) % kCardCount);
      card.node.stopAllActions();
      card.node.setPositionX(slotX(slot - 1));
      card.node.runAction(moveTo(kStepSeconds, {slotX(slot), card.node.getPositionY()}));
    }
    after(kStepSeconds, [this, stepsLeft] { moveStrip(stepsLeft - 1); });
  }

  // --- The result ---

  void swallow() {
    const int64_t star = arguments()["starGoldMulti"].toInt();
    const int64_t total = arguments()["goldMulti"].toInt(), swallowed = total - star;
    const Row& card = cards_[wonCard_];
    card.setShown("Image_glow", true);
    for (const Row& other : cards_)
      if (other.index != wonCard_) other.node.runAction(scaleTo(0.5, 0));
    after(0.5, [this, star] { showMultiplier("Text_star", star); });
    after(1, [this] {
      constexpr Vec2 kStarOffset{-130, -190};
      part("kun").runAction(
          sequence(moveBy(0.5, kStarOffset), wait(1.8), moveBy(0.6, Vec2{} - kStarOffset)));
    });
    after(1.5, [&card] { card.node.runAction(sequence(scaleTo(0.3, 1.2f), scaleTo(1.2, 0))); });
    for (int thirds = 0; thirds < 4; ++thirds)
      after(1.5 + 0.6 * thirds,
            [=, this] { showMultiplier("Text_swallowed", swallowed * thirds / 3); });
    after(3.3,
          [this, &card] { showEffect("coins", part("Panel_strip"), card.node.getPosition()); });
    after(4.2, [this, total] { showMultiplier("Text_total", total); });
    if (!arguments()["weaponGrowId"].empty()) return after(5.5, [this] { offerChest(); });
    after(5, [this] {  // the sum takes the place of the cards
      part("Panel_sum")
          .runAction(spawn(moveTo(0.3, part("Panel_strip").getPosition()), scaleTo(0.3, 1.3f)));
    });
    after(5.5, [this] { end(); });
  }
  void showMultiplier(const char* label, int64_t multiplier) {
    setText(label, multiplier);
    setShown(label, true);
    popIn(part(label));
  }

  void offerChest() {
    setShown("Panel_chest", true);
    waitForPlayer(3, "Text_chest", "点击打开宝箱{}s", [this] { openChest(); });
  }
  void openChest() {
    setShown("Image_chest", false);
    fillPanel("Panel_items", "Panel_item",
              itemsOf(arguments()["weaponGrowId"], arguments()["weaponGrowValue"]), showItem);
    end();
  }

  void end() {
    setShown("Button_close", true);
    setShown("Button_swallow", true);
    waitForPlayer(5, "Text_time", "自动关闭{}s", [this] { removeSelf(); });
  }

  std::vector<Row> cards_;
  size_t wonCard_ = 0, steps_ = 0;
};

REGISTER_POPUP("popupGiantKunPlay", GiantKun, PopupKind::NoBackKey);

// The won weapons, then the other items. dropGoodsInfo can contain the weapons too: those are left
// out.
Value goodsWon(const Value& message) {
  Value items = itemsOf(message["weaponGrowId"], message["weaponGrowValue"]);
  const Value weapons = items;
  for (const Value& item : goodsOf(message["dropGoodsInfo"]))
    if (!amountOf(weapons, int(item["growId"].toInt()))) items.push(item);
  return items;
}

void handleCatch(Room& room, const Value& message) {
  const Value& ids = message["fishId"];
  SeatRecord* seat = room.updateSeat(message);
  if (isDuplicate(room, message)) return;
  const Ref<Fish> fish(room.part<FishField>()->find(ids[0].toInt()));
  const Vec2 position = fish ? fish->getPosition() : FieldView::kMiddle;
  if (!seat) return void(openHole(room, "starHole", position, ids, [] {}));

  HeldWeapons& weapons = *room.part<HeldWeapons>();
  if (seat->isSelf && weapons.aimed() == HeldWeapons::AimKind::SuperWeapon) weapons.stopAiming();
  const int level = int(message["bulletLevel"].toInt());
  const int64_t multiplier = message["goldMulti"].toInt();
  const auto win =
      std::make_shared<BonusPrize>(room, *seat, fish ? &fish->kind : nullptr, std::max(level, 1),
                                   level * multiplier, multiplier, goodsWon(message));
  win->itemsShown = [message, seatNumber = seat->seat](Room& room) {
    if (SeatRecord* seat = room.seat(seatNumber)) winSkyGun(room, *seat, message);
  };
  if (fish) {
    sounds().playFishDeadSound(fish->kind, seat->isSelf);
    room.caught({*seat, fish->kind, level * multiplier});
  }
  room.seatChanged(*seat);
  // The local player's game exists from the start, so that the prize is paid whatever happens.
  if (win->isOwn) startBonusGame("popupGiantKunPlay", "", message, win);
  openHole(room, "starHole", position, ids, [message, win] {
    if (!win->isOwn) startBonusGame("", "kunSign", message, win);
  });
}

const bool catches = Room::addHandlers({{"fish_giant_kun_catch", handleCatch}});

}  // namespace
