// Runs commands for the test servers, which walks and tests use: "server …" and "catch …". They are
// listed in docs/walks.md. The record of a message is in a file, or in the line itself:
//   runCommand(peer, R"(server fish_cannon_upgrade {"seat": "$seat", "level": 40})")
#pragma once

#include <string>

class TestServers;

// Returns "", or an error message.
std::string runCommand(TestServers& peer, const std::string& line, const std::string& folder = "");
