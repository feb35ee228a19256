// A row of won items, which appear one after the other with a burst. Used for bosses, new levels
// and bounties.
#pragma once

#include <vector>

#include "engine/core/Value.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"

// The x of each item, relative to the middle. If there are many items, they are closer together.
std::vector<float> goodsPlaces(size_t count);
std::vector<float> goodsPlaces(size_t count, float step);

Ref<Sprite> goodsIcon(int growId, float size);
Ref<Label> goodsLabel(const std::string& text, float size);

class GoodsRow : public Node {
 public:
  GoodsRow(const Value& items, const std::vector<float>& places, double firstDelay,
           double interval);

 private:
  void show(const Value& item, float x);
};
