// An offer that the player has bought closes, and nothing follows it: neither the next offer nor
// the shop that it had taken the place of.
#pragma once

#include <cstdint>
#include <string>

class ViewBase;
struct Row;

// A purchase changes that record of the player, or that field of it. After a lost line the login
// may be the first to tell.
void endWhenBought(ViewBase& offer, const std::string& record, const std::string& field = {});

// From a window of the members to the shop, which may lie behind it.
void leadToShop(ViewBase& view);

// The corner of what the server recommends: 1 to 4, other marks show none.
void showMark(const Row& row, int64_t mark);
