// Tokens that only one activity knows. It counts them in its own record, as growId and growValue,
// and where the table of items has no pictures of them, its page brings those.
#pragma once

#include <span>

#include "module/public/script/utils/Items.h"

struct Token {
  int id;
  const char* picture;
};

Value withPicture(Value item, std::span<const Token> tokens);  // if it is one of them

// What was drawn, but for the token that a draw costs.
Value drawnTokens(const Value& reply, std::span<const Token> tokens, int cost);

// What the player has of them now. A reply may name only those that changed.
void countTokens(Value& info, const Value& reply);

// Whether there is something to spend. The last count is no news: it says how often he has drawn.
bool hasTokens(const Value& info);
