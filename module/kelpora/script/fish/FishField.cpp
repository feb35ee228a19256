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
constexpr int kKinds = 128;

std::vector<FishField::ShouldHighlight>& allWants() {
  static std::vector<FishField::ShouldHighlight> wants;
  return wants;
}

const bool bounty = FishField::addHighlight([](Room& room, const FishKind& kind) {
  const SeatRecord* own = room.ownSeat();
  return own && room.roomData.bounty->wants(own->seat, kind.id);
});

}  // namespace

bool FishField::addHighlight(ShouldHighlight wants) {
  allWants().push_back(std::move(wants));
  return true;
}

FishField::FishField(Room& room) : room_(room) {
  scheduleUpdate([this](double) { swim(); });
  schedule([this] { mark(); }, 0.1);
  room.cleared.connect(this, [this] { clear(); });
}

// --- Swimming ---

Fish* FishField::find(int64_t id) const {
  const auto found = fish_.find(id);
  return found == fish_.end() ? nullptr : found->second.get();
}

// The server may use an id again for a new fish that starts now.
bool FishField::knows(const Spawn& spawn) const {
  constexpr double kMoment = 1;
  const Fish* fish = find(spawn.id);
  if (fish && &fish->kind == spawn.kind && spawn.startsAt < room_.clock.now() - kMoment)
    return true;
  return std::ranges::any_of(
      coming_, [&spawn](const Spawn& one) { return one.id == spawn.id && one.kind == spawn.kind; });
}

Fish* FishField::startNow(int64_t id) {
  const auto coming = std::ranges::find(coming_, id, &Spawn::id);
  if (coming == coming_.end()) return find(id);
  Spawn spawn = std::move(*coming);
  coming_.erase(coming);
  spawn.startsAt = std::min(spawn.startsAt, room_.clock.now());
  return &hatch(spawn);
}

void FishField::add(Spawn spawn) {
  if (spawn.waitsForThaw) spawn.startsAt = std::max(spawn.startsAt, thaws_);
  if (spawn.startsAt <= room_.clock.now())
    hatch(spawn);
  else
    coming_.push_back(std::move(spawn));
}

Fish& FishField::hatch(const Spawn& spawn) {
  if (const Ref<Fish> before = find(spawn.id) ? remove(spawn.id) : nullptr)
    before->removeFromParent();
  auto fish = make<Fish>(room_, spawn);
  fish_[spawn.id] = fish;
  addChild(fish);
  fish->setLocalZOrder(depthOf(*fish));
  return *fish;
}

void FishField::swim() {
  const double now = room_.clock.now();
  bool battle = false;
  for (size_t i = 0; i < coming_.size(); ++i) {
    battle |= coming_[i].kind->bossMusic;
    if (coming_[i].startsAt > now) continue;
    const Spawn spawn = std::move(coming_[i]);
    coming_.erase(coming_.begin() + ptrdiff_t(i--));
    hatch(spawn);
  }
  std::erase_if(fish_, [&](const auto& entry) {
    const Ref<Fish>& fish = entry.second;
    const bool gone = !fish->swim();
    if (gone) fish->removeFromParent();
    battle |= fish->kind.bossMusic && !gone;
    return gone;
  });
  if (battle != bool(battle_)) battle_ = battle ? sounds().playBossBgSound() : nullptr;
  if (ice_ && now >= thaws_) endIce();
}

void FishField::clear() {
  coming_.clear();
  for (const auto& [id, fish] : fish_) fish->removeFromParent();
  fish_.clear();
  thaws_ = 0;
  if (ice_) endIce();
}

void FishField::shift(double seconds) {
  thaws_ += seconds;
  for (Spawn& spawn : coming_) spawn.startsAt += seconds;
  for (const auto& [id, fish] : fish_) fish->shift(seconds);
}

// --- Appearance ---

bool FishField::isHookTarget(const Fish& fish) {
  return !fish.isLocked && FishOrder::isHookTarget(fish.kind, !fish.isFormation);
}
bool FishField::isTorpedoTarget(const Fish& fish) {
  return !fish.isLocked && FishOrder::isTorpedoTarget(fish.kind, !fish.isFormation);
}

