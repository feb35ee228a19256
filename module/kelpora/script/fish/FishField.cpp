#include "module/kelpora/script/fish/FishField.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Panel.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

REGISTER_ROOM_PART(FishField, RoomLayer::Fish);

namespace {

// Each kind has a separate z, so that fish with the same pictures are drawn one after the other.
constexpr int kMaxKinds = 128;

std::vector<FishField::ShouldHighlight>& highlightRules() {
  static std::vector<FishField::ShouldHighlight> rules;
  return rules;
}

const bool bounty = FishField::addHighlight([](Room& room, const FishKind& kind) {
  const SeatRecord* ownSeat = room.ownSeat();
  return ownSeat && room.roomData.bounty->wants(ownSeat->seat, kind.id);
});

}  // namespace

bool FishField::addHighlight(ShouldHighlight shouldHighlight) {
  highlightRules().push_back(std::move(shouldHighlight));
  return true;
}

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
bool FishField::isKnown(const Spawn& spawn) const {
  constexpr double kNewFishSeconds = 1;
  const Fish* fish = find(spawn.id);
  if (fish && &fish->kind == spawn.kind && spawn.startsAt < room_.clock.now() - kNewFishSeconds)
    return true;
  return std::ranges::any_of(announcedFish_, [&spawn](const Spawn& other) {
    return other.id == spawn.id && other.kind == spawn.kind;
  });
}

Fish* FishField::startNow(int64_t id) {
  const auto announced = std::ranges::find(announcedFish_, id, &Spawn::id);
  if (announced == announcedFish_.end()) return find(id);
  Spawn spawn = std::move(*announced);
  announcedFish_.erase(announced);
  spawn.startsAt = std::min(spawn.startsAt, room_.clock.now());
  return &startFish(spawn);
}

void FishField::add(Spawn spawn) {
  if (spawn.waitsForThaw) spawn.startsAt = std::max(spawn.startsAt, thawsAt_);
  if (spawn.startsAt <= room_.clock.now())
    startFish(spawn);
  else
    announcedFish_.push_back(std::move(spawn));
}

Fish& FishField::startFish(const Spawn& spawn) {
  if (const Ref<Fish> previous = find(spawn.id) ? remove(spawn.id) : nullptr)
    previous->removeFromParent();
  auto fish = make<Fish>(room_, spawn);
  fish_[spawn.id] = fish;
  addChild(fish);
  fish->setLocalZOrder(zOrderOf(*fish));
  return *fish;
}

