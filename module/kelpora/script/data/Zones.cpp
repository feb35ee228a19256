#include "module/kelpora/script/data/Zones.h"

#include <algorithm>

#include "module/kelpora/script/utils/TableRows.h"

template <>
const Columns<ZoneBuff>& columns<ZoneBuff>() {
  static const Columns<ZoneBuff> all{{"high", &ZoneBuff::high},
                                     {"low", &ZoneBuff::low},
                                     {"art", &ZoneBuff::art},
                                     {"highArt", &ZoneBuff::highArt},
                                     {"lowArt", &ZoneBuff::lowArt}};
  return all;
}

template <>
const Columns<Zone::Notice>& columns<Zone::Notice>() {
  using Notice = Zone::Notice;
  static const Columns<Notice> all{{"zone", &Notice::zone},
                                   {"rewardType", &Notice::rewardType},
                                   {"multiFish", &Notice::multiFish},
                                   {"least", &Notice::least}};
  return all;
}

template <>
const Columns<Zone::SeaTask>& columns<Zone::SeaTask>() {
  using Task = Zone::SeaTask;
  static const Columns<Task> all{{"type", &Task::type}, {"subtypes", &Task::subtypes}};
  return all;
}

template <>
const Columns<Zone::Reward>& columns<Zone::Reward>() {
  using Reward = Zone::Reward;
  static const Columns<Reward> all{{"id", &Reward::id}, {"name", &Reward::name}};
  return all;
}

template <>
const Columns<GiftButton>& columns<GiftButton>();

template <>
const Columns<Zone>& columns<Zone>() {
  static const Columns<Zone> all{{"id", &Zone::id},
                                 {"name", &Zone::name},
                                 {"island", &Zone::island},
                                 {"rankWord", &Zone::rankWord},
                                 {"islandLevel", &Zone::islandLevel},
                                 {"levelLimit", &Zone::levelLimit},
                                 {"autoBuy", &Zone::autoBuy},
                                 {"vipLimit", &Zone::vipLimit},
                                 {"outgrownAt", &Zone::outgrownAt},
                                 {"lowCannon", &Zone::lowCannon},
                                 {"cardTitle", &Zone::cardTitle},
                                 {"cardItem", &Zone::cardItem},
                                 {"cardBoss", &Zone::cardBoss},
                                 {"desc", &Zone::desc},
                                 {"rewards", &Zone::rewards},
                                 {"sceneFish", &Zone::sceneFish},
                                 {"background", &Zone::background},
                                 {"music", &Zone::music},
                                 {"fish", &Zone::fish},
                                 {"armatures", &Zone::armatures},
                                 {"worldBoss", &Zone::worldBoss},
                                 {"hudLayer", &Zone::hudLayer},
                                 {"hudPanel", &Zone::hudPanel},
                                 {"hudAsks", &Zone::hudAsks},
                                 {"window", &Zone::window},
                                 {"water", &Zone::water},
                                 {"giftButtons", &Zone::giftButtons},
                                 {"summonProp", &Zone::summonProp},
                                 {"summonPrice", &Zone::summonPrice},
                                 {"summonArt", &Zone::summonArt},
                                 {"summonEffect", &Zone::summonEffect},
                                 {"freeLockUntil", &Zone::freeLockUntil},
                                 {"freeFuryUntil", &Zone::freeFuryUntil},
                                 {"buff", &Zone::buff},
                                 {"secondBuff", &Zone::secondBuff},
                                 {"coinCheck", &Zone::coinCheck},
                                 {"bulletCap", &Zone::bulletCap},
                                 {"raceBullet", &Zone::raceBullet},
                                 {"raceScore", &Zone::raceScore},
                                 {"raceBonus", &Zone::raceBonus},
                                 {"minRaceLevel", &Zone::minRaceLevel},
                                 {"asksScore", &Zone::asksScore},
                                 {"fixedLevel", &Zone::fixedLevel},
                                 {"couponLevels", &Zone::couponLevels},
                                 {"chainLightning", &Zone::chainLightning},
                                 {"coinDrop", &Zone::coinDrop},
                                 {"nextTier", &Zone::nextTier},
                                 {"offersNewZone", &Zone::offersNewZone},
                                 {"offerAt100", &Zone::offerAt100},
                                 {"guideSteps", &Zone::guideSteps},
                                 {"guideSetting", &Zone::guideSetting},
                                 {"limitedGiftWaits", &Zone::limitedGiftWaits},
                                 {"startGift", &Zone::startGift},
                                 {"firstFireMark", &Zone::firstFireMark},
                                 {"newcomerExtras", &Zone::newcomerExtras},
                                 {"notices", &Zone::notices},
                                 {"seaTasks", &Zone::seaTasks}};
  return all;
}

Zones::Zones() : records_(readRows<Zone>("zones")) {
  if (records_.empty()) records_.emplace_back();
}

const Zone* Zones::find(int id) const { return findRow(records_, &Zone::id, id); }

const Zone& Zones::operator[](int id) const {
  const Zone* zone = find(id);
  return zone ? *zone : records_.front();
}

int Zones::ofTask(int type, int subtype) const {
  for (const Zone& zone : records_)
    for (const Zone::SeaTask& task : zone.seaTasks)
      if (task.type == type && std::ranges::count(task.subtypes, subtype)) return zone.id;
  return 0;
}
