// Functions for windows with offers.
//
// When the player has bought the offer, its window closes. Then neither the next offer opens nor
// the shop that the window has replaced.
#pragma once

#include <cstdint>
#include <string>

class ViewBase;
struct Row;

// A purchase changes this record of the player, or this field of it. If the connection was lost
// meanwhile, the change may arrive with the next login reply.
void closeWhenBought(ViewBase& offerWindow, const std::string& recordName,
                     const std::string& fieldName = {});

// Leads from a VIP window to the shop. If it is open behind the window, only closes the window.
void openShopInstead(ViewBase& view);

// The label in the corner of recommended goods: 1 to 4. Other numbers show none.
void showCornerLabel(const Row& row, int64_t labelNumber);
