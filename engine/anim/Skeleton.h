// A figure of parts that moves: what the artists call a skeletal animation or an armature. Its
// pictures and movements are shared by all skeletons of one name; what is not there plays as a
// stand-in, and tells the same events.
#pragma once

#include <map>

#include "engine/anim/SkeletonData.h"

class Skeleton : public Node {
 public:
  explicit Skeleton(std::string_view name);

  // The last picture of a movement that has played once stays. "" is the first movement. Tracks add
  // up; on one track the newer movement replaces the older, of which no more is heard.
  enum class Play { AsMade, Once, Loop };
  // From: how far into the movement it begins, 0 to 1, so that a school does not beat as one.
  void play(std::string_view movement = {}, Play how = Play::AsMade, int track = 0,
            double from = 0);
  void setMix(double seconds) { mix_ = seconds; }  // how long one movement glides into the next
  void setSpeed(float factor) { speed_ = factor; }
  void setPaused(bool paused) { paused_ = paused; }

  // A listener replaces the one before. It hears the name of the movement, or that of the event
  // which the artist put in. A movement that is repeated completes each time, and never ends.
  enum class Event { Start, Complete, End, Custom };
  void on(Event event, std::function<void(const std::string& name)> listener);

  // To fasten something to it. A stand-in has only itself.
  Node& part(std::string_view name);

  std::string describeSelf() const override { return data_->name; }

 protected:
  void onEnter() override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  struct Playing {
    const Movement* movement;
    bool loops;
    uint64_t number;  // tells it from what replaces it
    uint64_t since;   // the frame it began in; that frame's time was before it
    double time = 0;
    size_t cue = 0;  // the next one
    bool begun = false, ended = false;
  };

  void takeFigure(Ref<Node> figure);
  void update(double seconds);
  void advance(Playing& playing, double seconds);
  bool tell(const Playing& playing, Event event, const std::string& name);
  void pose();

  Ref<SkeletonData> data_;
  Ref<Node> figure_;
  std::vector<Ref<Node>> parts_;  // as in the data
  std::vector<Pose> poses_, before_;
  std::map<int, Playing> tracks_;
  std::array<std::function<void(const std::string&)>, 4> listeners_;  // by event
  double mix_ = 0, mixed_ = 0;
  float speed_ = 1;
  bool paused_ = false;
};
