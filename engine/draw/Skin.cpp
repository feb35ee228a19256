/*
 * Draws a picture into a box, either stretched as a whole or in nine slices.
 */
#include "engine/draw/Skin.h"

Skin::Skin(std::string_view name, Rect stretchedArea) : stretchedArea(stretchedArea) {
  if (!name.empty()) picture = pictures().get(name);
}

void Skin::fitPlaceholder(Size size, std::string_view textlessPlaceholderName) {
  if (!picture || !picture->isPlaceholder || size.empty()) return;
  const std::string name(textlessPlaceholderName.empty() ? picture->name : textlessPlaceholderName);
  // Skips the lookup while name and size already match.
  if (picture->name != name || picture->size != size) picture = pictures().get(name, size);
}

void Skin::draw(Canvas& canvas, Rect box, std::string_view textlessPlaceholderName) {
  if (!picture || box.empty()) return;
  // Must come before the choice below, since it can exchange the picture.
  fitPlaceholder(box.size(), textlessPlaceholderName);
  if (stretchedArea == Rect{} || picture->isPlaceholder)
    canvas.drawPicture(*picture, box);
  else
    canvas.drawNineSlice(*picture, box, stretchedArea);
}
