/*
 * Draws a picture over a box, whole or in nine slices.
 */
#include "engine/ui/Skin.h"

Skin::Skin(std::string_view name, Rect caps) : caps(caps) {
  if (!name.empty()) picture = pictures().get(name);
}

void Skin::draw(Canvas& canvas, Rect box, std::string_view blank) {
  if (!picture || box.empty()) return;
  if (picture->standIn) {  // made to measure, not stretched
    const std::string name(blank.empty() ? picture->name : blank);
    // The result is kept in the skin, so drawing again with the same name and size needs no new
    // lookup.
    if (picture->name != name || picture->size != box.size())
      picture = pictures().get(name, box.size());
  }
  if (caps.empty() || picture->standIn)
    canvas.picture(*picture, box);
  else
    canvas.nineSlice(*picture, box, caps);
}
