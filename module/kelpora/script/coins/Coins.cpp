/*
 * Shows what a seat wins: coins that burst out of a fish and fly to the purse, items that fall and
 * fly to a counter or the gun, and labels with the sums and names. The amounts are held back in
 * the purse, and the hold travels with the animation that pays it out. Labels look for a free
 * place at the moment they appear, among the other children of this layer and the panels of the
 * room. When the room is cleared, the animations are dropped, because the purses are new.
 */
#include "module/kelpora/script/coins/Coins.h"

#include <algorithm>
#include <limits>

#include "engine/action/Actions.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/animations/WinAnimations.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/coins/CoinBurst.h"
#include "module/kelpora/script/coins/FallingItem.h"
#include "module/kelpora/script/coins/GoodsRow.h"
#include "module/kelpora/script/coins/WinLabel.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Relief.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/public/script/mvc/Parts.h"
#include "module/sdk/pb/Cmd.h"

REGISTER_ROOM_PART(Coins, RoomLayer::Drops);

namespace {

constexpr double kBurstDelay = 0.2;     // s until the coins pop up
constexpr double kWardrobeDelay = 1.5;  // s until the wardrobe opens for a new skin

struct Tier {
  int points;  // the minimum value of the fish
  int coins;
  const char* sound;
  float splashScale = 0;  // of an additional effect; 0 for none
};
// Must stay sorted by `points`, because `tierOf` uses a binary search.
constexpr Tier kTiers[] = {{0, 1, ""},
                           {1, 2, "FewCoin"},
                           {6, 4, "FewCoin"},
                           {11, 6, "MoreCoin"},
                           {21, 8, "MoreCoin"},
                           {50, 10, "BigFishExplode", 1.1f},
                           {100, 14, "BigFishExplode", 1.6f},
                           {201, 20, "BigFishExplode", 1.6f}};

// Finds the last tier whose minimum is reached: for 30 the search stops at 50, and the one before
// it, from 21, gives 8 coins. Values below 0 get the first tier.
const Tier& tierOf(int points) {
  const auto above = std::ranges::upper_bound(kTiers, points, {}, &Tier::points);
  return above == kTiers ? *above : *(above - 1);
}

constexpr float kItemStep = 120, kAwardStep = 150;
constexpr Vec2 kPrizesMiddle{640, 190}, kNameDistance{0, 80};  // below its item

// A square of nominal size around the position of the plate, whatever its pictures measure at the
// moment.
Rect discOf(const Node& plate, float size = 220) {
  const Vec2 at = plate.getPosition();
  return {at.x - size / 2, at.y - size / 2, size, size};
}

// Alternates the height, so that there is space for the names.
Vec2 itemOffset(float x, size_t index) { return {x, index % 2 ? -15.f : 15.f}; }

}  // namespace

Coins::Coins(Room& room) : room_(room) {
  // The new state replaces the purses, and the new ones hold nothing back. So the animations end.
  room.cleared.connect(this, [this] {
    stopAllActions();
    removeAllChildren();
  });
}

Vec2 Coins::pursePosition(int seat) const { return room_.part<Guns>()->pursePosition(seat); }

void Coins::burst(Vec2 from, int seat, Hold win, int points, double delay, bool withEffects) {
  const Tier& tier = tierOf(points);
  const bool isOwn = seat == room_.roomData.selfSeat;
  from = room_.fieldView.keepInside(from, 100, 150);
  // Read before the hold is moved into the burst, because the label and the gun need the sum
  // later.
  const int64_t coins = win.amount();
  const auto showWin = [this, seat, coins] { room_.part<Guns>()->showWin(seat, coins); };
  addChild(make<CoinBurst>(room_.part<Guns>()->coinIconPosition(seat), tier.coins, isOwn,
                           std::move(win), delay + kBurstDelay, showWin))
      .setPosition(from);
  // A win of 0 still shows coins, but no "+0".
  if (coins) addLabel(make<WinLabel>(coins, isOwn), from, delay + kBurstDelay);
  // The delayed steps may keep a reference to the tier, since the table is static.
  if (withEffects && *tier.sound)
    performWithDelay([&tier] { sounds().playEffect(tier.sound); }, delay);
  if (withEffects && tier.splashScale)  // bosses have separate effects
    performWithDelay(
        [=, this, &tier] {
          showEffect(isOwn ? "coins" : "silverCoins", *this, from).setScale(tier.splashScale);
        },
        delay + kBurstDelay);
}

