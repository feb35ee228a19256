// A fishing room of the test game server. It sends waves of fish, reports each shot to all seats,
// decides which hits catch a fish and counts the coins. Bots are simulated players: they sit
// down, shoot and leave by themselves. The JSON files in this folder define the waves, the bots
// and what fish drop. Random numbers have a fixed seed, so a walk sees the same room each time.
// Only the separate test servers choose a new seed for each visit.
//
// To handle a request, register a handler for it. This can be in any file:
//   const bool areHandlersRegistered = RoomServer::registerHandlers(
//       {{"kvor_bullet_create", [](RoomServer& room, Seat& seat, const Value& shot) { … }}});
// To change what happens when a fish is caught, register a function for its type, or for one kind
// of fish by its name:
//   RoomServer::registerCatchHandlers({{"EFT_Boss", …}, {"nvwa", …}})
#pragma once

#include <array>
#include <functional>
#include <map>
#include <random>
#include <string>

#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "peer/room/Races.h"
#include "peer/server/GameServer.h"

class RoomServer {
 public:
  struct Seat {
    int number = 0;      // as in messages: 0 and 1 at the bottom, 2 and 3 at the top
    int64_t player = 0;  // 0 if the seat is free
    int client = 0;      // the connection; 0 for bots and after a lost connection
    bool isBot = false;
    // When each prop can be used again, by item id, in ms of ageMillis().
    std::map<int, int64_t> propReadyAt;
    Value profile;      // the player in ADD_GAME_PLAYER_INFO_ACKC
    Value playerState;  // the player in KVOR_PLAYER_INFO_ACKC, without gold and items
    // The gold and the race score that the other players see.
    int64_t shownGold = 0, shownScore = 0;
    // The player's active special weapons, by the name of the message that shows them to players
    // who enter later. If the player can have several, "#" and an id follow the name. shootTime is
    // when a weapon was fired and residueTime when it fires by itself, in ms of ageMillis().
    Value activeWeapons = Value::record();
    // What later requests refer to, such as torpedoes in flight.
    Value temporaryState = Value::record();
  };
  struct Fish {
    int id = 0, kindId = 0, pathId = 0, formationId = 0;
    int memberCount = 1;                  // fish in the formation; their ids follow `id`
    int64_t x = 0, y = 0;                 // the starting point, in hundredths of a design pixel
    int64_t startTime = 0, duration = 0;  // start and duration, in ms of millisSinceSeasonStart()
  };

  RoomServer(GameServer& server, int zoneId);

  const int zone;
  std::array<Seat, 4> seats;
  std::map<int, Fish> fishById;       // that swim or will soon
  Value palaceCards = Value::list();  // on the palace's table

  // --- Players ---
  Seat* seatOf(int64_t player);
  Seat* enter(int64_t player, int client);   // null if all seats are taken
  void sendEntryMessages(const Seat& seat);  // sends a new player the whole state of the room
  void leave(Seat& seat);
  Seat* firstPlayerSeat();  // the first seat with a real player, or null

  // --- Messages ---
  void send(const Seat& seat, std::string_view messageName, const Value& record);
  // Sends the reply to a trade and the player's new totals, in the order that Mood.h requires.
  void sendWithTotals(const Seat& seat, std::string_view messageName, const Value& reply);
  void broadcast(std::string_view messageName, const Value& record,
                 const Seat* excludedSeat = nullptr);
  void sendRoomState(const Seat& seat);  // the room, its players and its fish
  void sendFish(const Seat& seat, const std::vector<Fish>& newFish);
  void sendOnlineRewards(const Seat& seat);  // the rewards for the time spent in rooms

  // --- The clock ---
  // In ms, as in messages. Starts at 0 again with each season, a large wave that replaces all fish.
  int64_t millisSinceSeasonStart() const { return ageMillis_ - seasonStart_; }
  int64_t ageMillis() const { return ageMillis_; }  // since the room opened
  void after(double seconds, std::function<void()> callback);
  // The same, unless the player has left by then.
  void after(double seconds, const Seat& seat, std::function<void()> callback);
  void poll();

