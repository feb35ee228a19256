// Won goods side by side, each bursting out after the one before it. A boss leaves such a row, and
// so do a new level and a bounty.
#pragma once

#include <vector>

#include "engine/core/Value.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"

// How far from the middle each stands. More than a row is made for stand closer.
std::vector<float> goodsPlaces(size_t count);
std::vector<float> goodsPlaces(size_t count, float step);

Ref<Sprite> goodsIcon(int growId, float size);
Ref<Label> goodsLabel(const std::string& text, float size);

class GoodsRow : public Node {
 public:
  GoodsRow(const Value& items, const std::vector<float>& places, double first, double each);

 private:
  void show(const Value& item, float x);
};
