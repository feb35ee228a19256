// An offer that the player has bought closes, and nothing follows it: neither the next offer nor
// the shop that it had taken the place of.
#pragma once

#include <cstdint>

class ViewBase;
struct Row;

void endWhenBought(ViewBase& offer, int goodsGroup);

// From a window of the members to the shop, which may lie behind it.
void leadToShop(ViewBase& view);

// The corner of what the server recommends: 1 to 4, other marks show none.
void showMark(const Row& row, int64_t mark);
