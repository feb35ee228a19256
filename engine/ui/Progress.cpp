#include "engine/ui/Progress.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Text.h"

namespace {

class ProgressTo : public Interval {
 public:
  ProgressTo(double seconds, float endPercent) : Interval(seconds), endPercent_(endPercent) {}

  void saveStartValues(Node& target) override {
    startPercent_ = dynamic_cast<Progress&>(target).getPercent();
  }
  void apply(Node& target, float progress) override {
    dynamic_cast<Progress&>(target).setPercent(std::lerp(startPercent_, endPercent_, progress));
  }

 private:
  float startPercent_ = 0, endPercent_;
};

}  // namespace

Ref<Interval> progressTo(double seconds, float percent) {
  return make<ProgressTo>(seconds, percent);
}

Progress::Progress(std::string_view picture) {
  setAnchorPoint({0.5f, 0.5f});
  setPicture(picture);
}

void Progress::setPicture(std::string_view name) {
  skin_ = {name, skin_.stretchedArea};
  if (getContentSize().empty()) setContentSize(skin_.size());
}

void Progress::setPercent(float percent) {
  percent_ = percent > 0 ? std::min(percent, 100.f) : 0;  // also for 0 / 0, which is not a number
}

std::string Progress::describeSelf() const { return textf("%.0f%%", percent_); }

void LoadingBar::draw(Canvas& canvas) {
  const Rect box = boxOf(*this);
  const float fraction = getPercent() / 100;
  auto filledBox = box;
  (startSide_ == StartSide::Bottom || startSide_ == StartSide::Top ? filledBox.height
                                                                   : filledBox.width) *= fraction;
  if (startSide_ == StartSide::Right) filledBox.x = box.width - filledBox.width;
  if (startSide_ == StartSide::Top) filledBox.y = box.height - filledBox.height;
  if (fraction < 1) canvas.pushClip(filledBox);
  skin_.draw(canvas, box);
  if (fraction < 1) canvas.popClip();
}

// A triangle fan around the centre: the top, each corner that has been passed, and the current
// angle.
void RadialProgress::draw(Canvas& canvas) {
  if (getPercent() <= 0 || !skin_ || getContentSize().empty()) return;
  if (getPercent() >= 100) return skin_.draw(canvas, boxOf(*this));

  const auto& picture = *skin_.picture;
  const Vec2 stretch{getContentSize().width / picture.size.width,
                     getContentSize().height / picture.size.height};
  const Size textureSize = picture.texture->size();
  const Rect region = picture.region;
  const float fullTurn = 2 * std::numbers::pi_v<float>, endAngle = getPercent() / 100 * fullTurn;

  // From -1 to 1 over the picture's region, y up.
  auto vertexAt = [&](Vec2 positionInRegion) {
    const Vec2 fraction{(positionInRegion.x + 1) / 2, (positionInRegion.y + 1) / 2};
    return Vertex{{(picture.offset.x + fraction.x * region.width) * stretch.x,
                   (picture.offset.y + fraction.y * region.height) * stretch.y},
                  {},
                  {(region.x + fraction.x * region.width) / textureSize.width,
                   (region.y + (1 - fraction.y) * region.height) / textureSize.height}};
  };
  auto edgePoint = [&](float angle) {
    const Vec2 direction{std::sin(angle), std::cos(angle)};
    return direction / std::max(std::abs(direction.x), std::abs(direction.y));
  };

  std::vector<Vertex> vertices{vertexAt({0, 0}), vertexAt({0, 1})};
  for (float cornerAngle = fullTurn / 8; cornerAngle < endAngle; cornerAngle += fullTurn / 4)
    vertices.push_back(vertexAt(edgePoint(cornerAngle)));
  vertices.push_back(vertexAt(edgePoint(endAngle)));
  std::vector<int> indices;
  for (int i = 2; i < int(vertices.size()); ++i) indices.insert(indices.end(), {0, i - 1, i});
  canvas.drawTriangles(picture.texture.get(), vertices, indices);
}

Ref<Node> LoadingBar::copySelf() const { return make<LoadingBar>(*this); }

Ref<Node> RadialProgress::copySelf() const { return make<RadialProgress>(*this); }
