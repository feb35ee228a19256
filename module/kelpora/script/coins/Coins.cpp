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

constexpr double kAfterDeath = 0.2;  // s until the coins pop up
constexpr double kWardrobe = 1.5;    // s until the wardrobe opens for a new skin

struct Tier {
  int points;  // the minimum value of the fish
  int coins;
  const char* sound;
  float splash = 0;  // scale of an additional effect; 0 for none
};
constexpr Tier kTiers[] = {{0, 1, ""},
                           {1, 2, "FewCoin"},
                           {6, 4, "FewCoin"},
                           {11, 6, "MoreCoin"},
                           {21, 8, "MoreCoin"},
                           {50, 10, "BigFishExplode", 1.1f},
                           {100, 14, "BigFishExplode", 1.6f},
                           {201, 20, "BigFishExplode", 1.6f}};

const Tier& tierOf(int points) {
  const auto above = std::ranges::upper_bound(kTiers, points, {}, &Tier::points);
  return above == kTiers ? *above : *(above - 1);
}

constexpr float kFallStep = 120, kAwardStep = 150;
constexpr Vec2 kPrizes{640, 190}, kName{0, 80};  // distance of the name below its item

Rect discOf(const Node& plate, float size = 220) {
  const Vec2 at = plate.getPosition();
  return {at.x - size / 2, at.y - size / 2, size, size};
}

// Alternates the height, so that there is space for the names.
Vec2 inRow(float x, size_t number) { return {x, number % 2 ? -15.f : 15.f}; }

}  // namespace

Coins::Coins(Room& room) : room_(room) {
  // The new state replaces the purses, and the new ones hold nothing back. So the animations end.
  room.cleared.connect(this, [this] {
    stopAllActions();
    removeAllChildren();
  });
}

Vec2 Coins::purse(int seat) const { return room_.part<Guns>()->pursePosition(seat); }

void Coins::burst(Vec2 from, int seat, Hold win, int points, double delay, bool loud) {
  const Tier& tier = tierOf(points);
  const bool isOwn = seat == room_.roomData.selfSeat;
  from = room_.fieldView.keepInside(from, 100, 150);
  const int64_t sum = win.amount();
  const auto showWin = [this, seat, sum] { room_.part<Guns>()->showWin(seat, sum); };
  addChild(make<CoinBurst>(room_.part<Guns>()->coinsOf(seat), tier.coins, isOwn, std::move(win),
                           delay + kAfterDeath, showWin))
      .setPosition(from);
  if (sum) write(make<WinLabel>(sum, isOwn), from, delay + kAfterDeath);
  if (loud && *tier.sound) performWithDelay([&tier] { sounds().playEffect(tier.sound); }, delay);
  if (loud && tier.splash)  // bosses have separate effects
    performWithDelay(
        [=, this, &tier] {
          showEffect(isOwn ? "coins" : "silverCoins", *this, from).setScale(tier.splash);
        },
        delay + kAfterDeath);
}

void Coins::write(const Ref<WinLabel>& sum, Vec2 at, double delay) {
  performWithDelay(
      [=, this] {
        addChild(sum, 1).setPosition(at);
        place(*sum);
      },
      delay);
}

// Moves the label to the nearest free place, so that it doesn't overlap coins, other labels, guns,
// buttons or panels. If there is little space, it covers something rather than moving far.
void Coins::place(WinLabel& sum) {
  constexpr float kLeft = 95, kRight = 170, kLower = 125, kUpper = 80;  // guns and buttons
  constexpr float kReach = 240, kStep = 8, kTurn = 15, kBelow = -90, kPerPoint = 0.1f;
  const auto [x, y, width, height] = room_.fieldView.visibleArea();
  const Rect sea{x + kLeft, y + kLower, width - kLeft - kRight, height - kLower - kUpper};
  const std::vector<Rect> taken = coveredPlaces(sum);
  const Vec2 from = sum.getPosition();
  float least = std::numeric_limits<float>::max();
  const auto cost = [&, area = sum.area()](Vec2 away) {
    const Rect there{area.x + away.x, area.y + away.y, area.width, area.height};
    const auto common = [&there](const Rect& other) {
      const Size both = other.intersected(there).size();
      return both.width * both.height * kPerPoint;
    };
    float all = away.length() + common(there) - common(sea);
    for (size_t i = 0; i < taken.size() && all < least; ++i) all += common(taken[i]);
    return all;
  };
  least = cost({});
  for (float far = kStep; far < std::min(kReach, least); far += kStep)
    for (float turn = 0; turn < 360; turn += kTurn) {
      const Vec2 away = Vec2::fromAngle(kBelow + turn) * far;
      if (const float here = cost(away); here < least) least = here, sum.setPosition(from + away);
    }
}

void Coins::makeRoomFor(const Node& plate) {
  const Rect disc = discOf(plate);
  std::vector<std::pair<WinLabel*, Vec2>> moved;  // with the old positions
  for (const auto& child : getChildren())
    if (auto* sum = dynamic_cast<WinLabel*>(child.get()))
      if (!sum->area().intersected(disc).empty()) {
        moved.emplace_back(sum, sum->getPosition());
        place(*sum);
      }
  for (const auto& [sum, from] : moved) {
    sum->runAction(moveTo(0.15, sum->getPosition()));
    sum->setPosition(from);
  }
}

