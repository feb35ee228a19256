// Warnings and errors in a file, for whoever has no terminal. Before it grows beyond 256 KB it is
// set aside as FILE.old, in place of the one before.
#pragma once

#include <string>

void setLogFile(const std::string& path);    // its folder is made; "" for none
void writeLogFile(const std::string& line);  // with the time before it

// From now on it also has where the program was when it crashed:
//   addr2line -Cfe build/play/game 0x3f2a10
void logCrashes();
