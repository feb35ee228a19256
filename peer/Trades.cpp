#include "peer/Trades.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "peer/GameServer.h"
#include "peer/Tables.h"

namespace {

void tellMore(Value& message, int id, int more) {
  for (size_t i = 0; i < message["growId"].size(); ++i)
    if (message["growId"][i] == id) {
      Value& count = message.at("growValue").at(i);
      count = count.toInt() + more;
      return;
    }
  message.at("growId").push(id);
  message.at("growValue").push(more);
}

std::string itemText(const Value& id, const Value& count) {
  return id.toText() + "," + count.toText();
}

// Takes what the player pays with and gives the goods, or puts the refusal into the reply.
bool trade(GameServer& game, const Value& currency, int64_t price, const std::string& goods,
           Value& replies, const Value& refusal = {{"result", false}, {"msg", "购买货币不足"}}) {
  Counts& purse = game.purses[game.player()];
  int64_t& owned = purse[int(currency.toInt())];
  Value& reply = replies.at(replies.fields().front().name);
  if (goods.empty() || price <= 0 || owned < price) {
    reply.merge(refusal);
    return false;
  }
  owned -= price;
  give(purse, goods, &reply);
  return true;
}

// Warheads, stones, guns and wings from their fragments.
Value compose(GameServer& game, const Value& request, Value replies) {
  constexpr std::pair<const char*, const char*> kMakes[] = {
      {"TORPEDO_BRONDE_ID", "BRONZE_FRAGMENTS_ID"},
      {"TORPEDO_SILVER_ID", "SILVER_FRAGMENTS_ID"},
      {"TORPEDO_GOLD_ID", "GOLD_FRAGMENTS_ID"},
      {"TORPEDO_POSEIDON_ID", "SEAGOD_FRAGMENTS_ID"},
      {"TORPEDO_SUPRE", "GODKING_FRAGMENTS_ID"},
      {"SEA_EAGLE_STONE", "SEA_STONE_FRAGMENTS"},
      {"FEATHER_STONE_ID", "FEATHER_STONE_DEBRIS_ID"},
      {"KELPORA_GROW_YWBF", "GUN_FRAGMENT_SAKURA_ID"},
      {"WING_SEA_KING_ID", "WING_FRAGMENT_SEA_KING_ID"},
      {"KELPORA_GROW_KNH", "GUN_FRAGMENT_YEAR_RED_ID"},
      {"KELPORA_GROW_FLFC", "GUN_FRAGMENT_FLOW_JADE_ID"},
      {"WING_FXNS_ID", "WING_FRAGMENT_SNOW_ID"},
      {"WING_CCZW_ID", "WING_FRAGMENT_DANCE_ID"}};
  const Value &made = request["torpedoId"], &count = request["num"];
  for (const auto& [product, fragment] : kMakes) {
    if (made != idOf(product)) continue;
    const int64_t each = lobbyRow("item", "id", idOf(fragment))["spprice1"].toInt();
    const bool isWorn = lobbyRow("item", "id", made)["type"] == 5;
    const Value won = isWorn ? Value(-9) : count;  // for ever
    if (trade(game, idOf(fragment), count.toInt() * each, itemText(made, won), replies,
              {{"isSucc", false}, {"msg", "碎片数量不足"}}))
      replies.at("FISH_TORPEDO_COMPOSE_ACKC").merge({{"growId", made}, {"growValue", won}});
  }
  return replies;
}

// The next level of the wings, for feather stones; splinters stand for those that are missing.
Value upgradeWings(Counts& purse, Value replies) {
  constexpr int kSplinters = 20;
  int64_t &level = purse[idOf("WING_LV_ID")], &stones = purse[idOf("FEATHER_STONE_ID")],
          &splinters = purse[idOf("FEATHER_STONE_DEBRIS_ID")];
  const Value levels = roomTable("wing-levels");
  if (level >= int64_t(levels.size())) return {{"FISH_WING_UPGRADE_FAIL_ACKC", {{"failId", 2}}}};
  const int64_t cost = levels[size_t(level)]["cost"].toInt(),
                missing = std::max<int64_t>(0, cost - stones);
  if (splinters < missing * kSplinters) return {{"FISH_WING_UPGRADE_FAIL_ACKC", {{"failId", 1}}}};
  ++level;
  stones -= cost - missing;
  splinters -= missing * kSplinters;
  return replies;
}

// A race begins anew, for money.
GameServer::Rule restart(GameServer& game, const char* race, const char* currency, int64_t price,
                         const Value& refusal) {
  return game.counting([=, &game](const Value&, Value replies) {
    int64_t& owned = game.purses[game.player()][idOf(currency)];
    if (owned < price) {
      replies.at(replies.fields().front().name).merge(refusal);
      return replies;
    }
    owned -= price;
    game.facts.set(race, 1);
    return replies;
  });
}

// What is missing of the one is paid with the other, so many for each.
bool pay(Counts& purse, int64_t price, const char* item, const char* other, int64_t each) {
  int64_t &first = purse[idOf(item)], &second = purse[idOf(other)];
  const int64_t missing = std::max<int64_t>(price - first, 0) * each;
  if (second < missing) return false;
  first = std::max<int64_t>(first - price, 0);
  second -= missing;
  return true;
}

// Conches for warheads. A member has so many exchanges a day, and tokens add some.
Value exchangeConches(GameServer& game, const Value& request) {
  const auto refuse = [](int result) {
    return Value{{"CONCH_EXCHANGE_TORPEDO_ACKC", {{"result", result}}}};
  };
  const Value hall = game.answersTo("fish_conch_zone_info")["FISH_CONCH_ZONE_INFO_ACKC"];
  size_t at = 0;
  while (at < hall["exchangeId"].size() && hall["exchangeId"][at] != request["exchangeId"]) ++at;
  const int64_t count = request["num"].toInt(), left = hall["exchangeCount"][at].toInt();
  if (at == hall["exchangeId"].size() || count < 1) return refuse(3);

  Counts& purse = game.purses[game.player()];
  int64_t &conches = purse[idOf("KVOR_CONCH_ID")], &times = purse[idOf("CONCH_TIMES_ID")],
          &added = purse[idOf("CONCH_TIMES_ADD_ID")], &tokens = purse[idOf("CONCH_TIMES_STONE_ID")];
  const Value member = lobbyRow("GameVip", "level", purse[idOf("VIP")]);
  const int64_t free = added - times + member["conthTorpedoCount"].toInt(),
                price = count * hall["torpedoConch"][at].toInt(),
                used = std::max<int64_t>(count - std::max<int64_t>(free, 0), 0);
  if (conches < price) return refuse(1);
  if (used > tokens || added + used > hall["maxUseStone"].toInt() || (left >= 0 && left < count))
    return refuse(2);

  const Value prize = hall["propId"][at];
  const int64_t won = count * hall["propValue"][at].toInt();
  conches -= price;
  times += count;
  added += used;
  tokens -= used;
  purse[int(prize.toInt())] += won;
  const int64_t now = left < 0 ? left : left - count;
  game.facts.at("conchLeft").set(request["exchangeId"].toText(), now);
  Value reply{{"result", 0},
              {"propId", prize},
              {"propValue", won},
              {"exchangeId", request["exchangeId"]},
              {"exchangeCount", now}};
  for (const int id : {idOf("KVOR_CONCH_ID"), idOf("CONCH_TIMES_ID"), idOf("CONCH_TIMES_ADD_ID"),
                       idOf("CONCH_TIMES_STONE_ID"), int(prize.toInt())}) {
    reply.at("growIds").push(id);
    reply.at("growValues").push(purse[id]);
  }
  return {{"CONCH_EXCHANGE_TORPEDO_ACKC", reply}};
}

}  // namespace

