#include "module/kelpora/script/data/FishPathConfig.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "module/kelpora/script/utils/TableRows.h"

namespace {

Vec2 pointOf(const Value& point) {
  return {float(point["x"].toDouble()), float(point["y"].toDouble())};
}

}  // namespace

FishPath::FishPath(const Value& record) : endSpeed_(float(record["endSpeed"].toDouble(100))) {
  for (const Value& segment : record["seg"]) {
    const Value& points = segment["point"];
    const double seconds = segment["t"].toDouble();
    if (segment["cir"].toBool()) {
      add({.kind = Piece::Circle,
           .points = {pointOf(points[0]), pointOf(points[1]), pointOf(points[2])},
           .turns = int(segment["cnt"].toInt()),
           .clockwise = segment["orl"].toBool()},
          seconds);
    } else if (points.size() == 2) {
      add({.kind = Piece::Line, .points = {pointOf(points[0]), pointOf(points[1])}}, seconds);
    } else {
      for (size_t i = 0; i + 2 < points.size(); i += 2)
        add({.kind = Piece::Curve,
             .points = {pointOf(points[i]), pointOf(points[i + 1]), pointOf(points[i + 2])}},
            points[i + 2]["t"].toDouble() - points[i]["t"].toDouble());
    }
  }
}

void FishPath::add(Piece piece, double seconds) {
  piece.begins = duration();
  piece.ends = piece.begins + std::max(seconds, 0.0);
  pieces_.push_back(piece);
}

PathPoint FishPath::Piece::at(double seconds) const {
  const float part =
      ends > begins ? float(std::clamp((seconds - begins) / (ends - begins), 0.0, 1.0)) : 1;
  switch (kind) {
    case Line:
      return travelLine(points[0], points[1], part);
    case Curve:
      return travelCurve(points[0], points[1], points[2], part);
    default:
      return travelCircle(points[0], points[1], points[2], turns, clockwise, part);
  }
}

PathPoint FishPath::at(double seconds) const {
  if (pieces_.empty()) return {{float(seconds) * endSpeed_, 0}, 0};
  const auto piece = std::ranges::upper_bound(pieces_, seconds, {}, &Piece::ends);
  if (piece != pieces_.end()) return piece->at(seconds);
  PathPoint travel = pieces_.back().at(seconds);
  travel.position += Vec2::fromAngle(travel.heading) * (endSpeed_ * float(seconds - duration()));
  return travel;
}

FishPathConfig::FishPathConfig() {
  const Value table = readTable("KvorPath");
  for (const auto& [id, record] : table.fields())
    pathes_.emplace(int(toNumber(id)), FishPath(record));
}

const FishPath& FishPathConfig::getPath(int id) const {
  static const FishPath kStraight;
  const auto found = pathes_.contains(id) ? pathes_.find(id) : pathes_.find(0);
  return found == pathes_.end() ? kStraight : found->second;
}
