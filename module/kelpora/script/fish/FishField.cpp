/*
 * Keeps the fish of a room in two stores: announcedFish_ for those whose start is still ahead, and
 * fish_ for those that swim. add() chooses the store, and moveFish() moves fish from the first to
 * the second when the room's clock reaches their start, then drops those that have left. A freeze,
 * a tide or a clock change has to treat both stores. Drawing order and marks are derived from
 * drawingOrder_ and the state of each fish, so a change of that state is followed by
 * updateZOrders() or updateMarks().
 */
#include "module/kelpora/script/fish/FishField.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Panel.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

REGISTER_ROOM_PART(FishField, RoomLayer::Fish);

namespace {

// Each kind has a separate z order, so that fish with the same pictures are drawn one after the
// other.
constexpr int kMaxKinds = 128;

// The list is created on first use, because rules are added while static variables are
// initialized, and the order of that between source files isn't fixed.
std::vector<FishField::HighlightRule>& highlightRules() {
  static std::vector<FishField::HighlightRule> rules;
  return rules;
}

const bool isBountyRuleAdded = FishField::addHighlightRule([](Room& room, const FishKind& kind) {
  const SeatRecord* ownSeat = room.ownSeat();
  return ownSeat && room.roomData.bounty->isFishNeeded(ownSeat->seatNumber, kind.id);
});

}  // namespace

// The result only allows a call as the initializer of a constant, as above.
bool FishField::addHighlightRule(HighlightRule shouldHighlight) {
  highlightRules().push_back(std::move(shouldHighlight));
  return true;
}

// Fish move with each update, but marks are checked only ten times a second, as the rules run for
// each fish.
FishField::FishField(Room& room) : room_(room) {
  scheduleUpdate([this](double) { moveFish(); });
  schedule([this] { updateMarks(); }, 0.1);
  room.cleared.connect(this, [this] { clear(); });
}

// --- Swimming ---

Fish* FishField::find(int64_t id) const {
  const auto found = fish_.find(id);
  return found == fish_.end() ? nullptr : found->second.get();
}

// The server may use an id again for a new fish that starts now.
bool FishField::isKnown(const NewFish& newFish) const {
  constexpr double kRecentStartSeconds = 1;
  const Fish* fish = find(newFish.id);
  // A swimming fish counts as the same one only if the new start is more than a second ago. With
  // the clock at 50, a start at 48 is a repeated message, but one at 49.5 is a new fish that takes
  // over the id.
  if (fish && &fish->kind == newFish.kind &&
      newFish.startsAt < room_.clock.now() - kRecentStartSeconds)
    return true;
  return std::ranges::any_of(announcedFish_, [&newFish](const NewFish& announcedFish) {
    return announcedFish.id == newFish.id && announcedFish.kind == newFish.kind;
  });
}

// An announced fish comes before a swimming one with the same id, which startFish() then replaces.
// A start that is still ahead becomes now, while one already past is kept, so that the fish isn't
// set back on its path.
Fish* FishField::findOrStart(int64_t id) {
  const auto announced = std::ranges::find(announcedFish_, id, &NewFish::id);
  if (announced == announcedFish_.end()) return find(id);
  NewFish newFish = std::move(*announced);
  announcedFish_.erase(announced);
  newFish.startsAt = std::min(newFish.startsAt, room_.clock.now());
  return &startFish(newFish);
}

void FishField::add(NewFish newFish) {
  // Has an effect only while thawsAt_ is ahead of the start. After clear() it is 0.
  if (newFish.waitsForThaw) newFish.startsAt = std::max(newFish.startsAt, thawsAt_);
  if (newFish.startsAt <= room_.clock.now())
    startFish(newFish);
  else
    announcedFish_.push_back(std::move(newFish));
}

Fish& FishField::startFish(const NewFish& newFish) {
  // A swimming fish with the same id gives way at once. remove() also erases announced fish with
  // this id, so newFish must not refer to an element of announcedFish_. The callers pass an object
  // of their own.
  if (const Ref<Fish> previous = find(newFish.id) ? remove(newFish.id) : nullptr)
    previous->removeFromParent();
  auto fish = make<Fish>(room_, newFish);
  fish_[newFish.id] = fish;
  addChild(fish);
  fish->setLocalZOrder(zOrderOf(*fish));
  return *fish;
}

