// How an item looks wherever the player meets one; a tap on its picture tells more about it. Items
// are {growId, value}, or {img, value} with a picture of their own.
//   fillPanel("Panel_items", "Panel_item", items, [](Row row, const Value& item) {
//     showItem(row.node, item);
//   });
#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Value.h"

class Node;
class Sprite;

// Fills what the cell has of a picture, a name and a count, by the names that layouts give them.
void showItem(Node& cell, const Value& item);
// A picture alone, within the size that the layout gives it.
void showItemIcon(Sprite& icon, int growId);
void showItemView(int growId);  // what a tap opens

std::string itemIcon(int growId);  // "" for what is in no table
// x5, x1.2万; for what lasts a time 3天 or 永久. Skills that last days may be free: 3天免费.
std::string itemAmount(int growId, int64_t count, bool free = false);
// The same after the name: 冰冻(3天), 金币x500.
std::string itemText(int growId, int64_t count, bool free = false);
