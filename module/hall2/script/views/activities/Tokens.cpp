#include "module/hall2/script/views/activities/Tokens.h"

#include <algorithm>

Value withPicture(Value item, std::span<const Token> tokens) {
  const auto token = std::ranges::find(tokens, item["growId"].toInt(), &Token::id);
  if (token != tokens.end()) item.set("img", token->picture);
  return item;
}

Value drawnTokens(const Value& reply, std::span<const Token> tokens, int cost) {
  Value drawn = Value::list();
  for (const Value& item : wonItems(reply))
    if (item["growId"] != cost) drawn.push(withPicture(item, tokens));
  return drawn;
}

void storeTokenCounts(Value& info, const Value& reply) {
  Value held = itemsOf(info), ids = Value::list(), counts = Value::list();
  for (const Value& token : itemsOf(reply)) {
    const auto known =
        std::ranges::find(held, token["growId"], [](const Value& one) { return one["growId"]; });
    if (known == held.end())
      held.push(token);
    else
      held.at(size_t(known - held.begin())) = token;
  }
  for (const Value& token : held) {
    ids.push(token["growId"]);
    counts.push(token["value"]);
  }
  info.set("growId", ids);
  info.set("growValue", counts);
}

bool hasTokens(const Value& info) {
  const Value& counts = info["growValue"];
  for (size_t i = 0; i + 1 < counts.size(); ++i)
    if (counts[i].toInt() > 0) return true;
  return false;
}
