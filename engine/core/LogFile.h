// A file with warnings and errors, for players without a terminal. If it is larger than 256 KB, it
// is renamed to FILE.old, which replaces the previous one.
#pragma once

#include <string>

void setLogFile(const std::string& path);       // creates its folder; "" turns it off
void appendToLogFile(const std::string& line);  // with the time before it

// Also writes the call stack of a crash. This shows the function of an address, and its file:
//   addr2line -Cfe build/play/game 0x3f2a10
void installCrashHandler();
