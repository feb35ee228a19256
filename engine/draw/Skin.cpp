#include "engine/draw/Skin.h"

Skin::Skin(std::string_view name, Rect caps) : caps(caps) {
  if (!name.empty()) picture = pictures().get(name);
}

void Skin::fitPlaceholder(Size size, std::string_view blank) {
  if (!picture || !picture->isPlaceholder || size.empty()) return;
  const std::string name(blank.empty() ? picture->name : blank);
  if (picture->name != name || picture->size != size) picture = pictures().get(name, size);
}

void Skin::draw(Canvas& canvas, Rect box, std::string_view blank) {
  if (!picture || box.empty()) return;
  fitPlaceholder(box.size(), blank);
  if (caps == Rect{} || picture->isPlaceholder)
    canvas.drawPicture(*picture, box);
  else
    canvas.drawNineSlice(*picture, box, caps);
}
