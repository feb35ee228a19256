/*
 * Plays the animations of shared skeleton data on parts that belong to one skeleton. play() puts a
 * playback on a track; in each frame update() advances the playbacks, which calls the listeners,
 * and then applyPoses() combines the tracks and writes the result to the parts. Parts and poses
 * belong together by their index. A listener may start another animation while it is being called,
 * so playbacks carry an id to notice that.
 */
#include "engine/anim/Skeleton.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"

Skeleton::Skeleton(std::string_view name)
    : data_(SkeletonData::get(name)), poses_(data_->restPoses) {
  // The data is shared, but the nodes are cloned, since applyPoses() changes them.
  setRoot(data_->root->clone());
  addChild(root_);
}

Ref<Node> Skeleton::copySelf() const { return make<Skeleton>(*this); }

void Skeleton::onCloned(const Node& original) {
  // The copied members still refer to the original's nodes until the parts are looked up again in
  // the copy.
  setRoot(copyOfChild(root_, original));
  listeners_ = {};
}

void Skeleton::setRoot(Ref<Node> root) {
  root_ = std::move(root);
  parts_.clear();
  for (auto& name : data_->partNames) parts_.emplace_back(findPart(*root_, name));
}

Node& Skeleton::part(std::string_view name) {
  auto* found = findPart(*root_, name);
  return found ? *found : *root_;
}

void Skeleton::play(std::string_view name, Play mode, int track, double startFraction) {
  const auto& animation = data_->animation(name);
  const bool loops = mode == Play::AsInFile ? animation.loops : mode == Play::Loop;
  static uint64_t lastId = 0;
  Playback playback{&animation, loops, ++lastId, Node::frame, startFraction * animation.seconds};
  // Skips the cues before the start, so that they aren't reported. With a start at 0.5 seconds, a
  // cue at exactly 0.5 is still reported.
  while (playback.nextCue < animation.cues.size() &&
         animation.cues[playback.nextCue].time < playback.time)
    ++playback.nextCue;
  tracks_.insert_or_assign(track, playback);
  // The poses shown now, including those of an unfinished mix, are where the new mix begins, so
  // the figure doesn't jump.
  previousPoses_ = poses_;
  mixedSeconds_ = 0;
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
  if (isPaused_ || tracks_.empty()) return;
  seconds *= speed_;
  mixedSeconds_ += seconds;
  // A listener may add a track during this loop. A std::map keeps its iterators and references
  // valid when something is inserted.
  for (auto& [track, playback] : tracks_)
    if (playback.startFrame != Node::frame) advance(playback, seconds);
  applyPoses();
}

void Skeleton::advance(Playback& playback, double seconds) {
  const SkeletonAnimation& animation = *playback.animation;
  // Start is reported with the first advance and not in play(), so a listener that is set right
  // after play() still hears it.
  if (!std::exchange(playback.hasStarted, true) &&
      !callListener(playback, Event::Start, animation.name))
    return;
  while (!playback.hasEnded) {
    // Each pass of the loop plays to the end of one round at most and carries the rest over. With
    // a duration of 1 second, a time of 0.9 and 0.3 seconds passed, the round completes at 1.2 and
    // the next one gets 0.2.
    playback.time += seconds;
    const bool isComplete = playback.time + kTimeSlack >= animation.seconds;
    // Within the slack the time can be just short of the end. Raising it keeps the rest from being
    // negative.
    if (isComplete) playback.time = std::max(playback.time, animation.seconds);
    // nextCue is increased before the listener is called, so the increase can't affect a playback
    // that the listener puts in this place.
    while (playback.nextCue < animation.cues.size() &&
           animation.cues[playback.nextCue].time <= playback.time + kTimeSlack)
      if (!callListener(playback, Event::Custom, animation.cues[playback.nextCue++].name)) return;
    if (!isComplete) return;

    seconds = playback.time - animation.seconds;
    playback.hasEnded = !playback.loops;
    playback.time = playback.hasEnded ? animation.seconds : 0;
    playback.nextCue = 0;
    if (!callListener(playback, Event::Complete, animation.name)) return;
    if (playback.hasEnded) callListener(playback, Event::End, animation.name);
    if (animation.seconds <= 0) return;  // without a duration, it completes once per frame
  }
}

// Calls the listener. Returns false if the animation doesn't play any more because of that.
bool Skeleton::callListener(const Playback& playback, Event event, const std::string& name) {
  // Read before the call, because play() on the same track overwrites this playback in place.
  const auto id = playback.id;
  // Calls a copy, because the listener may call on() and so replace the stored function while it
  // is running.
  if (const auto listener = listeners_[size_t(event)]) guarded([&] { listener(name); });
  return playback.id == id && isRunning();
}

void Skeleton::applyPoses() {
  // Begins with the rest poses in each frame, so the tracks add to these and not to the result of
  // the frame before.
  poses_ = data_->restPoses;
  for (auto& [track, playback] : tracks_) playback.animation->apply(poses_, playback.time);
  // After 0.05 of 0.2 seconds the fraction is 0.25, a quarter of the way to the new poses. With a
  // mix time of 0 this is false, and nothing is divided by 0.
  const bool isMixing = mixedSeconds_ < mixSeconds_;
  const float fraction = isMixing ? float(mixedSeconds_ / mixSeconds_) : 1;
  for (size_t i = 0; i < parts_.size(); ++i) {
    for (size_t n = 0; isMixing && n < Pose::kNumberCount; ++n)
      poses_[i].numbers[n] =
          std::lerp(previousPoses_[i].numbers[n], poses_[i].numbers[n], fraction);
    poses_[i].applyTo(*parts_[i]);
  }
}
