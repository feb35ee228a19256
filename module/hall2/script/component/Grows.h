// What the player owns, wherever it is shown: the label follows the store.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

class Label;

std::string allDigits(int64_t count);  // all its digits

void bindCount(Label& label, int growId, std::function<std::string(int64_t)> words = allDigits);