// The place is chosen after the delay and not when the label is ordered, so that it fits what is
// on the screen by then. The label must be a child first, because its area is measured in this
// layer.
void Coins::addLabel(const Ref<WinLabel>& label, Vec2 position, double delay) {
  performWithDelay(
      [=, this] {
        addChild(label, 1).setPosition(position);
        moveToFreePlace(*label);
      },
      delay);
}

// Moves the label to the nearest free place, so that it doesn't overlap coins, other labels, guns,
// buttons or panels. If there is little space, it covers something rather than moving far.
void Coins::moveToFreePlace(WinLabel& label) {
  // The margins contain guns and buttons.
  constexpr float kLeftMargin = 95, kRightMargin = 170, kLowerMargin = 125, kUpperMargin = 80;
  constexpr float kMaxDistance = 240, kStep = 8, kAngleStep = 15, kFirstAngle = -90,
                  kCostPerPoint = 0.1f;
  const auto [x, y, width, height] = room_.fieldView.visibleArea();
  const Rect sea{x + kLeftMargin, y + kLowerMargin, width - kLeftMargin - kRightMargin,
                 height - kLowerMargin - kUpperMargin};
  const std::vector<Rect> coveredAreas = areasToAvoid(label);
  const Vec2 start = label.getPosition();
  float lowestCost = std::numeric_limits<float>::max();
  // The cost of a place is its distance plus 0.1 per covered square unit. A part outside the sea
  // counts as covered too: a label of 100 x 40 that is fully outside costs 400. Covering 1000
  // square units costs as much as moving 100 away. The area is copied at the start, so that moving
  // the label in the search doesn't shift the offsets.
  const auto costOf = [&, area = label.area()](Vec2 offset) {
    const Rect moved{area.x + offset.x, area.y + offset.y, area.width, area.height};
    const auto overlapCost = [&moved](const Rect& other) {
      const Size overlap = other.intersected(moved).size();
      return overlap.width * overlap.height * kCostPerPoint;
    };
    float cost = offset.length() + overlapCost(moved) - overlapCost(sea);
    // Stops as soon as the place can't win any more. The sum is then incomplete, but already too
    // high.
    for (size_t i = 0; i < coveredAreas.size() && cost < lowestCost; ++i)
      cost += overlapCost(coveredAreas[i]);
    return cost;
  };
  // The starting place is measured while the limit is still the maximum, so its sum is complete.
  lowestCost = costOf({});
  // Searches in growing rings. A place costs at least its distance, so rings beyond the lowest
  // cost can't be better. A free start costs 0, and the loop doesn't run at all.
  for (float distance = kStep; distance < std::min(kMaxDistance, lowestCost); distance += kStep)
    for (float angle = 0; angle < 360; angle += kAngleStep) {
      const Vec2 offset = Vec2::fromAngle(kFirstAngle + angle) * distance;
      // Of equal costs the first one found stays, so nearer rings and earlier angles win.
      if (const float cost = costOf(offset); cost < lowestCost)
        lowestCost = cost, label.setPosition(start + offset);
    }
}

