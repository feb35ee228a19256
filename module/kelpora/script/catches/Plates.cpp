/*
 * Shows won sums on plates in front of the guns and, for the largest wins, in the middle of the
 * screen. The plates at the guns are children of Coins and go through put(), which finds a place
 * by looking for nodes named kPlate. The trophy and the jackpot are children of WinAnimations.
 * While the trophy stands there, new plates use only the first place at their gun.
 */
#include "module/kelpora/script/catches/Plates.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/anim/Skeleton.h"
#include "module/kelpora/script/animations/WinAnimations.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/effects/Numbers.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/public/script/component/Motions.h"
#include "module/public/script/utils/Random.h"

namespace {

constexpr float kBeforeGun = 240, kRadius = 140;
constexpr float kPortrait = 130, kInDisc = 196;      // points
constexpr int kMiddle = 20, kBig = 50, kBoss = 200;  // from this multiple of the shot on

constexpr double kMostStages = 20;

// Shrinks long sums: 99,999 keeps its size, 100,000 gets 0.8 of it and 1,000,000 gets 0.65. This
// multiplies the present scale, so a second call would shrink the number again.
void fit(Node& amount, int64_t coins) {
  const float room = coins < 100'000 ? 1 : coins < 1'000'000 ? 0.8f : 0.65f;
  amount.setScale(amount.getScale() * room);
}

// A random text, but never the same twice in a row.
std::string anyPraise() {
  static size_t last = 0;
  const Value& texts = tables().plates["praise"];
  // The step is at least 1 and less than the number of texts, so the modulo can't lead back to the
  // last text. This needs two texts or more.
  last = (last + randomBetween<size_t>(1, texts.size() - 1)) % texts.size();
  return texts[last].toText();
}

// Removes names of props that the new plate would cover.
void coverNames(Node& drops, Vec2 place) {
  // A copy, since removeFromParent() changes the list of children during the loop.
  const auto all = drops.getChildren();
  for (const auto& other : all)
    if (other->getName().starts_with(kPropName) && other->getPosition().distance(place) < kRadius)
      other->removeFromParent();
}

Node& put(Room& room, int seat, std::string_view effect, int64_t coins,
          std::string_view title = {}) {
  Coins& drops = *room.part<Coins>();
  // The place is chosen before the plate is added, or freePlace() would find the new plate in its
  // own way.
  const Vec2 place = placeForPlate(room, seat);
  coverNames(drops, place);
  Node& plate = showEffect(effect, drops, place);
  plate.setName(kPlate);
  if (seat == room.roomData.selfSeat) plate.setLocalZOrder(plate.getLocalZOrder() + 1);
  drops.moveLabelsAwayFrom(plate);
  setEffectText(plate, "amount", std::to_string(coins));
  if (!title.empty()) setEffectText(plate, "title", title);
  fit(effectPart(plate, "amount"), coins);
  return plate;
}

void portray(Node& plate, const FishKind& kind) {
  auto& fish = effectPart(plate, "fish")
                   .addChild(make<Skeleton>(tables().resources.fishFigure(kind.figureName())));
  fish.play();
  // The longer side sets the size: a kind of 260 x 100 gets 130 / 260 = 0.5 of its image scale.
  fish.setScale(kind.imageScale() * kPortrait / std::max(kind.size.width, kind.size.height));
}

// The number of a great plate counts up in stages. Each stage is shorter than the one before and
// ends with a burst. If the win is the player's own, it rains stars at the end.
Ref<Action> climb(Room& room, Node& plate, const PlateWin& win, double times) {
  const bool isOwn = win.seat == room.roomData.selfSeat;
  const auto rain = [&room, coins = win.coins] {
    setEffectText(showEffect("starRain", *room.part<Coins>(), FieldView::kMiddle), "amount",
                  std::to_string(coins));
  };
  // At level 10 the number climbs from 300 to 1,000 in 2 s, then by 500 in each stage. With times
  // = 300 and win.stage = 50 there are (300 - 100) / 50 = 4 stages, which end at 3,000.
  const int64_t level = win.level, step = 50 * level;
  const Node& amount = effectPart(plate, "amount");
  // put() has already set the final sum, so this is the width of the full number. A width of 280
  // limits the scale to 196 / 280 = 0.7.
  const float scale = amount.getScale(), most = kInDisc / amount.getContentSize().width;
  std::vector<Ref<Action>> steps;
  int64_t shown = 30 * level;
  const auto climbTo = [&](double seconds, int64_t to) {
    // The number doesn't climb past the win, and a win below the starting value doesn't make it
    // count down.
    to = std::min(to, win.coins);
    steps.push_back(countTo(seconds, std::min(shown, to), to));
    shown = to;
  };
  climbTo(2, 2 * step);
  const int stages = int(std::min(kMostStages, (times - 100) / win.stage));
  // The last round only bursts, to end the climb before it.
  for (int stage = 1; stage <= 1 + stages; ++stage) {
    const float growth = std::min(float(stage), 4.f);
    steps.push_back(call([&plate] { showEffect("plateBurst", plate, {}); }));
    steps.push_back(wait(0.3));
    steps.push_back(scaleTo(0.1, std::min(most, scale * (1 + 0.3f * growth))));
    steps.push_back(scaleTo(0.3, std::min(most, scale * (1 + 0.07f * growth))));
    if (stage <= stages) climbTo(std::max(0.4, 1 - 0.2 * stage), shown + step);
  }
  // The stages can stop short of the sum, because their number is limited and rounded down.
  steps.push_back(countTo(0, win.coins, win.coins));
  steps.push_back(wait(1));
  if (isOwn) steps.push_back(call(rain));
  steps.push_back(call([&plate] { popOut(plate, [&plate] { plate.removeFromParent(); }); }));
  return sequence(steps);
}

// After a moment the player can close the plate with a touch. The touch also reaches the sea below.
void endByTouch(Node& plate) {
  constexpr double kSeen = 1;
  const auto end = [&plate](const Touch&) {
    plate.setTouchEnabled(false);
    // Stops climb(), whose last step would otherwise pop the plate out a second time.
    effectPart(plate, "amount").stopAllActions();
    popOut(plate, [&plate] { plate.removeFromParent(); });
    return TouchClaim::No;
  };
  plate.performWithDelay([&plate, end] { plate.setTouchListener({.began = end}); }, kSeen);
}

void showGreat(Room& room, const PlateWin& win, double times) {
  Node& plate = put(room, win.seat, "greatPlate", win.coins, win.kind.chinesename);
  portray(plate, win.kind);
  popIn(plate);
  Node& amount = effectPart(plate, "amount");
  amount.runAction(climb(room, plate, win, times));
  constexpr double kAllItsTime = 60;  // s; keeps the final sum over what climb() writes
  if (win.panelDelay)
    amount.runAction(sequence(wait(win.panelDelay), countTo(kAllItsTime, win.coins, win.coins)));
  endByTouch(plate);
}

Vec2 firstPlace(const Room& room, int seat) {
  constexpr float kButtons = 80;
  const bool areButtonsOpen = seat == room.roomData.selfSeat && room.part<GunMenu>()->isVisible();
  return room.fieldView.inFrontOf(seat, kBeforeGun + (areButtonsOpen ? kButtons : 0));
}

}  // namespace

