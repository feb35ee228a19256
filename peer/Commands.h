// Runs commands for the test servers, which walks and tests use: "server …" and "catch …". They are
// listed in docs/walks.md. The record of a message is in a file, or in the line itself:
//   runCommand(servers, R"(server fish_cannon_upgrade {"seat": "$seat", "level": 40})")
#pragma once

#include <string>

class TestServers;

// Returns "", or an error message.
std::string runCommand(TestServers& servers, const std::string& line,
                       const std::string& recordFolder = "");
