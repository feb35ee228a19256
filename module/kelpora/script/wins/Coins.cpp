/*
 * Turns wins into child nodes of one layer, which carry the held-back amounts until they arrive.
 * burst() adds a CoinBurst and a label with the sum. The methods for items all end in dropItem(),
 * which credits a new item at once and adds a FallingItem. Labels pass through addLabel() to
 * moveToFreePlace(), which rates places around the start with the help of areasToAvoid(). That
 * list is built anew for each label from the current children and from nodes elsewhere in the
 * room, so a label avoids what is there when it appears.
 */
#include "module/kelpora/script/wins/Coins.h"

#include <algorithm>
#include <limits>

#include "engine/node/Actions.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Relief.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/wins/CoinBurst.h"
#include "module/kelpora/script/wins/FallingItem.h"
#include "module/kelpora/script/wins/GoodsRow.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/kelpora/script/wins/WinLabel.h"
#include "module/public/script/mvc/Parts.h"
#include "module/sdk/pb/Cmd.h"

REGISTER_ROOM_PART(Coins, RoomLayer::Drops);

namespace {

constexpr double kBurstDelay = 0.2;     // s until the coins pop up
constexpr double kWardrobeDelay = 1.5;  // s until the wardrobe opens for a new skin

// How many coins burst from a fish, and with which sound and effect, depends on its value.
struct Tier {
  int minFishValue;
  int coinCount;
  const char* sound;
  float splashScale = 0;  // of an additional effect; 0 for none
};
// Must stay sorted by minFishValue for the binary search in tierOf(). Counts above 8 have to be
// even, because CoinBurst::area() takes the last coin for the upper right corner.
constexpr Tier kTiers[] = {{0, 1, ""},
                           {1, 2, "FewCoin"},
                           {6, 4, "FewCoin"},
                           {11, 6, "MoreCoin"},
                           {21, 8, "MoreCoin"},
                           {50, 10, "BigFishExplode", 1.1f},
                           {100, 14, "BigFishExplode", 1.6f},
                           {201, 20, "BigFishExplode", 1.6f}};

// Finds the first tier that starts above the value and takes the one before. For 30 that is the
// tier before 50, so 8 coins. A value below 0 gets the first tier.
const Tier& tierOf(int fishValue) {
  const auto nextTier = std::ranges::upper_bound(kTiers, fishValue, {}, &Tier::minFishValue);
  return nextTier == kTiers ? *nextTier : *(nextTier - 1);
}

constexpr float kItemDistance = 120, kWideItemDistance = 150;
constexpr Vec2 kItemRowMiddle{640, 190}, kNameDistance{0, 80};  // below its item

Rect plateArea(const Node& plate, float size = 220) {
  const Vec2 position = plate.getPosition();
  return {position.x - size / 2, position.y - size / 2, size, size};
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

Vec2 Coins::walletPosition(int seatNumber) const {
  return room_.part<Guns>()->walletPosition(seatNumber);
}

void Coins::burst(Vec2 from, int seatNumber, HeldBackWin heldBackCoins, int fishValue, double delay,
                  bool withEffects) {
  const Tier& tier = tierOf(fishValue);
  const bool isOwn = seatNumber == room_.roomData.ownSeatNumber;
  from = room_.fieldView.keepInside(from, 100, 150);
  // Read before heldBackCoins is moved into the CoinBurst. The label and showWin need the whole
  // sum, though the purse gets it coin by coin.
  const int64_t coins = heldBackCoins.amount();
  const auto showWin = [this, seatNumber, coins] {
    room_.part<Guns>()->showWonCoins(seatNumber, coins);
  };
  addChild(make<CoinBurst>(room_.part<Guns>()->coinIconPosition(seatNumber), tier.coinCount, isOwn,
                           std::move(heldBackCoins), delay + kBurstDelay, showWin))
      .setPosition(from);
  if (coins) addLabel(make<WinLabel>(coins, isOwn), from, delay + kBurstDelay);
  // The delayed lambdas can hold tier by reference, because it points into kTiers, which outlives
  // them.
  if (withEffects && *tier.sound)
    performWithDelay([&tier] { sounds().playEffect(tier.sound); }, delay);
  if (withEffects && tier.splashScale)  // bosses have separate effects
    performWithDelay(
        [=, this, &tier] {
          showEffect(isOwn ? "coins" : "silverCoins", *this, from).setScale(tier.splashScale);
        },
        delay + kBurstDelay);
}

void Coins::addLabel(const Ref<WinLabel>& label, Vec2 position, double delay) {
  performWithDelay(
      [=, this] {
        // The label needs its position first, because the search starts from there. It runs only
        // now, after the delay, so that it sees the coins and labels of this moment.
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
  constexpr float kMaxDistance = 240, kDistanceStep = 8, kAngleStep = 15, kFirstAngle = -90,
                  kCostPerSquarePoint = 0.1f;
  const auto [x, y, width, height] = room_.fieldView.visibleArea();
  const Rect sea{x + kLeftMargin, y + kLowerMargin, width - kLeftMargin - kRightMargin,
                 height - kLowerMargin - kUpperMargin};
  const std::vector<Rect> avoidedAreas = areasToAvoid(label);
  const Vec2 start = label.getPosition();
  float lowestCost = std::numeric_limits<float>::max();
  // The area is captured once, because the search moves the label while the offsets stay relative
  // to the start.
  const auto costOf = [&, area = label.area()](Vec2 offset) {
    const Rect movedArea{area.x + offset.x, area.y + offset.y, area.width, area.height};
    const auto overlapCost = [&movedArea](const Rect& other) {
      const Size overlap = other.intersected(movedArea).size();
      return overlap.width * overlap.height * kCostPerSquarePoint;
    };
    // The cost is the distance plus 0.1 per covered square point. The label's own area minus its
    // part in the sea is what sticks out: a label of 100 x 30 that is half outside pays 150.
    float cost = offset.length() + overlapCost(movedArea) - overlapCost(sea);
    // Stops as soon as the place can't win any more. So a cost that isn't below lowestCost may be
    // incomplete and is only good for this comparison.
    for (size_t i = 0; i < avoidedAreas.size() && cost < lowestCost; ++i)
      cost += overlapCost(avoidedAreas[i]);
    return cost;
  };
  lowestCost = costOf({});
  // The distance alone is a lower limit for the cost, so farther rings can't win. If the start
  // covers 400 square points, it costs 40, and at most the rings from 8 to 32 are tried. A free
  // start costs 0 and ends the search at once.
  for (float distance = kDistanceStep; distance < std::min(kMaxDistance, lowestCost);
       distance += kDistanceStep)
    for (float angle = 0; angle < 360; angle += kAngleStep) {
      const Vec2 offset = Vec2::fromAngle(kFirstAngle + angle) * distance;
      if (const float cost = costOf(offset); cost < lowestCost)
        lowestCost = cost, label.setPosition(start + offset);
    }
}

void Coins::moveLabelsAwayFrom(const Node& plate) {
  // The search knows the plate only through areasToAvoid(), so the plate must already be in this
  // layer under kPlateNodeName, or be the middle effect.
  const Rect newPlateArea = plateArea(plate);
  std::vector<std::pair<WinLabel*, Vec2>> movedLabels;  // with the old positions
  for (const auto& child : getChildren())
    if (auto* label = dynamic_cast<WinLabel*>(child.get()))
      if (!label->area().intersected(newPlateArea).empty()) {
        movedLabels.emplace_back(label, label->getPosition());
        moveToFreePlace(*label);
      }
  // Animated only after all labels have their new places, because each search has to see the final
  // places of the labels before it. The target must be read before the old position is restored.
  for (const auto& [label, oldPosition] : movedLabels) {
    label->runAction(moveTo(0.15, label->getPosition()));
    label->setPosition(oldPosition);
  }
}

// The areas that labels shouldn't cover. These are coins, labels, plates, scores, the relief and
// the open buttons of the player's gun. The energy ring, the news, the lottery and the next cannon
// count even while they are hidden, because they can appear at any moment.
std::vector<Rect> Coins::areasToAvoid(const WinLabel& movedLabel) {
  // The panels are looked up once and kept until the last of them is gone. Others that are gone
  // are skipped below.
  if (panels_.empty() || !panels_.back()) {
    panels_.clear();
    for (const char* name :
         {"Image_charge", "Button_energy", "Panel_bar", "Text_auto", "Panel_born"})
      for (Node* panel : Parts(room_).findAll(name)) panels_.emplace_back(panel);
  }
  std::vector<Rect> areas;
  // Labels are placed in this layer's coordinates, so areas from elsewhere in the room are
  // converted to them.
  const Affine worldToLocal = transformToWorld().inverted();
  std::vector<Ref<Node>> nodes{Ref<Node>(room_.part<Relief>())};
  for (const auto& button : Parts(*room_.part<GunMenu>()).part("Node_buttons").getChildren())
    nodes.push_back(button);
  // Without a race score the condition is false at once, and no scores are searched.
  for (int seatNumber = 0; room_.zone.raceScoreId && seatNumber < 4; ++seatNumber)
    for (Node* score : Parts(room_).findAll("Image_score_" + std::to_string(seatNumber)))
      nodes.emplace_back(score);
  for (const auto& node : nodes)
    if (node->isVisibleWithParents())
      areas.push_back(worldToLocal.apply(node->getCascadeBoundingBox()));
  if (const Node* middleEffect = room_.part<WinAnimations>()->middleEffect())
    areas.push_back(plateArea(*middleEffect, 360));
  // The label itself is left out, or its own area would count against places near the start.
  for (const auto& child : getChildren())
    if (child.get() == &movedLabel)
      continue;
    else if (const auto* label = dynamic_cast<const WinLabel*>(child.get()))
      areas.push_back(label->area());
    else if (const auto* coinBurst = dynamic_cast<const CoinBurst*>(child.get()))
      areas.push_back(coinBurst->area());
    else if (child->getName() == kPlateNodeName)
      areas.push_back(plateArea(*child));
  for (const auto& panel : panels_) {
    if (!panel) continue;
    const auto [width, height] = panel->getContentSize();
    const Vec2 anchor = panel->getAnchorPoint();
    const Vec2 corner = panel->getPosition() - Vec2{anchor.x * width, anchor.y * height};
    const Affine parentToLocal = worldToLocal * panel->getParent()->transformToWorld();
    areas.push_back(parentToLocal.apply(Rect{corner.x, corner.y, width, height}));
  }
  return areas;
}

// --- Items ---

void Coins::dropItems(Vec2 from, int seatNumber, const Value& items, double delay,
                      ItemTarget target) {
  if (items.empty()) return;
  // Three items get x = -120, 0 and 120. The margin is then 180: half the row plus 60 for half an
  // item.
  const float firstX = -kItemDistance * float(items.size() - 1) / 2;
  const Vec2 middle = room_.fieldView.keepInside(from, 60 - firstX);
  if (!room_.zone.dropsCoins) delay = 0.1;  // there are no coins to wait for
  for (size_t i = 0; i < items.size(); ++i)
    dropItem(middle + itemOffset(firstX + kItemDistance * float(i), i), seatNumber, items[i], delay,
             target);
  performWithDelay([] { sounds().playEffect("ItemDropEffect"); }, delay);
}

void Coins::dropItemRowInMiddle(int seatNumber, const Value& items) {
  const Vec2 middle = kItemRowMiddle + Vec2{0, room_.fieldView.visibleArea().y};
  dropRow(middle, itemOffsetsX(items.size()), seatNumber, items);
}

void Coins::dropItemRowAround(Vec2 middle, int seatNumber, const Value& items) {
  dropRow(middle, itemOffsetsX(items.size(), kWideItemDistance), seatNumber, items);
}

void Coins::showOwnedItems(Vec2 middle, int seatNumber, const Value& items, ItemTarget target) {
  dropRow(middle, itemOffsetsX(items.size()), seatNumber, items, Ownership::Existing, target);
}

// Expects one offset per item, the leftmost first, because the margin for both sides is derived
// from it.
void Coins::dropRow(Vec2 middle, const std::vector<float>& offsetsX, int seatNumber,
                    const Value& items, Ownership ownership, ItemTarget target) {
  if (offsetsX.empty()) return;
  middle = room_.fieldView.keepInside(middle, 60 - offsetsX.front());
  for (size_t i = 0; i < offsetsX.size(); ++i)
    dropItem(middle + itemOffset(offsetsX[i], i), seatNumber, items[i], 0, target, ownership);
  sounds().playEffect("ItemDropEffect");
}

void Coins::dropItem(Vec2 from, int seatNumber, const Value& item, double delay, ItemTarget target,
                     Ownership ownership) {
  SeatRecord* winner = room_.seat(seatNumber);
  if (!winner) return;
  const int growId = int(item["growId"].toInt());
  const int64_t amount = item["value"].toInt();
  const RoomItem* tableItem = tables().items.getRecordById(growId);
  // Skins, for example, are only in the lobby's table.
  const RoomItem roomItem =
      tableItem ? *tableItem : RoomItem{.id = growId, .name = itemName(growId)};
  // Without a target it is a normal catch.
  const bool isSentSeparately = roomItem.isTotalSentSeparately && !target.x;
  HeldBackWin heldBackItem;
  // Otherwise heldBackItem stays empty: the seat has the item already, or its total comes
  // separately and would be counted twice.
  if (ownership == Ownership::New && !isSentSeparately)
    heldBackItem = winner->addWonItem(growId, amount);
  // A player who wins a skin for a limited time will want to equip it.
  const CsvData& csv = data().csv;
  // The exchange comes last, so that the flag is set only when all other conditions hold. It
  // returns the old value, so a second such skin doesn't open the wardrobe again while it is
  // waiting.
  if (winner->isSelf && csv.checkItemIsTimeProp(growId) && csv.checkItemIsCannon(growId) &&
      growId != winner->skinId && !std::exchange(room_.roomData.isWardrobeWaiting, true))
    room_.openLater(kWardrobeDelay, [&isWaiting = room_.roomData.isWardrobeWaiting] {
      isWaiting = false;
      showPopup("skin");
    });
  if (roomItem.redDotModule && winner->isSelf)
    cmd("query_module_red_info", {{"module", roomItem.redDotModule}});
  // Only the display ends here. The item has been credited above, even if nobody sees it fall.
  if (roomItem.name.empty() || (roomItem.isVisibleToWinnerOnly && !winner->isSelf)) return;
  // A result of 0 means the gun. An item with alwaysFliesToGun thus ignores a given target of x =
  // 400, but without a target its own targetX decides.
  const float targetX = target.x && roomItem.alwaysFliesToGun ? 0
                        : target.x                            ? target.x
                                                              : roomItem.targetX;
  const Vec2 to = winner->isSelf && targetX
                      ? Vec2{targetX, room_.fieldView.visibleArea().top() - target.distanceFromTop}
                      : walletPosition(seatNumber);
  addChild(make<FallingItem>(roomItem, amount, winner->isSelf, to - from, std::move(heldBackItem),
                             delay))
      .setPosition(from);
  if (winner->isSelf)
    addLabel(make<WinLabel>(itemText(growId, amount)), from - kNameDistance, delay);
}
