// The tables that the lobby keeps as text: a free line, the types of the columns, their names, and
// then a record a line. Types are int, double, string and json; others leave the text as it is.
#pragma once

#include <string>

#include "engine/core/Value.h"

// A list of records. A line that is badly quoted is left out and logged.
Value loadcsv(const std::string& path);
