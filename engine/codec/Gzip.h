// Compresses and decompresses data in the gzip format.
#pragma once

#include <optional>
#include <string>
#include <string_view>

std::string gzip(std::string_view bytes);
// Nothing if it is incomplete or damaged.
std::optional<std::string> gunzip(std::string_view bytes);
