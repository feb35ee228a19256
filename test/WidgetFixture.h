// Fixture with a scene and simulated touches.
#pragma once

#include "engine/core/Text.h"
#include "engine/ui/Widgets.h"
#include "test/SceneFixture.h"

class WidgetFixture : public SceneFixture {
 protected:
  void touchDown(Vec2 position, int finger = 0) { director().touchDown(finger, pixel(position)); }
  void touchMove(Vec2 to, int finger = 0) { director().touchMove(finger, pixel(to)); }
  void touchUp(Vec2 position, int finger = 0) { director().touchUp(finger, pixel(position)); }
  void tap(Vec2 position) {
    advanceClocks(0.4);  // so that it doesn't count as the second tap of a double tap
    touchDown(position);
    touchUp(position);
  }
  // Drags at a constant speed. The finger can stop before it is lifted.
  void drag(Vec2 from, Vec2 offset, bool stopsBeforeLifting = true) {
    touchDown(from);
    for (int i = 1; i <= 5; ++i) {
      touchMove(from + offset * (float(i) / 5));
      step(1, 0.02);
    }
    if (stopsBeforeLifting) step(10);
    touchUp(from + offset);
  }
  // Runs long enough for all scrolling to end.
  void finishScrolling() { step(50); }

  template <class T>
  T& add(Ref<T> node, Rect box, Node* parent = nullptr) {
    node->setAnchorPoint({});
    node->setPosition(box.x, box.y);
    node->setContentSize(box.size());
    return (parent ? *parent : *scene).addChild(node);
  }
  static Ref<Node> makeNode(float width, float height, std::string_view name = {}) {
    auto node = make<Node>();
    node->setContentSize({width, height});
    node->setName(name);
    return node;
  }

 private:
  static Vec2 pixel(Vec2 point) { return {point.x, 720 - point.y}; }
};
