// Skeletal animation: a figure (also called armature) of parts that play named animations. All
// skeletons with the same name share their data. If the file or an animation is missing, a
// placeholder plays instead and sends the same events.
#pragma once

#include <map>

#include "engine/layout/SkeletonData.h"

class Skeleton : public Node {
 public:
  explicit Skeleton(std::string_view name);

  // AsInFile loops if the file says so. After Once the last pose stays.
  enum class Play { AsInFile, Once, Loop };
  // Plays an animation; "" is the first one. 'startFraction' is where it starts, from 0 to 1: give
  // each fish of a school another value, so that they don't move in step. Animations on several
  // tracks are combined. On the same track the new animation replaces the old one, which then sends
  // no more events.
  void play(std::string_view animationName = {}, Play mode = Play::AsInFile, int track = 0,
            double startFraction = 0);
  // How long one animation blends into the next.
  void setBlendSeconds(double seconds) { blendSeconds_ = seconds; }
  void setSpeed(float factor) { speedFactor_ = factor; }
  void setPaused(bool isPaused) { isPaused_ = isPaused; }

  // Sets the listener for an event, instead of the previous one. It gets the animation's name, or
  // for Custom the name that the artist gave the event. An animation that loops sends Complete each
  // time, but never End.
  enum class Event { Start, Complete, End, Custom };
  void on(Event event, std::function<void(const std::string& name)> listener);

  // Returns a part, for example to attach a node to it. If it doesn't exist, returns the root part.
  Node& part(std::string_view name);

  std::string describeSelf() const override { return data_->name; }

 protected:
  void onEnter() override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  struct Playback {
    const SkeletonAnimation* animation;
    bool loops;
    uint64_t id;                // distinguishes it from an animation that replaces it
    uint64_t startFrameNumber;  // the frame in which it began; its time starts with the next frame
    double time = 0;
    size_t nextCustomEventIndex = 0;
    bool hasStarted = false, hasEnded = false;
  };

  void setRoot(Ref<Node> root);
  void update(double seconds);
  void advance(Playback& playback, double seconds);
  bool callListenerAndCheckPlaying(const Playback& playback, Event event, const std::string& name);
  void applyPoses();

  Ref<SkeletonData> data_;
  Ref<Node> root_;
  std::vector<Ref<Node>> parts_;  // in the order of SkeletonData::partNames
  std::vector<Pose> poses_, blendStartPoses_;
  std::map<int, Playback> playbackByTrack_;
  std::array<std::function<void(const std::string&)>, 4> listeners_;  // by event
  double blendSeconds_ = 0, secondsSincePlay_ = 0;
  float speedFactor_ = 1;
  bool isPaused_ = false;
};
