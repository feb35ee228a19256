/*
 * Plays animations on its own copy of the shared node tree. play() puts a Playback on a track;
 * update() then advances the time of the playbacks, which sends the events, and applyPoses()
 * builds the poses anew from the rest poses, lets the tracks overwrite them in ascending order,
 * blends them and writes them to the parts. Listeners run in the middle of this and may call
 * play() themselves, so the id of a playback is compared after a call.
 */
#include "engine/layout/Skeleton.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"

Skeleton::Skeleton(std::string_view name)
    : data_(SkeletonData::get(name)), poses_(data_->restPoses) {
  setRoot(data_->root->clone());
  addChild(root_);
}

Ref<Node> Skeleton::copySelf() const { return make<Skeleton>(*this); }

// The copied members still refer to the parts of the original, so without this both skeletons
// would move the same nodes.
void Skeleton::onCloned(const Node& original) {
  setRoot(copyOfChild(root_, original));
  listeners_ = {};
}

void Skeleton::setRoot(Ref<Node> root) {
  root_ = std::move(root);
  // The order must be that of partNames and restPoses, since applyPoses() uses one index for all
  // of them.
  parts_.clear();
  for (auto& name : data_->partNames) parts_.emplace_back(findPart(*root_, name));
}

Node& Skeleton::part(std::string_view name) {
  auto* found = findPart(*root_, name);
  return found ? *found : *root_;
}

void Skeleton::play(std::string_view animationName, Play mode, int track, double startFraction) {
  const auto& animation = data_->animation(animationName);
  const bool loops = mode == Play::AsInFile ? animation.loops : mode == Play::Loop;
  static uint64_t lastId = 0;
  Playback playback{&animation, loops, ++lastId, Node::frameNumber,
                    startFraction * animation.durationSeconds};
  // Skips the events before the start. With a start at 0.5 s, an event at 0.4 is skipped, but one
  // at 0.5 is still sent.
  while (playback.nextCustomEventIndex < animation.customEvents.size() &&
         animation.customEvents[playback.nextCustomEventIndex].time < playback.time)
    ++playback.nextCustomEventIndex;
  // On a used track this overwrites the Playback in place, so the reference that advance() holds
  // stays valid if a listener calls play(). The new id tells it to stop.
  playbackByTrack_.insert_or_assign(track, playback);
  blendStartPoses_ = poses_;
  secondsSincePlay_ = 0;
  applyPoses();
}

void Skeleton::on(Event event, std::function<void(const std::string&)> listener) {
  listeners_[size_t(event)] = std::move(listener);
}

// Schedules the update on the root part, so that the program can use the skeleton's own
// scheduleUpdate().
void Skeleton::onEnter() {
  root_->scheduleUpdate([this](double seconds) { update(seconds); });
}

void Skeleton::update(double seconds) {
  if (isPaused_ || playbackByTrack_.empty()) return;
  seconds *= speedFactor_;
  secondsSincePlay_ += seconds;
  for (auto& [track, playback] : playbackByTrack_)
    if (playback.startFrameNumber != Node::frameNumber) advance(playback, seconds);
  applyPoses();
}

// Uses up the time step, if necessary over several rounds. With a loop of 1 s at 0.9 and a step of
// 0.3, the time becomes 1.2: the remaining events and Complete are sent, and the next round starts
// at 0 with the remaining 0.2.
void Skeleton::advance(Playback& playback, double seconds) {
  const SkeletonAnimation& animation = *playback.animation;
  if (!std::exchange(playback.hasStarted, true) &&
      !callListenerAndCheckPlaying(playback, Event::Start, animation.name))
    return;
  while (!playback.hasEnded) {
    playback.time += seconds;
    const bool isComplete = playback.time + kTimeTolerance >= animation.durationSeconds;
    if (isComplete) playback.time = std::max(playback.time, animation.durationSeconds);
    while (playback.nextCustomEventIndex < animation.customEvents.size() &&
           animation.customEvents[playback.nextCustomEventIndex].time <=
               playback.time + kTimeTolerance)
      if (!callListenerAndCheckPlaying(
              playback, Event::Custom,
              animation.customEvents[playback.nextCustomEventIndex++].name))
        return;
    if (!isComplete) return;

    // The state is changed before Complete is sent, because the listener may start another
    // animation here, which must not be overwritten.
    seconds = playback.time - animation.durationSeconds;
    playback.hasEnded = !playback.loops;
    playback.time = playback.hasEnded ? animation.durationSeconds : 0;
    playback.nextCustomEventIndex = 0;
    if (!callListenerAndCheckPlaying(playback, Event::Complete, animation.name)) return;
    if (playback.hasEnded) callListenerAndCheckPlaying(playback, Event::End, animation.name);
    if (animation.durationSeconds <= 0) return;  // without a duration, it completes once per frame
  }
}

// Calls the listener. Returns false if the animation doesn't play any more because of that.
bool Skeleton::callListenerAndCheckPlaying(const Playback& playback, Event event,
                                           const std::string& name) {
  const auto id = playback.id;
  if (const auto listener = listeners_[size_t(event)]) runAndReportErrors([&] { listener(name); });
  return playback.id == id && isRunning();
}

void Skeleton::applyPoses() {
  poses_ = data_->restPoses;
  for (auto& [track, playback] : playbackByTrack_) playback.animation->apply(poses_, playback.time);
  const bool isBlending = secondsSincePlay_ < blendSeconds_;
  // Without a blend time the fraction is 1, which also avoids a division by zero. After 0.05 of
  // 0.2 seconds it is 0.25, so x is at 125 on its way from 100 to 200. Pictures change at once.
  const float blendFraction = isBlending ? float(secondsSincePlay_ / blendSeconds_) : 1;
  for (size_t i = 0; i < parts_.size(); ++i) {
    for (size_t numberIndex = 0; isBlending && numberIndex < Pose::kNumberCount; ++numberIndex)
      poses_[i].numbers[numberIndex] = std::lerp(blendStartPoses_[i].numbers[numberIndex],
                                                 poses_[i].numbers[numberIndex], blendFraction);
    poses_[i].applyTo(*parts_[i]);
  }
}
