// A fishing room of the test game server. It sends waves of fish, reports each shot to all seats,
// decides which hits catch a fish and counts the coins. Bots are simulated players: they sit
// down, shoot and leave by themselves. The JSON files in this folder define the waves, the bots
// and what fish drop. Random numbers have a fixed seed, so a walk sees the same room each time.
//
// To handle a request, register a handler for it. This can be in any file:
//   const bool shots = RoomServer::registerHandlers(
//       {{"kvor_bullet_create", [](RoomServer& room, Seat& seat, const Value& shot) { … }}});
// To change what happens when a fish is caught, register a function for its type, or for one kind
// of fish by its name:
//   RoomServer::registerCatches({{"EFT_Boss", …}, {"nvwa", …}})
#pragma once

#include <array>
#include <functional>
#include <map>
#include <random>
#include <string>

#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "peer/GameServer.h"
#include "peer/Races.h"

class RoomServer {
 public:
  struct Seat {
    int number = 0;      // as in messages: 0 and 1 at the bottom, 2 and 3 at the top
    int64_t player = 0;  // 0 if the seat is free
    int client = 0;      // the connection; 0 for bots and after a lost connection
    bool isBot = false;
    // When each prop can be used again, by item id, in ms of age().
    std::map<int, int64_t> propReadyAt;
    Value person;  // the player in ADD_GAME_PLAYER_INFO_ACKC
    Value record;  // the player in KVOR_PLAYER_INFO_ACKC, without gold and items
    // The player's active special weapons, by the name of the message that shows them to players
    // who enter later. If the player can have several, "#" and an id follow the name. shootTime is
    // when a weapon was fired and residueTime when it fires by itself, in ms of age().
    Value weapons = Value::record();
    Value pending = Value::record();  // what later requests refer to, such as torpedoes in flight
  };
  struct Fish {
    int id = 0, kind = 0, path = 0, formation = 0;
    int members = 1;                      // fish in the formation; their ids follow `id`
    int64_t x = 0, y = 0;                 // the starting point, in hundredths of a design pixel
    int64_t startTime = 0, duration = 0;  // start and duration, in ms of time()
  };

  RoomServer(GameServer& server, int zone);

  const int zone;
  std::array<Seat, 4> seats;
  std::map<int, Fish> fish;     // that swim or will soon
  Value cards = Value::list();  // on the palace's table

  // --- Players ---
  Seat* seatOf(int64_t player);
  Seat* enter(int64_t player, int client);  // null if all seats are taken
  void welcome(const Seat& seat);           // sends a new player the whole state of the room
  void leave(Seat& seat);
  Seat* firstPlayer();  // the first seat with a real player, or null

  // --- Messages ---
  void send(const Seat& seat, std::string_view message, const Value& record);
  // Sends the reply to a trade and the player's new totals, in the order that Mood.h requires.
  void sendWithTotals(const Seat& seat, std::string_view message, const Value& reply);
  void broadcast(std::string_view message, const Value& record, const Seat* except = nullptr);
  void sendState(const Seat& seat);  // the room, its players and its fish
  void sendFish(const Seat& seat, const std::vector<Fish>& newFish);
  void sendOnlineRewards(const Seat& seat);  // the rewards for the time spent in rooms

  // --- The clock ---
  // In ms, as in messages. Each season starts at 0.
  int64_t time() const { return time_ - seasonStart_; }
  int64_t age() const { return time_; }  // in ms since the room opened
  void after(double seconds, std::function<void()> call);
  // The same, unless the player has left by then.
  void after(double seconds, const Seat& seat, std::function<void()> call);
  void poll();

  // --- Fish, shots and coins ---
  using Handler = void (*)(RoomServer& room, Seat& seat, const Value& request);
  using Handlers = std::map<std::string_view, Handler>;
  static bool registerHandlers(const Handlers& newHandlers);
  static const Handlers& handlers() { return allHandlers(); }

  using Catch = void (*)(RoomServer& room, Seat& seat, const Fish& fish);
  using Catches = std::map<std::string_view, Catch>;
  static bool registerCatches(const Catches& newCatches);

