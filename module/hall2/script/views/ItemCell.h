// How an item looks wherever the player meets one. Items are {growId, value}, or {img, value} with
// a picture of their own.
#pragma once

#include <string>

#include "engine/core/Value.h"
#include "engine/scene/Node.h"

// Fills what the cell has of Image_icon, Text_name and Text_count.
void fillItem(Node& cell, const Value& item);

std::string itemPicture(int64_t growId);  // "" for what is in no table
// x5; for what lasts a time only 3天 or 永久.
std::string itemCount(int64_t growId, int64_t count);
