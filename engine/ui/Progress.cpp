#include "engine/ui/Progress.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Text.h"

Progress::Progress(std::string_view picture) {
  setAnchorPoint({0.5f, 0.5f});
  setPicture(picture);
}

void Progress::setPicture(std::string_view name) {
  skin_ = {name, skin_.caps};
  if (getContentSize().empty()) setContentSize(skin_.size());
}

void Progress::setPercent(float percent) {
  percent_ = percent > 0 ? std::min(percent, 100.f) : 0;  // also for 0 / 0, which is not a number
}

std::string Progress::describeSelf() const { return textf("%.0f%%", percent_); }

void LoadingBar::draw(Canvas& canvas) {
  const Rect box = boxOf(*this);
  const float part = getPercent() / 100;
  auto filled = box;
  (from_ == From::Bottom || from_ == From::Top ? filled.height : filled.width) *= part;
  if (from_ == From::Right) filled.x = box.width - filled.width;
  if (from_ == From::Top) filled.y = box.height - filled.height;
  if (part < 1) canvas.pushClip(filled);
  skin_.draw(canvas, box);
  if (part < 1) canvas.popClip();
}

// A triangle fan around the centre: the top, each corner that has been passed, and the current
// angle.
void RadialProgress::draw(Canvas& canvas) {
  if (getPercent() <= 0 || !skin_ || getContentSize().empty()) return;
  if (getPercent() >= 100) return skin_.draw(canvas, boxOf(*this));

  const auto& picture = *skin_.picture;
  const Vec2 stretch{getContentSize().width / picture.size.width,
                     getContentSize().height / picture.size.height};
  const Size sheet = picture.texture->size();
  const Rect region = picture.region;
  const float whole = 2 * std::numbers::pi_v<float>, end = getPercent() / 100 * whole;

  // From -1 to 1 over the picture's region, y up.
  auto vertex = [&](Vec2 at) {
    const Vec2 part{(at.x + 1) / 2, (at.y + 1) / 2};
    return Vertex{{(picture.offset.x + part.x * region.width) * stretch.x,
                   (picture.offset.y + part.y * region.height) * stretch.y},
                  {},
                  {(region.x + part.x * region.width) / sheet.width,
                   (region.y + (1 - part.y) * region.height) / sheet.height}};
  };
  auto onEdge = [&](float angle) {
    const Vec2 hand{std::sin(angle), std::cos(angle)};
    return hand / std::max(std::abs(hand.x), std::abs(hand.y));
  };

  std::vector<Vertex> fan{vertex({0, 0}), vertex({0, 1})};
  for (float corner = whole / 8; corner < end; corner += whole / 4)
    fan.push_back(vertex(onEdge(corner)));
  fan.push_back(vertex(onEdge(end)));
  std::vector<int> triangles;
  for (int i = 2; i < int(fan.size()); ++i) triangles.insert(triangles.end(), {0, i - 1, i});
  canvas.triangles(picture.texture.get(), fan, triangles);
}

Ref<Node> LoadingBar::copySelf() const { return make<LoadingBar>(*this); }

Ref<Node> RadialProgress::copySelf() const { return make<RadialProgress>(*this); }