// Finds the new places first and animates afterwards. During the search the labels are really at
// their new places, so that the next ones avoid them there. Then they go back and glide over.
void Coins::moveLabelsAwayFrom(const Node& plate) {
  const Rect disc = discOf(plate);
  std::vector<std::pair<WinLabel*, Vec2>> movedLabels;  // with the old positions
  for (const auto& child : getChildren())
    if (auto* label = dynamic_cast<WinLabel*>(child.get()))
      if (!label->area().intersected(disc).empty()) {
        movedLabels.emplace_back(label, label->getPosition());
        moveToFreePlace(*label);
      }
  for (const auto& [label, oldPosition] : movedLabels) {
    // The target is read here, before the next line resets the position.
    label->runAction(moveTo(0.15, label->getPosition()));
    label->setPosition(oldPosition);
  }
}

// The areas that labels shouldn't cover. These are coins, labels, plates, scores, the relief and
// the open buttons of the player's gun. The energy ring, the news, the lottery and the next cannon
// count even while they are hidden, because they can appear at any moment.
std::vector<Rect> Coins::areasToAvoid(const WinLabel& ownLabel) {
  // The panels are looked up once and kept. An entry becomes null when its panel is gone, and a
  // null at the end triggers a new search.
  if (panels_.empty() || !panels_.back()) {
    panels_.clear();
    for (const char* name :
         {"Image_charge", "Button_energy", "Panel_bar", "Text_auto", "Panel_born"})
      for (Node* panel : Parts(room_).all(name)) panels_.emplace_back(panel);
  }
  std::vector<Rect> areas;
  // Converts room coordinates to those of this layer, in which the labels are placed.
  const Affine toHere = toWorld().inverted();
  std::vector<Ref<Node>> nodes{Ref<Node>(room_.part<Relief>())};
  for (const auto& button : Parts(*room_.part<GunMenu>()).part("Node_buttons").getChildren())
    nodes.push_back(button);
  for (int seat = 0; room_.zone.raceScore && seat < 4; ++seat)
    for (Node* score : Parts(room_).all("Image_score_" + std::to_string(seat)))
      nodes.emplace_back(score);
  // These nodes count just while they are shown, unlike the panels below.
  for (const auto& node : nodes)
    if (node->isShown()) areas.push_back(toHere.apply(node->getCascadeBoundingBox()));
  if (const Node* jackpot = room_.part<WinAnimations>()->findChild(kPlate))
    areas.push_back(discOf(*jackpot, 300));
  if (const Node* trophy = room_.part<WinAnimations>()->findChild(kTrophy))
    areas.push_back(discOf(*trophy, 360));
  for (const auto& child : getChildren())
    if (child.get() == &ownLabel)
      continue;
    else if (const auto* label = dynamic_cast<const WinLabel*>(child.get()))
      areas.push_back(label->area());
    else if (const auto* coins = dynamic_cast<const CoinBurst*>(child.get()))
      areas.push_back(coins->area());
    else if (child->getName() == kPlate)
      areas.push_back(discOf(*child));
  // Hidden panels count, so the rectangle is built from content size and anchor: with a width of
  // 100 and an anchor of 0.5, the corner is 50 to the left of the position.
  for (const auto& panel : panels_) {
    if (!panel) continue;
    const auto [width, height] = panel->getContentSize();
    const Vec2 anchor = panel->getAnchorPoint();
    const Vec2 corner = panel->getPosition() - Vec2{anchor.x * width, anchor.y * height};
    const Affine fromPanel = toHere * panel->getParent()->toWorld();
    areas.push_back(fromPanel.apply(Rect{corner.x, corner.y, width, height}));
  }
  return areas;
}

// --- Items ---

void Coins::dropItems(Vec2 from, int seat, const Value& items, double delay, Counter counter) {
  // Also keeps `size() - 1` below from going under 0.
  if (items.empty()) return;
  // Centres the row: three items start at -120 and are at -120, 0 and 120.
  const float firstX = -kItemStep * float(items.size() - 1) / 2;
  // The margin is half the row plus 60 for half an item, 180 for three items, so that the outer
  // ones stay inside too.
  const Vec2 middle = room_.fieldView.keepInside(from, 60 - firstX);
  // In zones without coin drops, the delay of the caller is replaced by a short one.
  if (!room_.zone.coinDrop) delay = 0.1;
  for (size_t i = 0; i < items.size(); ++i)
    dropItem(middle + itemOffset(firstX + kItemStep * float(i), i), seat, items[i], delay, counter);
  performWithDelay([] { sounds().playEffect("ItemDropEffect"); }, delay);
}

