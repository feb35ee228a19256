/*
 * Answers crafting requests by changing the player's inventory and filling in the replies.
 * Combining fragments, taking items apart and opening bags each turn the request into one trade, a
 * number of one item against a text of items, and tryTrade reports whether it took place. Wing and
 * cannon upgrades check and change the inventory themselves, and pay for what is missing with a
 * second item. addWorkshopHandlers registers all of this and puts the lobby's cannon upgrade
 * behind a handler that has to be there already.
 */
#include "peer/lobby/Workshop.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "peer/lobby/Trades.h"
#include "peer/server/GameServer.h"
#include "peer/server/PeerTables.h"

// Handlers get the replies from the request's file, complete them and return them.
namespace {

// Combines fragments into warheads, stones, guns and wings.
Value combineFragments(GameServer& game, const Value& request, Value replies) {
  // The product comes first, then the fragment that pays for it. A product outside this table
  // leaves the replies as they came.
  constexpr std::pair<const char*, const char*> kRecipes[] = {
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
  const Value &productId = request["torpedoId"], &count = request["num"];
  for (const auto& [product, fragment] : kRecipes) {
    if (productId != idOf(product)) continue;
    // The price is in the fragment's row, not in the product's. If spprice1 is 50, two products
    // cost 100 fragments.
    const int64_t fragmentsPerItem = lobbyRow("item", "id", idOf(fragment))["spprice1"].toInt();
    const bool isWearable = lobbyRow("item", "id", productId)["type"] == 5;
    const Value amount = isWearable ? Value(-9) : count;  // -9: permanently
    // The price uses `count` and not `amount`, since the -9 of a wearable item would make it
    // negative.
    if (tryTrade(game, idOf(fragment), count.toInt() * fragmentsPerItem,
                 idAndCountText(productId, amount), replies,
                 {{"isSucc", false}, {"msg", "碎片数量不足"}}))
      replies.at("FISH_TORPEDO_COMPOSE_ACKC").merge({{"growId", productId}, {"growValue", amount}});
  }
  return replies;
}

// Upgrades the wings. This costs feather stones. Missing stones are paid with 20 fragments each.
Value upgradeWings(GameServer& game, const Value&, Value replies) {
  constexpr int kFragmentsPerStone = 20;
  Inventory& inventory = game.inventories[game.playerId()];
  // These refer to the stored counts, so the changes below need no writing back. Looking up a
  // later item must not move an earlier one.
  int64_t &level = inventory[idOf("WING_LV_ID")], &stones = inventory[idOf("FEATHER_STONE_ID")],
          &fragments = inventory[idOf("FEATHER_STONE_DEBRIS_ID")];
  const Value levels = roomTable("wing-levels");
  // The row at index `level` has the cost of the next level, so there is none left once the level
  // equals the number of rows.
  if (level >= int64_t(levels.size())) return {{"FISH_WING_UPGRADE_FAIL_ACKC", {{"failId", 2}}}};
  // With a cost of 10 and 7 stones, 3 stones are missing, which takes 60 fragments.
  const int64_t cost = levels[size_t(level)]["cost"].toInt(),
                missingStones = std::max<int64_t>(0, cost - stones);
  if (fragments < missingStones * kFragmentsPerStone)
    return {{"FISH_WING_UPGRADE_FAIL_ACKC", {{"failId", 1}}}};
  // Both refusals are above this line, so a failed upgrade changes no count.
  ++level;
  // This is the smaller of the cost and the stones, 7 in the example above, so the stones end at 0
  // and not below.
  stones -= cost - missingStones;
  fragments -= missingStones * kFragmentsPerStone;
  return replies;
}

// Takes warheads and other items apart, for gold.
Value takeApart(GameServer& game, const Value& request, Value replies) {
  constexpr std::pair<const char*, int> kGoldValues[] = {
      {"TORPEDO_NEW_ID", 20'000},      {"TORPEDO_BRONDE_ID", 80'000},
      {"SEEK_DROGAN_1_ID", 100'000},   {"SEEK_DROGAN_2_ID", 500'000},
      {"SEEK_DROGAN_3_ID", 2'000'000}, {"SEEK_DROGAN_4_ID", 4'000'000},
      {"KVOR_OCEAN_STAR_ID", 100}};
  const int64_t count = request["num"].toInt();
  int64_t gold = 0;
  // Three items worth 80'000 give 240'000. For an item outside the table the gold stays 0, and the
  // trade gets an empty text.
  for (const auto& [item, itemGold] : kGoldValues)
    if (request["propId"] == idOf(item)) gold = itemGold * count;
  if (tryTrade(game, request["propId"], count, gold ? idAndCountText(idOf("GOLD"), gold) : "",
               replies, {{"result", 2}}))
    replies.set("PACKBAG_PROP_EXCHANGE_ACKC", {{"result", 0}, {"addGold", gold}});
  return replies;
}

// Opens bags from which the player can choose one of several items. A bonus lasts until midnight:
// for it, choices.json has no count, but names the item that stores the end.
Value openBag(GameServer& game, const Value& request, Value replies) {
  const int64_t bagCount = request["num"].toInt();
  int64_t itemsPerBag = 0;  // none if the bag doesn't offer this item
  int bonusEndId = 0;
  const Value choices = files().readJson(game.dataFolder + "/choices.json");
  // The names in the file can contain placeholders, so they are filled in before the comparison
  // with the request.
  for (const Field& bag : choices.fields())
    for (const Field& item : bag.value.fields())
      if (request["bagId"] == game.fillPlaceholders(bag.name) &&
          request["propId"] == game.fillPlaceholders(item.name)) {
        // A text in place of a count marks a bonus. It counts as one item per bag, and the text
        // leads to the id that stores the end.
        itemsPerBag = item.value.isText() ? 1 : item.value.toInt();
        if (item.value.isText()) bonusEndId = int(game.fillPlaceholders(item.value).toInt());
      }
  const std::string items =
      itemsPerBag ? idAndCountText(request["propId"], bagCount * itemsPerBag) : "";
  // The end is stored only after a successful trade. It replaces the old value, so several bags on
  // one day don't add up.
  if (tryTrade(game, request["bagId"], bagCount, items, replies, {{"result", 2}}) && bonusEndId)
    game.inventories[game.playerId()][bonusEndId] =
        game.fillPlaceholders("$midnight").toInt() / 1000;
  return replies;
}

// Pays with an item. What is missing is paid with another item, `substitutesPerItem` of it for one.
bool payWithSubstitute(Inventory& inventory, int64_t price, const char* item,
                       const char* substitute, int64_t substitutesPerItem) {
  int64_t &itemCount = inventory[idOf(item)], &substituteCount = inventory[idOf(substitute)];
  // With a price of 5, 3 items in stock and 20 substitutes for one, 2 items are missing and 40
  // substitutes are needed.
  const int64_t neededSubstitutes = std::max<int64_t>(price - itemCount, 0) * substitutesPerItem;
  // Neither count has changed yet, so a refusal takes nothing.
  if (substituteCount < neededSubstitutes) return false;
  itemCount = std::max<int64_t>(itemCount - price, 0);
  substituteCount -= neededSubstitutes;
  return true;
}

}  // namespace

Value unlockCannonLevels(Inventory& inventory, const Value& request, int64_t maxLevel) {
  constexpr int64_t kFragmentsPerStone = 20;
  const int64_t previousLevel = inventory[idOf("KVOR_GUN_LV")],
                requestedLevel = request["cannonLv"].toInt();
  int64_t level = previousLevel, starPrice = 0, stonePrice = 0, rewardGold = 0;
  Value gifts = Value::list();
  for (const Value& cannon : roomTable("cannons")) {
    const int64_t cannonLevel = cannon["level"].toInt();
    // Without a requested level, the first row above the previous level is taken, and `level` then
    // keeps out the rest. From level 3 this unlocks 4, while a request for 6 unlocks 4, 5 and 6.
    // The last row taken sets the new level, so the rows must be in ascending order.
    if (cannonLevel <= previousLevel ||
        (requestedLevel ? cannonLevel > requestedLevel : level > previousLevel))
      continue;
    (cannon["costType"] == 1 ? stonePrice : starPrice) += cannon["oceanStarNum"].toInt();
    rewardGold += cannon["gold"].toInt();
    level = cannonLevel;
    if (cannon.has("awards")) gifts.push(cannon["awards"]);
  }
  // No row was taken if the table has no higher level or the requested one is already unlocked.
  // This gives failId 2, and a lack of means gives 1.
  const bool isTopLevel = level == previousLevel || (!requestedLevel && previousLevel >= maxLevel);
  if (isTopLevel || !payWithSubstitute(inventory, starPrice, "KVOR_OCEAN_STAR_ID", "DIAMOND", 1) ||
      !payWithSubstitute(inventory, stonePrice, "SEA_EAGLE_STONE", "SEA_STONE_FRAGMENTS",
                         kFragmentsPerStone))
    return {{"FISH_CANNON_UPGRADE_FAIL_ACKC", {{"failId", isTopLevel ? 2 : 1}}}};
  inventory[idOf("KVOR_GUN_LV")] = level;
  inventory[idOf("GOLD")] += rewardGold;
  Value reply{{"level", level},
              {"oceanStar", inventory[idOf("KVOR_OCEAN_STAR_ID")]},
              {"seaKingStone", inventory[idOf("SEA_EAGLE_STONE")]},
              {"seaKingDebris", inventory[idOf("SEA_STONE_FRAGMENTS")]},
              {"upgradeAwardId", Value::list({idOf("GOLD")})},
              {"upgradeAwardCount", Value::list({rewardGold})}};
  // The gifts are given level by level, so that giftList has a separate entry for each level with
  // awards.
  for (const Value& gift : gifts) {
    std::string items;
    for (const Field& item : gift.fields()) {
      // Awards name an item by its number or by its name. If the number is 0, the name is looked
      // up.
      const int id = int(toNumber(item.name));
      items += (items.empty() ? "" : ";") + idAndCountText(id ? id : idOf(item.name), item.value);
    }
    Value givenItems;
    give(inventory, items, &givenItems);
    reply.at("giftList").push(givenItems);
  }
  reply.set("diamond", inventory[idOf("DIAMOND")]);  // includes diamonds from the gifts
  return {{"FISH_CANNON_UPGRADE_ACKC", reply}};
}

void addWorkshopHandlers(GameServer& game) {
  addHandlers(game, {{"fish_torpedo_compose", combineFragments},
                     {"fish_wing_upgrade", upgradeWings},
                     {"packbag_prop_exchange", takeApart},
                     {"gift_bag_choice", openBag}});
  // No `maxLevel` is passed, so in the lobby only the table limits the level.
  const auto lobbyHandler = game.withInventoryUpdate([&game](const Value& request, const Value&) {
    return unlockCannonLevels(game.inventories[game.playerId()], request);
  });
  // The capture copies the present handler before the new one replaces it, otherwise the new one
  // would call itself. The present handler must therefore be registered before this runs.
  game.handlers["fish_cannon_upgrade"] = [lobbyHandler,
                                          roomHandler = game.handlers["fish_cannon_upgrade"]](
                                             const Value& request, const Value& repliesFromFile) {
    const Value replies = roomHandler(request, repliesFromFile);
    // A null reply means that the first handler leaves the request to the lobby.
    return replies.isNull() ? lobbyHandler(request, repliesFromFile) : replies;
  };
}