// Returns the first place that is at least 205 points from the other plates on Coins, or nothing
// if each one is taken.
std::optional<Vec2> freePlace(const Room& room, int seat) {
  constexpr float kApart = 205;
  const bool isOwn = seat == room.roomData.selfSeat;
  const Vec2 first = firstPlace(room, seat);
  // Above the player's first place, a panel at the edge may cover the plate.
  const Vec2 second = isOwn ? Vec2{FieldView::kMiddle.x, first.y}
                            : room.fieldView.inFrontOf(seat, kBeforeGun + kApart);
  const Vec2 beside = first + Vec2{room.fieldView.isLeft(seat) ? kApart : -kApart, 0};
  std::vector<Vec2> places{first, second, beside};
  if (room.part<WinAnimations>()->findChild(kTrophy)) places.resize(1);  // it covers the others
  for (const Vec2 wanted : places) {
    // Moved inside the view first, because the distance must be measured from where the plate will
    // stand.
    const Vec2 place = room.fieldView.keepInside(wanted, kRadius, kRadius);
    const auto covers = [&](const Ref<Node>& other) {
      return other->getName() == kPlate && other->getPosition().distance(place) < kApart;
    };
    if (std::ranges::none_of(room.part<Coins>()->getChildren(), covers)) return place;
  }
  return {};
}