void FishField::mark() {
  for (const auto& [id, fish] : fish_) {
    fish->setMark(Fish::Mark::Hook, order_.hookMask && isHookTarget(*fish));
    fish->setMark(Fish::Mark::Torpedo, order_.torpedoMask && isTorpedoTarget(*fish));
    fish->setMark(Fish::Mark::Wanted,
                  std::ranges::any_of(allWants(), [&](const ShouldHighlight& wants) {
                    return wants(room_, fish->kind);
                  }));
  }
}

int FishField::depthOf(const Fish& fish) const {
  return order_.zOf(fish.kind, fish.summoned || !fish.isStopped(), !fish.isFormation) * kKinds +
         fish.kind.id % kKinds;
}

void FishField::order() {
  for (const auto& [id, fish] : fish_) fish->setLocalZOrder(depthOf(*fish));
}

void FishField::showTargets(bool ofHook, bool ofTorpedo) {
  order_.hookMask = ofHook;
  order_.torpedoMask = ofTorpedo;
  if (!dark_) {
    auto& dark = addChild(make<Panel>(Size{1800, 900}), FishOrder::kMask * kKinds - kKinds);
    dark.setPosition(-260, -90);
    dark.setFill({0, 0, 0, 153});
    dark_ = &dark;
  }
  dark_->setVisible(ofHook || ofTorpedo);
  order();
  mark();
}

// --- Aiming ---

std::vector<Fish*> FishField::lockTargets(size_t count, bool skipLocked) const {
  std::vector<Fish*> best, locked;
  for (const auto& [id, fish] : fish_) {
    if (skipLocked && fish->isLocked)
      locked.push_back(fish.get());
    else if (room_.fieldView.visibleArea().contains(fish->aim()))
      best.push_back(fish.get());
  }
  if (best.empty()) best = std::move(locked);
  std::ranges::stable_sort(best, [](const Fish* a, const Fish* b) {
    return std::pair(a->kind.lockClass, -a->kind.lockRank()) <
           std::pair(b->kind.lockClass, -b->kind.lockRank());
  });
  if (!best.empty()) best.resize(count, best.back());
  return best;
}

Fish* FishField::fishAt(Vec2 point, const std::function<bool(const Fish&)>& fits) const {
  constexpr float kBeside = 45;  // distance of its centre from the visible area
  Rect near = room_.fieldView.visibleArea();
  near = {near.x - kBeside, near.y - kBeside, near.width + 2 * kBeside, near.height + 2 * kBeside};
  Fish* best = nullptr;
  for (const auto& [id, fish] : fish_)
    if (fish->kind.pickRank() > (best ? best->kind.pickRank() : 0) &&
        near.contains(fish->getPosition()) && fish->isTouchedAt(point) && (!fits || fits(*fish)))
      best = fish.get();
  return best;
}

// --- The end of a fish ---

Ref<Fish> FishField::remove(int64_t id) {
  std::erase_if(coming_, [id](const Spawn& spawn) { return spawn.id == id; });
  const auto entry = fish_.extract(id);
  return entry ? entry.mapped() : nullptr;
}

void FishField::flee() {
  coming_.clear();
  std::erase_if(fish_, [](const auto& entry) {
    if (entry.second->kind.staysAtTide) return false;
    entry.second->flee();
    return true;
  });
}

// --- A freeze ---

// Fish that haven't started yet start later. Only the summoned ones appear immediately, in the ice.
void FishField::freeze(double since, double until) {
  const double begins = std::max(since, thaws_);
  if (until <= begins) return;
  for (size_t i = coming_.size(); i-- > 0;)
    if (coming_[i].summoned)
      startNow(coming_[i].id);
    else
      coming_[i].startsAt += until - begins;
  for (const auto& [id, fish] : fish_)
    if (!fish->kind.ignoresFreeze) fish->freeze(since, until);
  thaws_ = until;
  showIce();
}

void FishField::showIce() {
  static constexpr struct {
    Vec2 at;
    float scale, turn;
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
          Node& played = showEffect("iceBurst", *ice_, burst.at);
          played.setScale(burst.scale);
          played.setRotation(burst.turn);
        },
        burst.delay);
  sounds().playEffect("IceEffect");
  order_.frozen = true;
  order();
}

void FishField::endIce() {
  ice_->removeFromParent();
  ice_ = nullptr;
  order_.frozen = false;
  order();
}
