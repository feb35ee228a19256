// The paths of fish, kelporaconfig/KvorPath.json. Each path has a number and consists of segments:
//   "7": {"seg": [
//     {"t": 6, "point": [{"x": -150, "y": 300}, {"x": 640, "y": 500}]},
//     {"point": [{"x": 640, "y": 500, "t": 0}, {"x": 900, "y": 640},
//                {"x": 1100, "y": 300, "t": 4}, …]},
//     {"t": 8, "cir": true, "cnt": 1, "orl": true, "point": [center, from, to]}
//   ], "endSpeed": 80}
// The first segment is a line, which takes 6 s. The second one is a series of curves: each second
// point is the control point of a quadratic Bezier curve. "t" is the time at its ends. The third
// one is a circle: "cnt" whole turns and then on to the end, clockwise if "orl" is true. After the
// last segment the fish swims straight on with "endSpeed" points per second.
#pragma once

#include <map>
#include <vector>

#include "engine/core/PathPoint.h"
#include "engine/core/Value.h"

class FishPath {
 public:
  explicit FishPath(const Value& record = {});

  // The position this many seconds after the start.
  PathPoint pointAt(double seconds) const;
  Vec2 startPosition() const { return pointAt(0).position; }
  double duration() const { return pieces_.empty() ? 0 : pieces_.back().endsAt; }

 private:
  // A line or a circle, or one curve of a segment.
  struct Piece {
    enum Kind { Line, Curve, Circle } kind;
    Vec2 points[3];  // line: from, to; curve: from, control point, to; circle: center, from, to
    int turns = 0;
    bool isClockwise = false;
    double startsAt = 0, endsAt = 0;  // s after the start of the path

    PathPoint pointAt(double seconds) const;
  };
  void addPiece(Piece piece, double durationSeconds);

  std::vector<Piece> pieces_;
  float endSpeed_ = 100;
};

class FishPathConfig {
 public:
  FishPathConfig();
  bool has(int id) const { return paths_.contains(id); }
  const FishPath& getPath(int id) const;  // path 0 if there is none with this number

 private:
  std::map<int, FishPath> paths_;
};