Value unlockCannon(Counts& purse, const Value& request, int64_t most) {
  constexpr int64_t kFragments = 20;
  const int64_t before = purse[idOf("KVOR_GUN_LV")], wish = request["cannonLv"].toInt();
  int64_t level = before, stars = 0, stones = 0, gold = 0;
  Value gifts = Value::list();
  for (const Value& step : roomTable("cannons")) {
    const int64_t next = step["level"].toInt();
    if (next <= before || (wish ? next > wish : level > before)) continue;
    (step["costType"] == 1 ? stones : stars) += step["oceanStarNum"].toInt();
    gold += step["gold"].toInt();
    level = next;
    if (step.has("awards")) gifts.push(step["awards"]);
  }
  const bool isTop = !wish && before >= most;
  if (isTop || level == before || !pay(purse, stars, "KVOR_OCEAN_STAR_ID", "DIAMOND", 1) ||
      !pay(purse, stones, "SEA_EAGLE_STONE", "SEA_STONE_FRAGMENTS", kFragments))
    return {{"FISH_CANNON_UPGRADE_FAIL_ACKC", {{"failId", isTop ? 2 : 1}}}};
  purse[idOf("KVOR_GUN_LV")] = level;
  purse[idOf("GOLD")] += gold;
  Value reply{{"level", level},
              {"oceanStar", purse[idOf("KVOR_OCEAN_STAR_ID")]},
              {"diamond", purse[idOf("DIAMOND")]},
              {"seaKingStone", purse[idOf("SEA_EAGLE_STONE")]},
              {"seaKingDebris", purse[idOf("SEA_STONE_FRAGMENTS")]},
              {"upgradeAwardId", Value::list({idOf("GOLD")})},
              {"upgradeAwardCount", Value::list({gold})}};
  for (const Value& gift : gifts) {
    std::string items;
    for (const Field& item : gift.fields()) {
      const int number = int(toNumber(item.name));
      items += (items.empty() ? "" : ";") + itemText(number ? number : idOf(item.name), item.value);
    }
    Value given;
    give(purse, items, &given);
    reply.at("giftList").push(given);
  }
  return {{"FISH_CANNON_UPGRADE_ACKC", reply}};
}