void FishField::moveFish() {
  const double now = room_.clock.now();
  bool hasBoss = false;
  for (size_t i = 0; i < announcedFish_.size(); ++i) {
    // Announced bosses count too, so the music begins before the boss appears.
    hasBoss |= announcedFish_[i].kind->hasBossMusic;
    if (announcedFish_[i].startsAt > now) continue;
    const NewFish newFish = std::move(announcedFish_[i]);
    // The index steps back because the next fish moves into this place. At 0 it wraps around, and
    // the ++i of the loop brings it back to 0.
    announcedFish_.erase(announcedFish_.begin() + ptrdiff_t(i--));
    startFish(newFish);
  }
  std::erase_if(fish_, [&](const auto& entry) {
    const Ref<Fish>& fish = entry.second;
    const bool hasLeft = !fish->swim();
    if (hasLeft) fish->removeFromParent();
    hasBoss |= fish->kind.hasBossMusic && !hasLeft;
    return hasLeft;
  });
  // Acts only on a change, so the music isn't restarted with each update. Releasing the handle
  // ends it.
  if (hasBoss != bool(bossMusic_)) bossMusic_ = hasBoss ? sounds().playBossBgSound() : nullptr;
  if (ice_ && now >= thawsAt_) endIce();
}

void FishField::clear() {
  announcedFish_.clear();
  for (const auto& [id, fish] : fish_) fish->removeFromParent();
  fish_.clear();
  thawsAt_ = 0;
  if (ice_) endIce();
}

// Moves all times by the same amount as the clock, so that each fish keeps its place on its path
// and a running freeze its remaining time.
void FishField::shiftTimes(double seconds) {
  thawsAt_ += seconds;
  for (NewFish& newFish : announcedFish_) newFish.startsAt += seconds;
  for (const auto& [id, fish] : fish_) fish->shiftTimes(seconds);
}

// --- Appearance ---

bool FishField::isHookTarget(const Fish& fish) {
  // A fish that is locked on gets no target mark. The drawing order asks FishOrder directly, so
  // such a fish still stays above the dark overlay.
  return !fish.isLockedOn && FishOrder::isHookTarget(fish.kind, !fish.isFormation);
}
bool FishField::isTorpedoTarget(const Fish& fish) {
  return !fish.isLockedOn && FishOrder::isTorpedoTarget(fish.kind, !fish.isFormation);
}

void FishField::updateMarks() {
  for (const auto& [id, fish] : fish_) {
    fish->setMark(Fish::Mark::Hook, drawingOrder_.isHookAimed && isHookTarget(*fish));
    fish->setMark(Fish::Mark::Torpedo, drawingOrder_.isTorpedoAimed && isTorpedoTarget(*fish));
    fish->setMark(Fish::Mark::Wanted,
                  std::ranges::any_of(highlightRules(), [&](const HighlightRule& shouldHighlight) {
                    return shouldHighlight(room_, fish->kind);
                  }));
  }
}

// The order of FishOrder decides first, the kind only within it: order 3 and kind 130 give 3 * 128
// + 2 = 386. Kinds whose ids differ by 128 share a place.
int FishField::zOrderOf(const Fish& fish) const {
  return drawingOrder_.zOrder(fish.kind, fish.isSummoned || !fish.isStopped(), !fish.isFormation) *
             kMaxKinds +
         fish.kind.id % kMaxKinds;
}

void FishField::updateZOrders() {
  for (const auto& [id, fish] : fish_) fish->setLocalZOrder(zOrderOf(*fish));
}

void FishField::showHookAndTorpedoTargets(bool isHookAimed, bool isTorpedoAimed) {
  drawingOrder_.isHookAimed = isHookAimed;
  drawingOrder_.isTorpedoAimed = isTorpedoAimed;
  // The overlay is made on first use and afterwards only shown or hidden. It lies at 1000 * 128 -
  // 128 = 127,872. Targets with a kind order of 0 or more start at 128,000, and an order of 998
  // ends at 127,871, so other fish must not exceed 998, including the 100 that a freeze adds.
  if (!darkOverlay_) {
    auto& darkOverlay = addChild(make<Panel>(Size{1800, 900}),
                                 FishOrder::kDarkOverlayZOrder * kMaxKinds - kMaxKinds);
    darkOverlay.setPosition(-260, -90);
    darkOverlay.setFill({0, 0, 0, 153});
    darkOverlay_ = &darkOverlay;
  }
  darkOverlay_->setVisible(isHookAimed || isTorpedoAimed);
  updateZOrders();
  updateMarks();
}

// --- Aiming ---

std::vector<Fish*> FishField::bestLockTargets(size_t barrelCount, bool skipLocked) const {
  // With skipLocked, the locked fish are kept aside and used only if there is no other target.
  std::vector<Fish*> targets, lockedFish;
  for (const auto& [id, fish] : fish_) {
    if (skipLocked && fish->isLockedOn)
      lockedFish.push_back(fish.get());
    else if (room_.fieldView.visibleArea().contains(fish->aimPoint()))
      targets.push_back(fish.get());
  }
  if (targets.empty()) targets = std::move(lockedFish);
  // The lower class comes first, and within it the higher priority, hence the minus sign. Equal
  // fish stay in the order of their ids, so the choice doesn't jump between calls.
  std::ranges::stable_sort(targets, [](const Fish* first, const Fish* second) {
    return std::pair(first->kind.lockClass, -first->kind.lockPriority()) <
           std::pair(second->kind.lockClass, -second->kind.lockPriority());
  });
  // Two targets A and B for three barrels give A, B, B, and for one barrel just A. Without any
  // target the list stays empty, so callers can't rely on its size.
  if (!targets.empty()) targets.resize(barrelCount, targets.back());
  return targets;
}

