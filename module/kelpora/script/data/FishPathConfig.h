// The ways that fish swim. They stand in kelporaconfig/KvorPath.json by their number:
//   "7": {"seg": [
//     {"t": 6, "point": [{"x": -150, "y": 300}, {"x": 640, "y": 500}]},
//     {"point": [{"x": 640, "y": 500, "t": 0}, {"x": 900, "y": 640},
//                {"x": 1100, "y": 300, "t": 4}, …]},
//     {"t": 8, "cir": true, "cnt": 1, "orl": true, "point": [center, from, to]}
//   ], "endSpeed": 80}
// A line, in 6 s; a curve to each third point; a whole turn and on to its end, orl with the clock.
#pragma once

#include <map>
#include <vector>

#include "engine/core/PathPoint.h"
#include "engine/core/Value.h"

class FishPath {
 public:
  explicit FishPath(const Value& record = {});

  // So many seconds after the start. Behind the end it goes straight on.
  PathPoint at(double seconds) const;
  Vec2 start() const { return at(0).position; }
  double duration() const { return pieces_.empty() ? 0 : pieces_.back().ends; }

 private:
  struct Piece {
    enum Kind { Line, Curve, Circle } kind;
    Vec2 points[3];
    int turns = 0;
    bool clockwise = false;
    double begins = 0, ends = 0;

    PathPoint at(double seconds) const;
  };
  void add(Piece piece, double seconds);

  std::vector<Piece> pieces_;
  float endSpeed_ = 100;
};

class FishPathConfig {
 public:
  FishPathConfig();
  bool has(int id) const { return pathes_.contains(id); }
  const FishPath& getPath(int id) const;  // way 0 for a number that has none

 private:
  std::map<int, FishPath> pathes_;
};
