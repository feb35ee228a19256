// Fixture with a scene and simulated touches.
#pragma once

#include "engine/core/Text.h"
#include "engine/ui/Widgets.h"
#include "test/SceneFixture.h"

class WidgetFixture : public SceneFixture {
 protected:
  void down(Vec2 position, int finger = 0) { director().touchDown(finger, pixel(position)); }
  void move(Vec2 to, int finger = 0) { director().touchMove(finger, pixel(to)); }
  void up(Vec2 position, int finger = 0) { director().touchUp(finger, pixel(position)); }
  void tap(Vec2 position) {
    down(position);
    up(position);
  }
  // Drags at a constant speed. If "rests" is true, the finger stops before it is lifted.
  void drag(Vec2 from, Vec2 by, bool stops = true) {
    down(from);
    for (int i = 1; i <= 5; ++i) {
      move(from + by * (float(i) / 5));
      step(1, 0.02);
    }
    if (stops) step(10);
    up(from + by);
  }
  void settle() { step(50); }

  template <class T>
  T& add(Ref<T> node, Rect box, Node* parent = nullptr) {
    node->setAnchorPoint({});
    node->setPosition(box.x, box.y);
    node->setContentSize(box.size());
    return (parent ? *parent : *scene).addChild(node);
  }
  static Ref<Node> sized(float width, float height, std::string_view name = {}) {
    auto node = make<Node>();
    node->setContentSize({width, height});
    node->setName(name);
    return node;
  }

 private:
  static Vec2 pixel(Vec2 point) { return {point.x, 720 - point.y}; }
};
