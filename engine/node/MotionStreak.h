// A trail that follows a moving node and fades. Move the MotionStreak together with that node.
#pragma once

#include <deque>

#include "engine/draw/Canvas.h"
#include "engine/draw/Picture.h"
#include "engine/node/Node.h"

class MotionStreak : public Node {
 public:
  // The picture is stretched along the trail. A new segment begins each time the node has moved by
  // the distance `segmentLength`.
  MotionStreak(std::string_view pictureName, float width, double fadeSeconds,
               float segmentLength = 10);
  void setBlend(Blend blend) { blend_ = blend; }

 protected:
  void onEnter() override;
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override { return make<MotionStreak>(*this); }

 private:
  struct TrailPoint {
    Vec2 position;  // in the parent's coordinates
    double age = 0;
  };
  void update(double seconds);

  Ref<Picture> picture_;
  float width_, segmentLength_;
  double fadeSeconds_;
  Blend blend_ = Blend::Normal;
  std::deque<TrailPoint> trail_;  // the newest first
};
