// Detailed logs to find faults on a device: a log file for each day, and all messages that are sent
// and received. Both are off by default. To switch them on, set both "log_output" and
// "log_write_file" in the settings, or create the file VQLogConfig.txt (on the external storage of
// the device or in the search paths). If this file isn't empty, the settings are ignored. Each of
// its lines, also the last one, ends with a comma and "\n":
//   #SaveToFile#,   writes the messages to the log file
//   #OpenLog#,      together with #SaveToFile#: writes all other logs to the same file
//   #MsgOn#,        without #SaveToFile#: writes the messages to the console
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Value.h"

struct VQLog {
  static void init();  // reads these switches, and starts a new file for the day

  // The direction is "REQ" for a sent message and "ACK" for a received one.
  static void printNetMsg(std::string_view direction, int msgId, const Value& record);
};

// Returns a record as a line for a log. Passwords, codes, tokens and personal data are replaced by
// "***", and binary data by its size. Always use this function to log a message.
std::string maskedText(const Value& value);