  // --- Fish, shots and coins ---
  using Handler = void (*)(RoomServer& room, Seat& seat, const Value& request);
  using Handlers = std::map<std::string_view, Handler>;
  static bool registerHandlers(const Handlers& newHandlers);
  static const Handlers& handlers() { return handlerRegistry(); }

  using CatchHandler = void (*)(RoomServer& room, Seat& seat, const Fish& fish);
  using CatchHandlers = std::map<std::string_view, CatchHandler>;
  static bool registerCatchHandlers(const CatchHandlers& newCatches);

  Inventory& inventory(const Seat& seat) { return gameServer_.inventories[seat.player]; }
  int64_t& gold(const Seat& seat) { return inventory(seat)[idOf("GOLD")]; }
  // The allowed cannon levels.
  int64_t minCannonLevel() const { return zoneData_["cannon"][0].toInt(); }
  int64_t maxCannonLevel() const { return zoneData_["cannon"][1].toInt(); }
  static int64_t cannonLevel(const Seat& seat) { return seat.playerState["cannonLevel"].toInt(); }
  const CannonSkin& cannonSkin(const Seat& seat) const;
  // How many plain shots one shot equals while a prop is active, in price and in the chance to
  // catch.
  double shotMultiplier(const Seat& seat, int propId = 0) const;
  int64_t shotCost(const Seat& seat, int propId = 0) const;  // in coins
  int64_t baseValue(const Fish& fish) const;                 // in coins at cannon level 1
  // What the fish is worth at the seat's cannon level, in coins.
  int64_t fishValue(const Fish& fish, const Seat& seat) const {
    return usesCoins() ? baseValue(fish) * cannonLevel(seat) : 0;
  }
  double averageWin(const Fish& fish) const;     // as a multiple of the cannon level
  double paidFraction(const Fish& fish) const;   // the part of fishValue() that the player gets
  std::string typeName(const Fish& fish) const;  // "EFT_Gold"
  // Takes the cost and returns the id of a new bullet, or 0 if the player can't pay. The bullet can
  // pass through `passThroughCount` fish.
  int createBullet(Seat& seat, int64_t cost, double catchFactor = 1, int passThroughCount = 0);
  bool shoot(Seat& seat, double angle);
  Fish summon(const Value& kindId, double startDelay);
  void freezeFish(int64_t millis);
  // The kind of boss that players can summon: by default the one on the room's card.
  const Value& summonableBossKindId() const {
    return zoneData_.has("summoned") ? zoneData_["summoned"] : zoneData_["boss"][0];
  }
  void hit(Seat& seat, int fishId, int bulletId);
  void catchFish(Seat& seat, int fishId);
  // Counts a caught fish for the tasks, the races and the lottery. Needed only for fish that die
  // without catchFish(), in the explosion of another one or by a drill.
  void countCatch(Seat& seat, const Fish& fish);
  // Gives the player the items that the fish drops, and adds them to two lists of the message.
  void giveDrops(const Seat& seat, const Fish& fish, Value& message,
                 const char* idsField = "growId", const char* countsField = "growCnt");
  void catchFishOfKind(Seat& seat, int kindId);  // adds a fish of this kind first if there is none
  std::vector<Fish> removeVisibleCommonFish(
      size_t maxCount);  // removes common fish that are in view

  // --- Races ---
  void joinRace(Seat& seat);
  void spendRaceBullets(Seat& seat, int propId = 0);  // subtracts the bullets of a shot
  void countRaceCatch(Seat& seat, int kindId);        // after the catch of such a fish
  // In a race, fish also give points. Returns them for the message about the catch.
  Value giveRacePoints(const Seat& seat, int64_t points);
  void endRaceIfOver(Seat& seat);  // if the bullets are used up

