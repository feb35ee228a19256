// A row of won items, which appear one after the other with a burst. Used for bosses, new levels
// and bounties.
#pragma once

#include <vector>

#include "engine/core/Value.h"
#include "engine/node/Label.h"
#include "engine/node/Sprite.h"

// The x of each item, relative to the middle. If there are many items, they are closer together.
std::vector<float> itemOffsetsX(size_t count);
std::vector<float> itemOffsetsX(size_t count, float itemDistance);

Ref<Sprite> itemSprite(int growId, float size);
Ref<Label> wonItemLabel(const std::string& text, float fontSize);

class GoodsRow : public Node {
 public:
  GoodsRow(const Value& items, const std::vector<float>& offsetsX, double firstDelay,
           double intervalSeconds);

 private:
  void addItem(const Value& item, float x);
};
