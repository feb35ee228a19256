// For whoever looks for a fault on a device: the log in a file, one for each day, and every message
// sent and received. Both are off until the file VQLogConfig.txt (on the device's external storage
// or in the search paths) or the settings "log_output" and "log_write_file" ask for them.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Value.h"

struct VQLog {
  static void init();  // reads the switches and begins the day's file anew

  static void printNetMsg(std::string_view tag, int msgId, const Value& record);  // "REQ" or "ACK"
};

// One line for a log in which passwords, codes, tokens and whatever tells who a player is appear as
// "***", and raw bytes by their number. No record of a message goes into a log in another way.
std::string masked(const Value& value);