// The areas that labels shouldn't cover. These are coins, labels, plates, scores, the relief and
// the open buttons of the player's gun. The energy ring, the news, the lottery and the next cannon
// count even while they are hidden, because they can appear at any moment.
std::vector<Rect> Coins::coveredPlaces(const WinLabel& without) {
  if (panels_.empty() || !panels_.back()) {
    panels_.clear();
    for (const char* name :
         {"Image_charge", "Button_energy", "Panel_bar", "Text_auto", "Panel_born"})
      for (Node* panel : Parts(room_).all(name)) panels_.emplace_back(panel);
  }
  std::vector<Rect> places;
  const Affine toHere = toWorld().inverted();
  std::vector<Ref<Node>> passing{Ref<Node>(room_.part<Relief>())};
  for (const auto& button : Parts(*room_.part<GunMenu>()).part("Node_buttons").getChildren())
    passing.push_back(button);
  for (int seat = 0; room_.zone.raceScore && seat < 4; ++seat)
    for (Node* score : Parts(room_).all("Image_score_" + std::to_string(seat)))
      passing.emplace_back(score);
  for (const auto& node : passing)
    if (node->isShown()) places.push_back(toHere.apply(node->getCascadeBoundingBox()));
  if (const Node* jackpot = room_.part<WinAnimations>()->findChild(kPlate))
    places.push_back(discOf(*jackpot, 300));
  if (const Node* trophy = room_.part<WinAnimations>()->findChild(kTrophy))
    places.push_back(discOf(*trophy, 360));
  for (const auto& child : getChildren())
    if (child.get() == &without)
      continue;
    else if (const auto* sum = dynamic_cast<const WinLabel*>(child.get()))
      places.push_back(sum->area());
    else if (const auto* coins = dynamic_cast<const CoinBurst*>(child.get()))
      places.push_back(coins->area());
    else if (child->getName() == kPlate)
      places.push_back(discOf(*child));
  for (const auto& panel : panels_) {
    if (!panel) continue;
    const auto [width, height] = panel->getContentSize();
    const Vec2 anchor = panel->getAnchorPoint();
    const Vec2 corner = panel->getPosition() - Vec2{anchor.x * width, anchor.y * height};
    const Affine fromThere = toHere * panel->getParent()->toWorld();
    places.push_back(fromThere.apply(Rect{corner.x, corner.y, width, height}));
  }
  return places;
}

// --- Items ---

void Coins::items(Vec2 from, int seat, const Value& items, double delay, Counter counter) {
  if (items.empty()) return;
  const float first = -kFallStep * float(items.size() - 1) / 2;
  const Vec2 middle = room_.fieldView.keepInside(from, 60 - first);
  if (!room_.zone.coinDrop) delay = 0.1;
  for (size_t i = 0; i < items.size(); ++i)
    item(middle + inRow(first + kFallStep * float(i), i), seat, items[i], delay, counter);
  performWithDelay([] { sounds().playEffect("ItemDropEffect"); }, delay);
}

void Coins::prizes(int seat, const Value& items) {
  const Vec2 middle = kPrizes + Vec2{0, room_.fieldView.visibleArea().y};
  row(middle, goodsPlaces(items.size()), seat, items);
}

void Coins::awards(Vec2 middle, int seat, const Value& items) {
  row(middle, goodsPlaces(items.size(), kAwardStep), seat, items);
}

void Coins::fall(Vec2 middle, int seat, const Value& items, Counter counter) {
  row(middle, goodsPlaces(items.size()), seat, items, Counted::Already, counter);
}

void Coins::row(Vec2 middle, const std::vector<float>& places, int seat, const Value& items,
                Counted counted, Counter counter) {
  if (places.empty()) return;
  middle = room_.fieldView.keepInside(middle, 60 - places.front());
  for (size_t i = 0; i < places.size(); ++i)
    item(middle + inRow(places[i], i), seat, items[i], 0, counter, counted);
  sounds().playEffect("ItemDropEffect");
}

void Coins::item(Vec2 from, int seat, const Value& item, double delay, Counter counter,
                 Counted counted) {
  SeatRecord* winner = room_.seat(seat);
  const int id = int(item["growId"].toInt());
  if (!winner) return;
  const RoomItem* row = tables().items.getRecordById(id);
  const bool comesByItself = row && row->isPushed && !counter.x;
  Hold held;
  if (counted == Counted::Now && !comesByItself)
    held = winner->addWonItem(id, item["value"].toInt());
  // A player who wins a skin for a limited time will want to equip it.
  const CsvData& csv = data().csv;
  if (winner->isSelf && csv.checkItemIsTimeProp(id) && csv.checkItemIsCannon(id) &&
      id != winner->skinId)
    performWithDelay([] { showPopup("skin"); }, kWardrobe);
  if (row && row->redModule && winner->isSelf)
    cmd("query_module_red_info", {{"module", row->redModule}});
  if (!row || (row->ownOnly && !winner->isSelf)) return;
  const float x = counter.x && row->toGun ? 0 : counter.x ? counter.x : row->counter;
  const Vec2 to = winner->isSelf && x ? Vec2{x, room_.fieldView.visibleArea().top() - counter.below}
                                      : purse(seat);
  addChild(make<FallingItem>(*row, item["value"].toInt(), winner->isSelf, to - from,
                             std::move(held), delay))
      .setPosition(from);
  if (winner->isSelf)
    write(make<WinLabel>(row->name + itemAmount(id, item["value"].toInt())), from - kName, delay);
}
