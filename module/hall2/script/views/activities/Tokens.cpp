/*
 * Helps pages whose draws cost and give tokens of their own. Counts live in the record as two
 * parallel lists, growId and growValue, which updateTokenCounts() joins into items, changes and
 * splits again. The prize functions work on copies and leave the reply as it is.
 */
#include "module/hall2/script/views/activities/Tokens.h"

#include <algorithm>

Value withTokenPicture(Value item, std::span<const Token> tokens) {
  const auto token = std::ranges::find(tokens, item["growId"].toInt(), &Token::id);
  if (token != tokens.end()) item.set("img", token->picture);
  return item;
}

Value prizesWithoutSpentToken(const Value& reply, std::span<const Token> tokens, int costTokenId) {
  Value prizes = Value::list();
  for (const Value& item : wonItems(reply))
    if (item["growId"] != costTokenId) prizes.push(withTokenPicture(item, tokens));
  return prizes;
}

void updateTokenCounts(Value& info, const Value& reply) {
  Value ownTokens = itemsOf(info), ids = Value::list(), counts = Value::list();
  for (const Value& token : itemsOf(reply)) {
    // A known token is replaced in its place and a new one goes to the end, so the existing order
    // stays. hasTokensToSpend() depends on this, as it treats the last position differently.
    const auto found = std::ranges::find(ownTokens, token["growId"],
                                         [](const Value& ownToken) { return ownToken["growId"]; });
    if (found == ownTokens.end())
      ownTokens.push(token);
    else
      ownTokens.at(size_t(found - ownTokens.begin())) = token;
  }
  for (const Value& token : ownTokens) {
    ids.push(token["growId"]);
    counts.push(token["value"]);
  }
  info.set("growId", ids);
  info.set("growValue", counts);
}

bool hasTokensToSpend(const Value& info) {
  const Value& counts = info["growValue"];
  // Written as i + 1 < size because size - 1 would wrap around for an empty list. Counts 0, 2, 7
  // give true, and 0, 0, 7 give false.
  for (size_t i = 0; i + 1 < counts.size(); ++i)
    if (counts[i].toInt() > 0) return true;
  return false;
}
