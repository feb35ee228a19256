#include "engine/anim/Skeleton.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"

Skeleton::Skeleton(std::string_view name) : data_(SkeletonData::get(name)), poses_(data_->rest) {
  takeFigure(data_->figure->clone());
  addChild(figure_);
}

Ref<Node> Skeleton::copySelf() const { return make<Skeleton>(*this); }

void Skeleton::onCloned(const Node& original) {
  takeFigure(copyOfChild(figure_, original));
  listeners_ = {};
}

void Skeleton::takeFigure(Ref<Node> figure) {
  figure_ = std::move(figure);
  parts_.clear();
  for (auto& name : data_->parts) parts_.emplace_back(findPart(*figure_, name));
}

Node& Skeleton::part(std::string_view name) {
  auto* found = findPart(*figure_, name);
  return found ? *found : *figure_;
}

void Skeleton::play(std::string_view name, Play how, int track, double from) {
  const auto& movement = data_->movement(name);
  const bool loops = how == Play::AsInFile ? movement.loops : how == Play::Loop;
  static uint64_t plays = 0;
  Playing playing{&movement, loops, ++plays, Node::frame, from * movement.seconds};
  while (playing.cue < movement.cues.size() && movement.cues[playing.cue].time < playing.time)
    ++playing.cue;
  tracks_.insert_or_assign(track, playing);
  before_ = poses_;
  mixed_ = 0;
  pose();
}

void Skeleton::on(Event event, std::function<void(const std::string&)> listener) {
  listeners_[size_t(event)] = std::move(listener);
}

// Schedules the update on the root part, so that the program can use the skeleton's own
// scheduleUpdate().
void Skeleton::onEnter() {
  figure_->scheduleUpdate([this](double seconds) { update(seconds); });
}

void Skeleton::update(double seconds) {
  if (paused_ || tracks_.empty()) return;
  seconds *= speed_;
  mixed_ += seconds;
  for (auto& [track, playing] : tracks_)
    if (playing.since != Node::frame) advance(playing, seconds);
  pose();
}

void Skeleton::advance(Playing& playing, double seconds) {
  const SkeletonAnimation& movement = *playing.movement;
  if (!std::exchange(playing.begun, true) && !callListener(playing, Event::Start, movement.name))
    return;
  while (!playing.ended) {
    playing.time += seconds;
    const bool through = playing.time + kTimeSlack >= movement.seconds;
    if (through) playing.time = std::max(playing.time, movement.seconds);
    while (playing.cue < movement.cues.size() &&
           movement.cues[playing.cue].time <= playing.time + kTimeSlack)
      if (!callListener(playing, Event::Custom, movement.cues[playing.cue++].name)) return;
    if (!through) return;

    seconds = playing.time - movement.seconds;
    playing.ended = !playing.loops;
    playing.time = playing.ended ? movement.seconds : 0;
    playing.cue = 0;
    if (!callListener(playing, Event::Complete, movement.name)) return;
    if (playing.ended) callListener(playing, Event::End, movement.name);
    if (movement.seconds <= 0) return;  // without a duration, it completes once per frame
  }
}

// Calls the listener. Returns false if the animation doesn't play any more because of that.
bool Skeleton::callListener(const Playing& playing, Event event, const std::string& name) {
  const auto number = playing.number;
  if (const auto listener = listeners_[size_t(event)]) guarded([&] { listener(name); });
  return playing.number == number && isRunning();
}

void Skeleton::pose() {
  poses_ = data_->rest;
  for (auto& [track, playing] : tracks_) playing.movement->apply(poses_, playing.time);
  const bool mixing = mixed_ < mix_;
  const float share = mixing ? float(mixed_ / mix_) : 1;
  for (size_t i = 0; i < parts_.size(); ++i) {
    for (size_t n = 0; mixing && n < Pose::kNumbers; ++n)
      poses_[i].numbers[n] = std::lerp(before_[i].numbers[n], poses_[i].numbers[n], share);
    poses_[i].putOn(*parts_[i]);
  }
}
