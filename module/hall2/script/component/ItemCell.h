// Shows an item: its picture, name and count. A tap on the picture opens a description. An item is
// {growId, value}, or {img, value} if it has its own picture.
//   fillPanel("Panel_items", "Panel_item", items, showItem);
#pragma once

#include <cstdint>
#include <string>

#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"

class Sprite;

// Fills Image_icon, Text_name and Text_count, if the row has them. Pass a style to format the count
// differently: showItem(row, item, kFullAmountStyle).
struct ShowItemFunction {
  void operator()(const Row& row, const Value& item,
                  const AmountStyle& style = kAwardAmountStyle) const;
};
inline constexpr ShowItemFunction showItem{};

// For a row that handles taps itself: the picture of this item opens no description.
Value withUntappablePicture(Value item);

// The id of a preview of the next level's gift. The backpack lists it, but it is in no table.
inline constexpr int kLevelGiftId = 123456789;

// Shows only the picture, scaled to the size that the sprite has in the layout. A tap on it opens
// the description.
void showItemIcon(Sprite& icon, int growId);
void showItemView(int growId);  // opens the description

std::string itemIconPath(int growId);  // the picture's path, or "" for an unknown item
std::string itemName(int growId);      // or "" for an unknown item
// x5 or x1.2万; for timed items 3天 (days) or 永久 (permanent).
std::string itemAmountText(int growId, int64_t count, const AmountStyle& style = kAwardAmountStyle);
// The name and the amount: 冰冻(3天), 金币x500.
std::string itemText(int growId, int64_t count, const AmountStyle& style = kAwardAmountStyle);