  void countGoldFishForLottery(const Seat& seat,
                               const Fish& fish);  // towards the player's next lottery draw

  // Advances a new player's current task if it has this type and one of these subtypes.
  static constexpr int kCatchTask = 4, kGoldFishOrPropTask = 5, kUnlockTask = 8;
  void advanceNewPlayerTask(const Seat& seat, int type, std::initializer_list<int> subtypes);

  // Counts a catch, a used prop or dropped items for the tasks. The words say what it was: "fish",
  // the name of its kind, its type or the name of the prop. See "$counts" in GameServer.h.
  void countForLobbyTasks(const Seat& seat, std::initializer_list<std::string> words,
                          int64_t amount = 1);

  // The values of the placeholders that a walk can use in a message: "$gold", "$fish.32", "$time".
  Value placeholderValues(const Seat& seat);
  const Value& fact(std::string_view name) const { return gameServer_.playerFacts[name]; }
  Value repliesFromFile(const std::string& request) const {
    return gameServer_.repliesFromFile(request);
  }
  void setFact(std::string_view factName, Value value) {
    gameServer_.playerFacts.set(factName, std::move(value));
  }
  // For a fact in "today", which is deleted at midnight.
  void setDailyFact(std::string_view factName, Value value) {
    gameServer_.playerFacts.at("today").set(factName, std::move(value));
  }

  double randomBetween(double min, double max) {
    return std::uniform_real_distribution(min, max)(randomGenerator_);
  }
  bool happens(double chance) { return randomBetween(0, 1) < chance; }
  // A random number from 1 to `max`. If a fact with this name is set, returns that instead.
  int64_t randomOrFact(std::string_view factName, int64_t max) {
    const auto number = 1 + int64_t(randomBetween(0, double(max) - 0.1));
    return fact(factName).toInt(number);
  }

 private:
  struct Bullet {
    int64_t player;  // the owner
    double catchFactor;
    int passThroughCount;
  };
  struct ShuffledList {
    std::vector<Value> order;
    size_t nextIndex = 0;
  };
  bool usesCoins() const { return !race_ || race_->usesCoins; }
  static Handlers& handlerRegistry();
  static CatchHandlers& catchHandlerRegistry();
  void sit(Seat& seat, int64_t player, const Value& nick);  // also informs the other players
  Value playerRecordOf(const Seat& seat);
  void sendPlayerToOthers(Seat& seat);
  int64_t raceScore(const Seat& seat) {
    return race_ ? inventory(seat)[idOf(race_->scoreItem)] : 0;
  }
  Fish createFish(const Value& row, double startDelay);
  Value newWaveRound();
  Value nextShuffledEntry(const std::string& listName, const Value& entries);
  bool hasSpecialFish() const;
  void playWave();
  void addBot();
  void playBot(Seat& seat);

  GameServer& gameServer_;
  const Value zoneData_, waves_, bots_, newsTexts_, drops_;  // from the JSON files in this folder
  const Value fishKinds_, fishTypes_;                        // from the game's tables
  Value nextWaves_ = Value::list();
  std::map<std::string, ShuffledList> shuffledLists_;  // by name, see nextShuffledEntry()
  const FishPathConfig paths_;
  const TableCannonSkin skins_;
  const TableChiBangSkin wings_;
  const RaceRules* const race_ = raceIn(zone);  // null if this room has no race
  const double openedAt_;
  int64_t ageMillis_ = 0, seasonStart_ = 0, iceEnd_ = 0;
  std::multimap<int64_t, std::function<void()>> plannedCalls_;
  std::map<int, Bullet> bullets_;  // in flight
  int lastFishId_ = 0, lastBulletId_ = 0, lastBotNumber_ = 0;
  std::minstd_rand randomGenerator_;
  std::mt19937 waveRandomGenerator_;  // separate, so that players don't change the waves
};