void FishField::moveFish() {
  const double now = room_.clock.now();
  bool hasBoss = false;
  for (size_t i = 0; i < announcedFish_.size(); ++i) {
    hasBoss |= announcedFish_[i].kind->bossMusic;
    if (announcedFish_[i].startsAt > now) continue;
    const Spawn spawn = std::move(announcedFish_[i]);
    announcedFish_.erase(announcedFish_.begin() + ptrdiff_t(i--));
    startFish(spawn);
  }
  std::erase_if(fish_, [&](const auto& entry) {
    const Ref<Fish>& fish = entry.second;
    const bool hasLeft = !fish->swim();
    if (hasLeft) fish->removeFromParent();
    hasBoss |= fish->kind.bossMusic && !hasLeft;
    return hasLeft;
  });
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

void FishField::shiftTimes(double seconds) {
  thawsAt_ += seconds;
  for (Spawn& spawn : announcedFish_) spawn.startsAt += seconds;
  for (const auto& [id, fish] : fish_) fish->shiftTimes(seconds);
}

// --- Appearance ---

bool FishField::isHookTarget(const Fish& fish) {
  return !fish.isLocked && FishOrder::isHookTarget(fish.kind, !fish.isFormation);
}
bool FishField::isTorpedoTarget(const Fish& fish) {
  return !fish.isLocked && FishOrder::isTorpedoTarget(fish.kind, !fish.isFormation);
}

void FishField::updateMarks() {
  for (const auto& [id, fish] : fish_) {
    fish->setMark(Fish::Mark::Hook, order_.hookMask && isHookTarget(*fish));
    fish->setMark(Fish::Mark::Torpedo, order_.torpedoMask && isTorpedoTarget(*fish));
    fish->setMark(
        Fish::Mark::Wanted,
        std::ranges::any_of(highlightRules(), [&](const ShouldHighlight& shouldHighlight) {
          return shouldHighlight(room_, fish->kind);
        }));
  }
}

int FishField::zOrderOf(const Fish& fish) const {
  return order_.zOf(fish.kind, fish.isSummoned || !fish.isStopped(), !fish.isFormation) *
             kMaxKinds +
         fish.kind.id % kMaxKinds;
}

void FishField::sortFish() {
  for (const auto& [id, fish] : fish_) fish->setLocalZOrder(zOrderOf(*fish));
}

void FishField::showTargets(bool ofHook, bool ofTorpedo) {
  order_.hookMask = ofHook;
  order_.torpedoMask = ofTorpedo;
  if (!mask_) {
    auto& mask =
        addChild(make<Panel>(Size{1800, 900}), FishOrder::kMaskOrder * kMaxKinds - kMaxKinds);
    mask.setPosition(-260, -90);
    mask.setFill({0, 0, 0, 153});
    mask_ = &mask;
  }
  mask_->setVisible(ofHook || ofTorpedo);
  sortFish();
  updateMarks();
}

// --- Aiming ---

std::vector<Fish*> FishField::lockTargets(size_t count, bool skipLocked) const {
  std::vector<Fish*> targets, lockedFish;
  for (const auto& [id, fish] : fish_) {
    if (skipLocked && fish->isLocked)
      lockedFish.push_back(fish.get());
    else if (room_.fieldView.visibleArea().contains(fish->aimPoint()))
      targets.push_back(fish.get());
  }
  if (targets.empty()) targets = std::move(lockedFish);
  std::ranges::stable_sort(targets, [](const Fish* a, const Fish* b) {
    return std::pair(a->kind.lockClass, -a->kind.lockRank()) <
           std::pair(b->kind.lockClass, -b->kind.lockRank());
  });
  if (!targets.empty()) targets.resize(count, targets.back());
  return targets;
}

Fish* FishField::fishAt(Vec2 point, const std::function<bool(const Fish&)>& fits) const {
  constexpr float kMaxOutside = 45;  // distance of its centre from the visible area
  Rect area = room_.fieldView.visibleArea();
  area = {area.x - kMaxOutside, area.y - kMaxOutside, area.width + 2 * kMaxOutside,
          area.height + 2 * kMaxOutside};
  Fish* bestFish = nullptr;
  for (const auto& [id, fish] : fish_)
    if (fish->kind.pickRank() > (bestFish ? bestFish->kind.pickRank() : 0) &&
        area.contains(fish->getPosition()) && fish->isTouchedAt(point) && (!fits || fits(*fish)))
      bestFish = fish.get();
  return bestFish;
}

// --- The end of a fish ---

Ref<Fish> FishField::remove(int64_t id) {
  std::erase_if(announcedFish_, [id](const Spawn& spawn) { return spawn.id == id; });
  const auto entry = fish_.extract(id);
  return entry ? entry.mapped() : nullptr;
}

void FishField::flee() {
  announcedFish_.clear();
  std::erase_if(fish_, [](const auto& entry) {
    if (entry.second->kind.staysAtTide) return false;
    entry.second->flee();
    return true;
  });
}

// --- A freeze ---

// Fish that haven't started yet start later. Only the summoned ones appear immediately, in the ice.
void FishField::freeze(double since, double until) {
  const double startsAt = std::max(since, thawsAt_);
  if (until <= startsAt) return;
  for (size_t i = announcedFish_.size(); i-- > 0;)
    if (announcedFish_[i].isSummoned)
      startNow(announcedFish_[i].id);
    else
      announcedFish_[i].startsAt += until - startsAt;
  for (const auto& [id, fish] : fish_)
    if (!fish->kind.ignoresFreeze) fish->freeze(since, until);
  thawsAt_ = until;
  showIce();
}

void FishField::showIce() {
  static constexpr struct {
    Vec2 position;
    float scale, rotation;
    double delay;
  } kBursts[] = {{{640, 500}, 3.5f, 0, 0},    {{280, 550}, 3, 0, 0.1},
                 {{1000, 500}, 2.4f, 0, 0.2}, {{1050, 230}, 2.5f, -45, 0.25},
                 {{700, 250}, 2.4f, 0, 0.3},  {{250, 260}, 2.6f, 0, 0.35}};
  if (!ice_) {
    ice_ = &addChild(make<Node>());
    auto& sheet = ice_->addChild(make<Sprite>("game/skill/frozenMask.png"));
    sheet.setContentSize({1800, 900});
    sheet.setPosition(640, 360);
    sheet.setOpacity(0);
    sheet.runAction(fadeTo(0.3, 180));
  }
  for (const auto& burst : kBursts)
    ice_->performWithDelay(
        [this, &burst] {
          Node& effect = showEffect("iceBurst", *ice_, burst.position);
          effect.setScale(burst.scale);
          effect.setRotation(burst.rotation);
        },
        burst.delay);
  sounds().playEffect("IceEffect");
  order_.frozen = true;
  sortFish();
}

void FishField::endIce() {
  ice_->removeFromParent();
  ice_ = nullptr;
  order_.frozen = false;
  sortFish();
}