void Coins::dropPrizes(int seat, const Value& items) {
  const Vec2 middle = kPrizesMiddle + Vec2{0, room_.fieldView.visibleArea().y};
  dropRow(middle, goodsPlaces(items.size()), seat, items);
}

void Coins::dropAwards(Vec2 middle, int seat, const Value& items) {
  dropRow(middle, goodsPlaces(items.size(), kAwardStep), seat, items);
}

// The items are marked as existing, so they are shown without being added to the seat again.
void Coins::showItems(Vec2 middle, int seat, const Value& items, Counter counter) {
  dropRow(middle, goodsPlaces(items.size()), seat, items, Ownership::Existing, counter);
}

void Coins::dropRow(Vec2 middle, const std::vector<float>& places, int seat, const Value& items,
                    Ownership ownership, Counter counter) {
  if (places.empty()) return;
  // Relies on the first place being the leftmost: its negative x widens the margin by half the
  // row.
  middle = room_.fieldView.keepInside(middle, 60 - places.front());
  for (size_t i = 0; i < places.size(); ++i)
    dropItem(middle + itemOffset(places[i], i), seat, items[i], 0, counter, ownership);
  sounds().playEffect("ItemDropEffect");
}

void Coins::dropItem(Vec2 from, int seat, const Value& item, double delay, Counter counter,
                     Ownership ownership) {
  SeatRecord* winner = room_.seat(seat);
  const int id = int(item["growId"].toInt());
  if (!winner) return;
  const RoomItem* roomItem = tables().items.getRecordById(id);
  // The total of such an item comes in a message of its own, so adding it here would count it
  // twice. With a counter given by the caller, it is added after all.
  const bool isSentSeparately = roomItem && roomItem->isTotalSentSeparately && !counter.x;
  Hold hold;
  // Done before the tests for the picture, so that an item which isn't shown still counts for the
  // winner.
  if (ownership == Ownership::New && !isSentSeparately)
    hold = winner->addWonItem(id, item["value"].toInt());
  // A player who wins a skin for a limited time will want to equip it.
  const CsvData& csv = data().csv;
  // A skin that the player already wears doesn't open the wardrobe.
  if (winner->isSelf && csv.checkItemIsTimeProp(id) && csv.checkItemIsCannon(id) &&
      id != winner->skinId)
    performWithDelay([] { showPopup("skin"); }, kWardrobeDelay);
  if (roomItem && roomItem->redModule && winner->isSelf)
    cmd("query_module_red_info", {{"module", roomItem->redModule}});
  if (!roomItem || (roomItem->ownOnly && !winner->isSelf)) return;
  // Chooses the target: 0 stands for the purse at the gun. A counter of the caller goes before the
  // one in the table, except for items that belong to the gun.
  const float x = counter.x && roomItem->toGun ? 0 : counter.x ? counter.x : roomItem->counter;
  const Vec2 to = winner->isSelf && x ? Vec2{x, room_.fieldView.visibleArea().top() - counter.below}
                                      : pursePosition(seat);
  // The flight is given relative to the start, because the item itself is placed at `from`.
  addChild(make<FallingItem>(*roomItem, item["value"].toInt(), winner->isSelf, to - from,
                             std::move(hold), delay))
      .setPosition(from);
  // The name appears for the player's own items, together with the item and 80 below it.
  if (winner->isSelf)
    addLabel(make<WinLabel>(roomItem->name + itemAmount(id, item["value"].toInt())),
             from - kNameDistance, delay);
}
