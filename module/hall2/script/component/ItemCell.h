// How an item looks wherever the player meets one; a tap on its picture tells more about it. Items
// are {growId, value}, or {img, value} with a picture of their own.
//   fillPanel("Panel_items", "Panel_item", items, showItem);
#pragma once

#include <cstdint>
#include <string>

#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"

class Sprite;

// Fills what the row has of Image_icon, Text_name and Text_count. The count may be written in
// another way: showItem(row, item, kFull).
struct ItemFill {
  void operator()(const Row& row, const Value& item, const AmountStyle& count = kAward) const;
};
inline constexpr ItemFill showItem{};

// For a row that is tapped itself: its picture leaves the tap to it.
Value withoutTap(Value item);

// A look at what the next level brings: the backpack lists it, no table has it.
inline constexpr int kLevelGift = 123456789;

// A picture alone, within the size that the layout gives it.
void showItemIcon(Sprite& icon, int growId);
void showItemView(int growId);  // what a tap opens

std::string itemIcon(int growId);  // "" for what is in no table
std::string itemName(int growId);  // the same
// x5, x1.2万; for what lasts a time 3天 or 永久.
std::string itemAmount(int growId, int64_t count, const AmountStyle& style = kAward);
// The same after the name: 冰冻(3天), 金币x500.
std::string itemText(int growId, int64_t count, const AmountStyle& style = kAward);
