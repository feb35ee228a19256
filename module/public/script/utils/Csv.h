// Reads CSV tables. The first line is ignored. Then follow the types of the columns, their names,
// and one record per line. Types are int, double, string (without blanks around it) and json. With
// any other type, the text isn't changed.
#pragma once

#include <string>

#include "engine/core/Value.h"

// Returns a list of records. A line with wrong quotation marks is skipped and logged.
Value loadcsv(const std::string& path);
