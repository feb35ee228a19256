// The gzip format.
#pragma once

#include <optional>
#include <string>
#include <string_view>

std::string gzip(std::string_view bytes);
std::optional<std::string> gunzip(std::string_view bytes);  // nothing when it is not whole
