// Tokens that exist only in one activity. Its record counts them in growId and growValue. If the
// table of items has no pictures for them, the page supplies these.
#pragma once

#include <span>

#include "module/public/script/utils/Items.h"

struct Token {
  int id;
  const char* picture;
};

Value withPicture(Value item, std::span<const Token> tokens);  // if the item is one of them

// The won items, without the token that a draw costs.
Value prizesWithoutCost(const Value& reply, std::span<const Token> tokens, int costId);

// Saves the new counts from a reply, which may contain only some of them.
void storeTokenCounts(Value& info, const Value& reply);

// Whether the player has tokens to spend. The last count isn't checked: it is the number of his
// draws.
bool hasTokens(const Value& info);
