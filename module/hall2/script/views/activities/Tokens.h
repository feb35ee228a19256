// Tokens that exist only in one activity. Its record counts them in growId and growValue. If the
// table of items has no pictures for them, the page supplies these.
#pragma once

#include <span>

#include "module/public/script/utils/Items.h"

struct Token {
  int id;
  const char* picture;
};

Value withTokenPicture(Value item, std::span<const Token> tokens);  // if the item is one of them

// The won items, without the token that a draw costs.
Value prizesWithoutSpentToken(const Value& reply, std::span<const Token> tokens, int costTokenId);

// Changes the counts in the record to those of a reply, which may contain only some of them.
void updateTokenCounts(Value& info, const Value& reply);

// Whether the player has tokens to spend. The last count isn't checked: it is the number of his
// draws.
bool hasTokensToSpend(const Value& info);