Fish* FishField::fishAt(Vec2 point, const std::function<bool(const Fish&)>& isAllowed) const {
  constexpr float kMaxOutsideDistance = 45;  // distance of its centre from the visible area
  Rect touchableArea = room_.fieldView.visibleArea();
  touchableArea = {touchableArea.x - kMaxOutsideDistance, touchableArea.y - kMaxOutsideDistance,
                   touchableArea.width + 2 * kMaxOutsideDistance,
                   touchableArea.height + 2 * kMaxOutsideDistance};
  Fish* bestFish = nullptr;
  // A fish with a priority of 0 or less is never chosen, as the comparison starts at 0. Among
  // equal ones the lowest id wins.
  for (const auto& [id, fish] : fish_)
    if (fish->kind.touchPriority() > (bestFish ? bestFish->kind.touchPriority() : 0) &&
        touchableArea.contains(fish->getPosition()) && fish->isTouchedAt(point) &&
        (!isAllowed || isAllowed(*fish)))
      bestFish = fish.get();
  return bestFish;
}

// --- The end of a fish ---

Ref<Fish> FishField::remove(int64_t id) {
  std::erase_if(announcedFish_, [id](const NewFish& newFish) { return newFish.id == id; });
  // Takes the entry out without destroying the fish. Its node is still a child of the field, and
  // the caller has to remove it in the end.
  const auto entry = fish_.extract(id);
  return entry ? entry.mapped() : nullptr;
}

void FishField::makeFishFlee() {
  // Announced fish are dropped whatever their kind. staysAtTide protects only those that already
  // swim.
  announcedFish_.clear();
  std::erase_if(fish_, [](const auto& entry) {
    if (entry.second->kind.staysAtTide) return false;
    entry.second->flee();
    return true;
  });
}

// --- A freeze ---

// Fish that haven't started yet start later. Only the summoned ones appear immediately, in the ice.
void FishField::freeze(double frozenAt, double thawsAt) {
  // Only the time beyond the current freeze delays the announced fish: if one lasts until 15 and a
  // new one goes from 12 to 20, they start 5 seconds later, not 8.
  const double newFreezeStart = std::max(frozenAt, thawsAt_);  // after the current freeze
  if (thawsAt <= newFreezeStart) return;
  // Runs backwards because findOrStart() erases the entry from the list.
  for (size_t i = announcedFish_.size(); i-- > 0;)
    if (announcedFish_[i].isSummoned)
      findOrStart(announcedFish_[i].id);
    else
      announcedFish_[i].startsAt += thawsAt - newFreezeStart;
  // Comes after the loop above, so that the summoned fish that have just started are frozen as
  // well.
  for (const auto& [id, fish] : fish_)
    if (!fish->kind.ignoresFreeze) fish->freeze(frozenAt, thawsAt);
  thawsAt_ = thawsAt;
  showIce();
}

void FishField::showIce() {
  static constexpr struct {
    Vec2 position;
    float scale, rotation;
    double delay;
  } kIceBursts[] = {{{640, 500}, 3.5f, 0, 0},    {{280, 550}, 3, 0, 0.1},
                    {{1000, 500}, 2.4f, 0, 0.2}, {{1050, 230}, 2.5f, -45, 0.25},
                    {{700, 250}, 2.4f, 0, 0.3},  {{250, 260}, 2.6f, 0, 0.35}};
  // A freeze that follows during the current one keeps the ice sheet and only repeats the bursts
  // and the sound.
  if (!ice_) {
    ice_ = &addChild(make<Node>());
    auto& iceSheet = ice_->addChild(make<Sprite>("game/skill/frozenMask.png"));
    iceSheet.setContentSize({1800, 900});
    iceSheet.setPosition(640, 360);
    iceSheet.setOpacity(0);
    iceSheet.runAction(fadeTo(0.3, 180));
  }
  // The delayed calls refer to entries of kIceBursts after this method has returned, so the table
  // must remain static.
  for (const auto& burst : kIceBursts)
    ice_->performWithDelay(
        [this, &burst] {
          Node& effect = showEffect("iceBurst", *ice_, burst.position);
          effect.setScale(burst.scale);
          effect.setRotation(burst.rotation);
        },
        burst.delay);
  sounds().playEffect("IceEffect");
  drawingOrder_.isRoomFrozen = true;
  updateZOrders();
}

// Needs existing ice; the callers check ice_ first.
void FishField::endIce() {
  ice_->removeFromParent();
  ice_ = nullptr;
  drawingOrder_.isRoomFrozen = false;
  updateZOrders();
}
