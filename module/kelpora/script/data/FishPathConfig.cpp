/*
 * Turns path records into timed pieces and finds the position and heading of a fish at any second.
 * FishPath appends the pieces in the order of the record, each starting where the previous one
 * ends in time. pointAt looks up the piece for a time and lets it interpolate. FishPathConfig
 * reads all paths once and hands out references to them.
 */
#include "module/kelpora/script/data/FishPathConfig.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "module/kelpora/script/data/TableRows.h"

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
      addPiece({.kind = Piece::Circle,
                .points = {pointOf(points[0]), pointOf(points[1]), pointOf(points[2])},
                .turns = int(segment["cnt"].toInt()),
                .isClockwise = segment["orl"].toBool()},
               seconds);
    } else if (points.size() == 2) {
      addPiece({.kind = Piece::Line, .points = {pointOf(points[0]), pointOf(points[1])}}, seconds);
    } else {
      // Neighboring curves share a point: five points give the curves 0-1-2 and 2-3-4. A last
      // point without a partner is ignored, and fewer than three points give no curve.
      for (size_t i = 0; i + 2 < points.size(); i += 2)
        addPiece({.kind = Piece::Curve,
                  .points = {pointOf(points[i]), pointOf(points[i + 1]), pointOf(points[i + 2])}},
                 points[i + 2]["t"].toDouble() - points[i]["t"].toDouble());
    }
  }
}

void FishPath::addPiece(Piece piece, double durationSeconds) {
  piece.startsAt = duration();
  // A negative duration counts as 0, so the end times never decrease. The binary search in
  // FishPath::pointAt needs this order.
  piece.endsAt = piece.startsAt + std::max(durationSeconds, 0.0);
  pieces_.push_back(piece);
}

PathPoint FishPath::Piece::pointAt(double seconds) const {
  // The part of the piece that has passed, from 0 to 1. A piece without duration is at its end at
  // once, which also avoids a division by zero.
  const float fraction =
      endsAt > startsAt ? float(std::clamp((seconds - startsAt) / (endsAt - startsAt), 0.0, 1.0))
                        : 1;
  switch (kind) {
    case Line:
      return pointOnLine(points[0], points[1], fraction);
    case Curve:
      return pointOnCurve(points[0], points[1], points[2], fraction);
    default:
      return pointOnCircle(points[0], points[1], points[2], turns, isClockwise, fraction);
  }
}

PathPoint FishPath::pointAt(double seconds) const {
  if (pieces_.empty()) return {{float(seconds) * endSpeed_, 0}, 0};
  // Finds the first piece that ends after `seconds`. At the exact border between two pieces, the
  // later one is used.
  const auto piece = std::ranges::upper_bound(pieces_, seconds, {}, &Piece::endsAt);
  if (piece != pieces_.end()) return piece->pointAt(seconds);
  PathPoint point = pieces_.back().pointAt(seconds);
  // The last piece stops at its end, and the rest is added along its final heading: with a
  // duration of 14 s and an end speed of 80, the fish is 160 points further at 16 s.
  point.position += Vec2::fromAngle(point.heading) * (endSpeed_ * float(seconds - duration()));
  return point;
}

FishPathConfig::FishPathConfig() {
  const Value table = readTable("KvorPath");
  for (const auto& [id, record] : table.fields())
    paths_.emplace(int(toNumber(id)), FishPath(record));
}

const FishPath& FishPathConfig::getPath(int id) const {
  static const FishPath kStraightPath;
  const auto found = paths_.contains(id) ? paths_.find(id) : paths_.find(0);
  return found == paths_.end() ? kStraightPath : found->second;
}
