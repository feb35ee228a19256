// What walks and tests tell the stand-ins to do, a line each: "server …" and "catch …", as
// docs/walks.md has them. The record of a message stands in a file, or in the line itself:
//   runCommand(peer, R"(server fish_cannon_upgrade {"seat": "$seat", "level": 40})")
#pragma once

#include <string>

class TestServers;

// Answers "" or why it was not done.
std::string runCommand(TestServers& peer, const std::string& line, const std::string& folder = "");