Vec2 placeForPlate(const Room& room, int seat) {
  // If no place is free, the plate goes to the first one and overlaps another.
  return freePlace(room, seat).value_or(firstPlace(room, seat));
}

// A key such as "big 40" chooses the plate by its beginning, and also finds the title and the
// face. Without a fish record for the face there is no portrait.
void showPlate(Room& room, int seat, std::string_view which, int64_t coins) {
  Node& plate = put(room, seat, which.starts_with("big") ? "bigPlate" : "middlePlate", coins,
                    tables().plates[which].toText());
  const Value& face = tables().plates["faces"][which];
  if (const FishKind* kind = tables().fish.getRecordByName(face.toText())) portray(plate, *kind);
}

// A plate name with a space is a key for the plates table and is shown however small the win is.
// Otherwise the multiple of the shot decides: nothing below 20, a middle plate below 50, a big one
// below 200, then a great one.
void showPlate(Room& room, const PlateWin& win) {
  const std::string& plate = win.kind.plate;
  if (plate == "none") return;
  if (plate.find(' ') != plate.npos) return showPlate(room, win.seat, plate, win.coins);
  double times = win.times ? win.times : win.kind.point;
  // Here the real win counts: 3,000 coins at level 10 are 300 times the shot, so the plate is a
  // great one.
  if (plate == "level") times = double(win.coins) / win.level;
  if (times < kMiddle) return;
  if (times >= kBoss) return showGreat(room, win, times);
  if (times < kBig) return void(put(room, win.seat, "middlePlate", win.coins, anyPraise()));
  portray(put(room, win.seat, "bigPlate", win.coins, win.kind.chinesename), win.kind);
}

void showLotteryPlate(Room& room, const SeatRecord& seat, int64_t coins) {
  put(room, seat.seat, seat.isSelf ? "ownLotteryPlate" : "lotteryPlate", coins);
}

void showArmourPlate(Room& room, int seat, int64_t coins) { put(room, seat, "armourPlate", coins); }

void showBossWin(Room& room, int64_t coins, double delay) {
  WinAnimations& shows = *room.part<WinAnimations>();
  shows.performWithDelay(
      [&room, &shows, coins] {
        Node& trophy = showEffect("bossWon", shows, FieldView::kMiddle + Vec2{0, 60});
        trophy.setName(kTrophy);
        setEffectText(trophy, "amount", std::to_string(coins));
        // The second place of the player's own plates has this x, so they make way for the trophy.
        for (const auto& plate : room.part<Coins>()->getChildren())
          if (plate->getName() == kPlate && plate->getPositionX() == FieldView::kMiddle.x)
            plate->runAction(moveTo(0.2, firstPlace(room, room.roomData.selfSeat)));
      },
      delay);
}

// Plates in front of the guns don't count, as they are children of Coins.
bool isMiddleTaken(const Room& room) {
  const WinAnimations& shows = *room.part<WinAnimations>();
  return shows.findChild(kTrophy) || shows.findChild(kPlate);
}

void showBigWin(Room& room, int64_t coins, double delay) {
  WinAnimations& shows = *room.part<WinAnimations>();
  shows.performWithDelay(
      [&shows, coins] {
        Node& plate = showEffect("jackpot", shows, FieldView::kMiddle);
        plate.setName(kPlate);
        Node& amount = effectPart(plate, "amount");
        fit(amount, coins);
        amount.runAction(countTo(2, 0, coins));
      },
      delay);
}
