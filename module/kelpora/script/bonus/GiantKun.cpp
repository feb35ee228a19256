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

constexpr double kHoleCloses = 2.5;

class GiantKun : public BonusGame {
 public:
  GiantKun() : BonusGame("kelpora/res/plays/GiantKun.csb") {}

 protected:
  bool begin() override {
    const Value& stars = arguments()["starIds"];
    chosen_ = 0;
    while (chosen_ < kCards && (!isCard(chosen_) || stars[chosen_] != arguments()["starId"]))
      ++chosen_;
    if (chosen_ == kCards) return false;
    for (size_t i = 0; i < kCards; ++i) addCard(i);
    setShown("Button_close", false);
    click("Button_swallow", SoundCue::Open, [this] { endWait(); });
    click("Panel_chest", SoundCue::Open, [this] {
      if (part("Image_chest").isVisible()) endWait();  // it is still closed
    });
    setVisible(false);  // until the hole in the sea has closed
    after(kHoleCloses, [this] {
      setVisible(true);
      waitForPlayer(5, "Text_time", "吞噬{}s", [this] { spin(); });
    });
    return true;
  }

 private:
  static constexpr size_t kCards = 7, kMiddle = 3;
  static constexpr float kStep = 190, kFirst = -95;

  // --- The strip: the cards move on until the winning one is in the middle ---

  bool isCard(size_t number) const {
    return arguments()["starIds"].size() > number && arguments()["starMultis"].size() > number;
  }
  static float place(int slot) { return kFirst + kStep * float(slot); }

  void addCard(size_t number) {
    const Row card = addCopy("Panel_strip", "Panel_card", number);
    card.node.setPositionX(place(int(number)));
    if (isCard(number)) {
      card.setPicture("Image_face",
                      "kelpora/res/img/kelpora/giantKunPlay/picV411_giantKunPlay_pai_" +
                          arguments()["starIds"][number].toText() + ".png");
      card.setText("Text_times", arguments()["starMultis"][number].toText() + "倍");
    }
    cards_.push_back(card);
  }

  void spin() {
    constexpr size_t kRounds = 2;
    setShown("Button_swallow", false);
    step(kRounds * kCards + (kMiddle + kCards - chosen_) % kCards);
  }
  void step(size_t left) {
    constexpr double kEach = 0.15;
    if (!left) return after(0.6, [this] { swallow(); });
    ++turned_;
    for (const Row& card : cards_) {
      const int slot = int((card.index + turned_) % kCards);
      card.node.stopAllActions();
      card.node.setPositionX(place(slot - 1));
      card.node.runAction(moveTo(kEach, {place(slot), card.node.getPositionY()}));
    }
    after(kEach, [this, left] { step(left - 1); });
  }

  // --- The result ---

  void swallow() {
    const int64_t star = arguments()["starGoldMulti"].toInt();
    const int64_t all = arguments()["goldMulti"].toInt(), swallowed = all - star;
    const Row& card = cards_[chosen_];
    card.setShown("Image_glow", true);
    for (const Row& other : cards_)
      if (other.index != chosen_) other.node.runAction(scaleTo(0.5, 0));
    after(0.5, [this, star] { showTimes("Text_star", star); });
    after(1, [this] {
      constexpr Vec2 kToStar{-130, -190};
      part("kun").runAction(
          sequence(moveBy(0.5, kToStar), wait(1.8), moveBy(0.6, Vec2{} - kToStar)));
    });
    after(1.5, [&card] { card.node.runAction(sequence(scaleTo(0.3, 1.2f), scaleTo(1.2, 0))); });
    for (int third = 0; third < 4; ++third)
      after(1.5 + 0.6 * third, [=, this] { showTimes("Text_swallowed", swallowed * third / 3); });
    after(3.3,
          [this, &card] { showEffect("coins", part("Panel_strip"), card.node.getPosition()); });
    after(4.2, [this, all] { showTimes("Text_total", all); });
    if (!arguments()["weaponGrowId"].empty()) return after(5.5, [this] { offerChest(); });
    after(5, [this] {  // the sum takes the place of the cards
      part("Panel_sum")
          .runAction(spawn(moveTo(0.3, part("Panel_strip").getPosition()), scaleTo(0.3, 1.3f)));
    });
    after(5.5, [this] { end(); });
  }
  void showTimes(const char* label, int64_t times) {
    setText(label, times);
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
  size_t chosen_ = 0, turned_ = 0;
};

REGISTER_POPUP("popupGiantKunPlay", GiantKun, PopupKind::Kept);

// The won weapons, then the other items. dropGoodsInfo can contain the weapons too: those are left
// out.
Value goodsWon(const Value& message) {
  Value all = itemsOf(message["weaponGrowId"], message["weaponGrowValue"]);
  const Value weapons = all;
  for (const Value& one : goodsOf(message["dropGoodsInfo"]))
    if (!countOf(weapons, int(one["growId"].toInt()))) all.push(one);
  return all;
}

void caught(Room& room, const Value& message) {
  const Value& ids = message["fishId"];
  SeatRecord* seat = room.updateSeat(message);
  if (isDuplicate(room, message)) return;
  const Ref<Fish> fish(room.part<FishField>()->find(ids[0].toInt()));
  const Vec2 at = fish ? fish->getPosition() : FieldView::kMiddle;
  if (!seat) return void(openHole(room, "starHole", at, ids, [] {}));

  HeldWeapons& hand = *room.part<HeldWeapons>();
  if (seat->isSelf && hand.aimed() == HeldWeapons::AimKind::SuperWeapon) hand.stopAiming();
  const int level = int(message["bulletLevel"].toInt());
  const int64_t times = message["goldMulti"].toInt();
  const auto win =
      std::make_shared<BonusPrize>(room, *seat, fish ? &fish->kind : nullptr, std::max(level, 1),
                                   level * times, times, goodsWon(message));
  win->then = [message, number = seat->seat](Room& room) {
    if (SeatRecord* seat = room.seat(number)) winSkyGun(room, *seat, message);
  };
  if (fish) {
    sounds().playFishDeadSound(fish->kind, seat->isSelf);
    room.caught({*seat, fish->kind, level * times});
  }
  room.seatChanged(*seat);
  // The local player's game exists from the start, so that the prize is paid whatever happens.
  if (win->isOwn) startBonusGame("popupGiantKunPlay", "", message, win);
  openHole(room, "starHole", at, ids, [message, win] {
    if (!win->isOwn) startBonusGame("", "kunSign", message, win);
  });
}

const bool catches = Room::addHandlers({{"fish_giant_kun_catch", caught}});

}  // namespace
