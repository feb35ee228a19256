// A picture that fills the box of a widget. With caps its edges keep their shape.
#pragma once

#include <string_view>

#include "engine/draw/Canvas.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Node.h"

struct Skin {
  Ref<Picture> picture;
  Rect caps;  // the part that stretches, in points from the lower left; empty: all of it

  Skin() = default;
  Skin(std::string_view name, Rect caps = {});  // "" is no picture

  explicit operator bool() const { return bool(picture); }
  Size size() const { return picture ? picture->size : Size{}; }
  // When something is written over it, a stand-in must not write its own name: it becomes the blank
  // one.
  void draw(Canvas& canvas, Rect box, std::string_view blank = {});
};

// A node's own box, in its own coordinates.
inline Rect boxOf(const Node& node) {
  return {0, 0, node.getContentSize().width, node.getContentSize().height};
}
