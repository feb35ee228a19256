// Shows in a label how many of an item the player owns, and keeps the label up to date.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

class Label;

std::string fullCountText(int64_t count);  // without a unit such as 万

void bindCount(Label& label, int growId,
               std::function<std::string(int64_t)> format = fullCountText);