  Inventory& inventory(const Seat& seat) { return server_.inventories[seat.player]; }
  int64_t& gold(const Seat& seat) { return inventory(seat)[idOf("GOLD")]; }
  // The allowed cannon levels.
  int64_t minCannonLevel() const { return zoneData_["cannon"][0].toInt(); }
  int64_t maxCannonLevel() const { return zoneData_["cannon"][1].toInt(); }
  static int64_t level(const Seat& seat) { return seat.record["cannonLevel"].toInt(); }
  const CannonSkin& skin(const Seat& seat) const;
  // How many plain shots one shot equals while a prop is active, in price and in the chance to
  // catch.
  double multiple(const Seat& seat, int prop = 0) const;
  int64_t cost(const Seat& seat, int prop = 0) const;  // of a shot, in coins
  int64_t points(const Fish& fish) const;              // from the table of fish
  // What the fish is worth at the seat's cannon level, in coins.
  int64_t fishValue(const Fish& fish, const Seat& seat) const {
    return isForCoins() ? points(fish) * level(seat) : 0;
  }
  double averageWin(const Fish& fish) const;    // as a multiple of the cannon level
  double paidFraction(const Fish& fish) const;  // the part of fishValue() that the player gets
  std::string type(const Fish& fish) const;     // "EFT_Gold"
  // Takes the cost and returns the id of a new bullet, or 0 if the player can't pay. The bullet can
  // pass through `passes` fish.
  int createBullet(Seat& seat, int64_t cost, double multiple = 1, int passes = 0);
  bool shoot(Seat& seat, double angle);
  Fish summon(const Value& kind, double after);
  // The kind of boss that players can summon: by default the one on the room's card.
  const Value& summonedBoss() const {
    return zoneData_.has("summoned") ? zoneData_["summoned"] : zoneData_["boss"][0];
  }
  void hit(Seat& seat, int fishId, int bulletId);
  void catchFish(Seat& seat, int fishId);
  // Gives the player the items that the fish drops, and adds them to two lists of the message.
  void drop(const Seat& seat, const Fish& fish, Value& message, const char* idsField = "growId",
            const char* countsField = "growCnt");
  void catchKind(Seat& seat, int kind);  // adds a fish of this kind first if there is none
  std::vector<Fish> removeVisibleFish(size_t maxCount);  // removes common fish that are in view

  // --- Races ---
  void joinRace(Seat& seat);
  void useBullets(Seat& seat, int prop = 0);  // subtracts the bullets of a shot
  void countRaceTask(Seat& seat, int kind);   // after the catch of such a fish
  // In a race, fish also give points. Returns them for the message about the catch.
  Value scoreInRace(const Seat& seat, int64_t points);
  void endRace(Seat& seat);  // if the bullets are used up

  void countGoldFish(const Seat& seat, const Fish& fish);  // towards the player's next lottery draw

  // Advances a new player's current task if it has this type and one of these subtypes.
  static constexpr int kCatching = 4, kGoldFishOrProp = 5, kUnlocking = 8;
  void countTask(const Seat& seat, int type, std::initializer_list<int> subtypes);

  // The values of the placeholders that a walk can use in a message: "$gold", "$fish.32", "$time".
  Value facts(const Seat& seat);
  const Value& fact(std::string_view name) const { return server_.facts[name]; }
  Value repliesFromFile(const std::string& request) const {
    return server_.repliesFromFile(request);
  }
  void setFact(std::string_view fact, Value value) { server_.facts.set(fact, std::move(value)); }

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
    double multiple;
    int passes;
  };
  struct Turns {
    std::vector<Value> order;
    size_t next = 0;
  };
  bool isForCoins() const { return !race_ || race_->isForCoins; }
  static Handlers& allHandlers();
  static Catches& allCatches();
  void sit(Seat& seat, int64_t player, const Value& nick);  // also informs the other players
  Value recordOf(const Seat& seat);
  Fish createFish(const Value& row, double after);
  Value newRound();
  Value nextOf(const std::string& list, const Value& entries);
  bool hasSpecialFish() const;
  void playWave();
  void addBot();
  void playBot(Seat& seat);

  GameServer& server_;
  const Value zoneData_, waves_, bots_, news_, drops_;  // from the JSON files in this folder
  const Value kinds_, types_;                           // from the game's tables
  Value round_ = Value::list();                         // the next waves
  std::map<std::string, Turns> turns_;                  // of each list, see nextOf()
  const FishPathConfig paths_;
  const TableCannonSkin skins_;
  const TableChiBangSkin wings_;
  const RaceRules* const race_ = raceIn(zone);  // null if this room has no race
  const double openedAt_;
  int64_t time_ = 0, seasonStart_ = 0;
  std::multimap<int64_t, std::function<void()>> plans_;
  std::map<int, Bullet> bullets_;  // in flight
  int lastFish_ = 0, lastBullet_ = 0, lastBot_ = 0;
  std::minstd_rand randomGenerator_;
  std::mt19937 waveRandomGenerator_;  // separate, so that players don't change the waves
};