Value shopGoods(const Value& shopId) { return lobbyRow("GameShop", "shopId", shopId); }

Value give(Counts& purse, const std::string& items, Value* message) {
  Value counts = Value::list();
  for (const std::string& item : split(items, ";")) {
    const auto parts = split(item, ",");
    const int id = int(toNumber(parts[0])), more = int(toNumber(parts.back()));
    add(purse, id, more);
    if (message) tellMore(*message, id, more);
    counts.push({{"growId", id}, {"value", purse[id]}});
  }
  return counts;
}

void countUp(Value& facts, const char* fact, const Value& id) {
  Value& count = facts.at(fact).at(id.toText());
  count = count.toInt() + 1;
}

void addTrades(GameServer& game) {
  game.rules["game_shop_buy"] = game.counting([&game](const Value& request, Value replies) {
    const Value goods = shopGoods(request["id"]);
    const bool isForGold = goods.has("gold");
    trade(game, idOf(isForGold ? "GOLD" : "DIAMOND"), goods[isForGold ? "gold" : "diamond"].toInt(),
          goods["prop"].toText(), replies);
    return replies;
  });
  game.rules["vip_shop_diamond_buy"] = game.counting([&game](const Value& request, Value replies) {
    Value pack;
    const Value shop = game.answersTo("vip_shop_info")["VIP_SHOP_INFO_ACKC"];
    for (const Value& one : shop["diamondShopDatas"])
      if (one["id"] == request["id"]) pack = one;
    if (trade(game, idOf("DIAMOND"), pack["costDiamond"].toInt(),
              itemText(pack["growId"][0], pack["growValue"][0]), replies))
      countUp(game.facts, "diamondPack", request["id"]);
    return replies;
  });

  game.rules["conch_exchange_torpedo"] = [&game](const Value& request, const Value&) {
    return exchangeConches(game, request);
  };
  const auto unlock = game.counting([&game](const Value& request, const Value&) {
    return unlockCannon(game.purses[game.player()], request);
  });
  game.rules["fish_cannon_upgrade"] = [unlock, inRoom = game.rules["fish_cannon_upgrade"]](
                                          const Value& request, const Value& none) {
    const Value told = inRoom(request, none);
    return told.isNull() ? unlock(request, none) : told;
  };
  game.rules["fish_match_restart"] = restart(game, "goldRace", "DIAMOND", 20, {{"result", 1}});
  game.rules["fish_score_zone_restart"] =
      restart(game, "pointRace", "GOLD", 15000, {{"result", false}, {"msg", "金币不足"}});
  game.rules["modify_nick"] = game.counting([&game](const Value& request, Value replies) {
    constexpr int kPrice = 20;
    int64_t& diamonds = game.purses[game.player()][idOf("DIAMOND")];
    if (diamonds < kPrice)
      return Value{{"MODIFY_NICK_ACKC", {{"result", false}, {"msg", "钻石不足"}}}};
    diamonds -= kPrice;
    game.facts.set("name", request["nick"]);
    return replies;
  });

  game.rules["fish_torpedo_compose"] = game.counting([&game](const Value& request, Value replies) {
    return compose(game, request, std::move(replies));
  });
  game.rules["fish_wing_upgrade"] = game.counting([&game](const Value&, Value replies) {
    return upgradeWings(game.purses[game.player()], std::move(replies));
  });
  game.rules["packbag_prop_exchange"] = game.counting([&game](const Value& request, Value replies) {
    constexpr std::pair<const char*, int> kWorth[] = {
        {"TORPEDO_NEW_ID", 20'000},      {"TORPEDO_BRONDE_ID", 80'000},
        {"SEEK_DROGAN_1_ID", 100'000},   {"SEEK_DROGAN_2_ID", 500'000},
        {"SEEK_DROGAN_3_ID", 2'000'000}, {"SEEK_DROGAN_4_ID", 4'000'000},
        {"KVOR_OCEAN_STAR_ID", 100}};
    const int64_t count = request["num"].toInt();
    int64_t gold = 0;
    for (const auto& [name, worth] : kWorth)
      if (request["propId"] == idOf(name)) gold = worth * count;
    if (trade(game, request["propId"], count, gold ? itemText(idOf("GOLD"), gold) : "", replies,
              {{"result", 2}}))
      replies.set("PACKBAG_PROP_EXCHANGE_ACKC", {{"result", 0}, {"addGold", gold}});
    return replies;
  });
  // A bag that holds one thing of several.
  game.rules["gift_bag_choice"] = game.counting([&game](const Value& request, Value replies) {
    const int64_t bags = request["num"].toInt();
    int64_t each = 1;
    const Value choices = files().readJson(game.folder + "/choices.json");
    for (const Field& bag : choices.fields())
      for (const Field& one : bag.value.fields())
        if (request["bagId"] == game.filled(bag.name) && request["propId"] == game.filled(one.name))
          each = one.value.toInt();
    trade(game, request["bagId"], bags, itemText(request["propId"], bags * each), replies,
          {{"result", 2}});
    return replies;
  });

  // The voyage: its wheel always stops at the second prize.
  const auto sailing = [&game](const char* list, const Value& number) -> Value {
    const Value info = game.answersTo("sailing_info")["SAILING_INFO_ACKC"];
    return info[list][size_t(number.toInt() - 1)];
  };
  game.rules["sailing_lottery_award"] =
      game.counting([=, &game](const Value& request, Value replies) {
        const Value disc = sailing("lotteryInfo", request["group"]);
        const Value& won = disc["items"][1];
        trade(game, disc["consumeGrowId"][0], disc["consumeValue"][0].toInt(),
              itemText(won["growId"][0], won["value"][0]), replies, {{"resultId", 3}});
        return replies;
      });
  game.rules["sailing_exchange_award"] =
      game.counting([=, &game](const Value& request, Value replies) {
        const Value offer = sailing("exchangeInfo", request["itemId"]);
        if (trade(game, offer["consumeGrowId"][0], offer["consumeValue"][0].toInt(),
                  itemText(offer["awardGrowId"][0], offer["awardValue"][0]), replies,
                  {{"resultId", 3}}))
          countUp(game.facts, "sailed", request["itemId"]);
        return replies;
      });

  // The gift of a member's level.
  game.rules["vip_award_get"] = game.counting([&game](const Value& request, Value replies) {
    const std::string gift = lobbyRow("GameVip", "level", request["index"])["levelAward"].toText(),
                      taken = game.filled("$vipAwards|1").toText();
    if (gift.empty()) return Value{{"VIP_AWARD_GET_ACKC", {{"result", false}}}};
    give(game.purses[game.player()], gift);
    game.facts.set("vipAwards", taken + "," + request["index"].toText());
    return replies;
  });
  // The plate gives its prizes in their order, and each costs twice as much as the one before.
  game.rules["limit_time_buy_award_plate_open"] =
      game.counting([&game](const Value&, Value replies) {
        const Value info = game.answersTo("limit_time_buy_info")["LIMIT_TIME_BUY_INFO_ACKC"];
        const Value& prizes = info["awardPlateDatas"];
        size_t next = 0;
        while (next < prizes.size() && prizes[next]["alreadyLotteryAward"].toBool()) ++next;
        const Value& prize = prizes[next];
        const int crystals = idOf("Crystals_Watch");
        const int64_t cost = info["openAwardPlateNeedCost"].toInt(),
                      after = next + 1 < prizes.size() ? 2 * cost : -1;
        if (!trade(game, crystals, cost, itemText(prize["itemId"], prize["itemNum"]), replies,
                   {{"result", false}, {"msg", "水晶不足"}}))
          return replies;
        countUp(game.facts, "plate", prize["lotteryId"]);
        game.facts.set("plateCost", after);
        replies.at("LIMIT_TIME_BUY_AWARD_PLATE_OPEN_ACKC")
            .merge({{"lotteryId", prize["lotteryId"]},
                    {"awardGrowId", prize["itemId"]},
                    {"awardGrowValue", prize["itemNum"]},
                    {"openAwardPlateNeedCost", after},
                    {"growId", Value::list({crystals})},
                    {"growValue", Value::list({game.purses[game.player()][crystals]})}});
        return replies;
      });
}
