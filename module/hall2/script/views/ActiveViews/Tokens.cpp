#include "module/hall2/script/views/ActiveViews/Tokens.h"

#include <algorithm>

Value drawnTokens(const Value& reply, std::span<const Token> tokens, int cost) {
  Value drawn = Value::list();
  for (Value item : wonItems(reply)) {
    if (item["growId"] == cost) continue;
    const auto token = std::ranges::find(tokens, item["growId"].toInt(), &Token::id);
    if (token != tokens.end()) item.set("img", token->picture);
    drawn.push(item);
  }
  return drawn;
}

void countTokens(Value& info, const Value& reply) {
  const Value now = itemsOf(reply), ids = info["growId"];
  Value counts = Value::list();
  for (size_t i = 0; i < ids.size(); ++i) {
    const auto* changed =
        std::ranges::find_if(now, [&](const Value& token) { return token["growId"] == ids[i]; });
    counts.push(changed == now.end() ? info["growValue"][i] : (*changed)["value"]);
  }
  info.set("growValue", counts);
}

bool hasTokens(const Value& info) {
  const Value& counts = info["growValue"];
  for (size_t i = 0; i + 1 < counts.size(); ++i)
    if (counts[i].toInt() > 0) return true;
  return false;
}
