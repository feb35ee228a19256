// A fishing room that rules like the game server. Fish come in waves, each shot is echoed to all
// seats, hits may catch, coins are counted here, and guests sit down, shoot and leave by
// themselves; the files beside this one say who and what. The clock is the program's and chance is
// seeded, so a walk meets the same room each time.
//
// What a request does is a row beside its rule, in whatever file:
//   const bool shots = RoomServer::answers({{"kvor_bullet_create", [](RoomServer& room, Seat& seat,
//                                       const Value& shot) { … }}});
// So is how a type of fish is caught, or one kind of it by its name:
//   RoomServer::catches({{"EFT_Boss", …}, {"nvwa", …}})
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
    int number = 0;      // as the server counts: 0 and 1 at the bottom, 2 and 3 at the top
    int64_t player = 0;  // 0: nobody
    int client = 0;      // his connection; 0: a guest of the house, or the line is lost
    bool guest = false;
    // His props, and until when they rest.
    std::map<int, int64_t> rests;
    Value person;  // as the list of seats tells of him
    Value record;  // as the player records do, but for his gold
    // The special weapons that he holds, as messages for whoever comes meanwhile; behind a "#" may
    // stand which one of several. Their shootTime is when they were shot, and their residueTime
    // when they go off by themselves, by the age of the room.
    Value weapons = Value::record();
    Value underWay = Value::record();  // torpedoes that he will tell of again, by their ids
  };
  struct Fish {
    int id = 0, kind = 0, path = 0, formation = 0;
    int members = 1;                // of a formation; their ids follow its own
    int64_t x = 0, y = 0;           // where it sets off, in hundredths of a design pixel
    int64_t starts = 0, swims = 0;  // in ms of the room's clock
  };

  RoomServer(GameServer& server, int zone);

  const int zone;
  std::array<Seat, 4> seats;
  std::map<int, Fish> fish;     // that swim or will soon
  Value cards = Value::list();  // on the palace's table

  // --- Who is here ---
  Seat* seatOf(int64_t player);
  Seat* enter(int64_t player, int client);  // null when all seats are taken
  void welcome(const Seat& seat);           // tells him everything
  void leave(Seat& seat);
  Seat* played();  // the first seat that is no guest's, or null

  // --- Telling ---
  void tell(const Seat& seat, std::string_view message, const Value& record);
  // The reply to who asks for a trade, and what he has then: see Mood.h.
  void settle(const Seat& seat, std::string_view message, const Value& reply);
  void tellAll(std::string_view message, const Value& record, const Seat* but = nullptr);
  void tellState(const Seat& seat);  // the room, its players and its fish
  void tellFish(const Seat& seat, const std::vector<Fish>& some);
  void tellOnline(const Seat& seat);  // what staying brings

  // --- The clock ---
  int64_t time() const { return time_ - zero_; }  // in ms, as the players are told
  int64_t age() const { return time_; }           // in ms, which no season begins anew
  void after(double seconds, std::function<void()> call);
  // Unless the player has left by then.
  void after(double seconds, const Seat& seat, std::function<void()> call);
  void poll();

  // --- Fish, shots and coins ---
  using Rule = void (*)(RoomServer& room, Seat& seat, const Value& request);
  using Rules = std::map<std::string_view, Rule>;
  static bool answers(const Rules& more);
  static const Rules& rules() { return allRules(); }

  using Catch = void (*)(RoomServer& room, Seat& seat, const Fish& fish);
  using Catches = std::map<std::string_view, Catch>;
  static bool catches(const Catches& more);

  Counts& purse(const Seat& seat) { return server_.purses[seat.player]; }
  int64_t& gold(const Seat& seat) { return purse(seat)[idOf("GOLD")]; }
  int64_t least() const { return zoneData_["cannon"][0].toInt(); }  // of a cannon's levels here
  int64_t most() const { return zoneData_["cannon"][1].toInt(); }
  static int64_t level(const Seat& seat) { return seat.record["cannonLevel"].toInt(); }
  const CannonSkin& skin(const Seat& seat) const;
  // How many plain shots one costs while a prop runs, and is as good as; and how many coins.
  double multiple(const Seat& seat, int prop = 0) const;
  int64_t cost(const Seat& seat, int prop = 0) const;
  int64_t points(const Fish& fish) const;  // as the table has it
  // In coins, for the seat's cannon.
  int64_t worth(const Fish& fish, const Seat& seat) const {
    return isForCoins() ? points(fish) * level(seat) : 0;
  }
  double share(const Fish& fish) const;      // of it, for the seat
  std::string type(const Fish& fish) const;  // "EFT_Gold"
  // A bullet that may hit, and goes through so many fish; 0 when he can't pay it.
  int load(Seat& seat, int64_t cost, double multiple = 1, int passes = 0);
  bool shoot(Seat& seat, double angle);
  Fish summon(const Value& kind, double after);
  void hit(Seat& seat, int fishId, int bulletId);
  void caught(Seat& seat, int fishId);
  // The things that it has beside its coins are his, and two lists of the news.
  void drop(const Seat& seat, const Fish& fish, Value& news, const char* ids = "growId",
            const char* counts = "growCnt");
  void catchKind(Seat& seat, int kind);     // lets one in when none swims
  std::vector<Fish> takeSome(size_t most);  // common ones that are to be seen

  // --- Races ---
  void joinRace(Seat& seat);
  void useBullets(Seat& seat, int prop = 0);  // for a shot
  void countRaceTask(Seat& seat, int kind);   // one was caught
  void endRace(Seat& seat);                   // once they are used up

  void countGoldFish(const Seat& seat, const Fish& fish);  // towards his next draw

  // What a newcomer does counts for his task, when it is of that type and about one of these.
  static constexpr int kCatching = 4, kGoldFishOrProp = 5, kUnlocking = 8;
  void countTask(const Seat& seat, int type, std::initializer_list<int> about);

  // What a record of a walk can say of a seat and of the room: "$gold", "$fish.32", "$time".
  Value facts(const Seat& seat);
  const Value& fact(std::string_view name) const { return server_.facts[name]; }
  Value answersTo(const std::string& request) const { return server_.answersTo(request); }
  void keep(std::string_view fact, Value value) { server_.facts.set(fact, std::move(value)); }

  double any(double least, double most) {
    return std::uniform_real_distribution(least, most)(chance_);
  }
  bool happens(double chance) { return any(0, 1) < chance; }
  // One of so many, from 1, by chance or as the fact of that name has it.
  int64_t drawn(std::string_view what, int64_t most) {
    const auto chance = 1 + int64_t(any(0, double(most) - 0.1));
    return fact(what).toInt(chance);
  }

 private:
  struct Bullet {
    int64_t player;  // who shot it
    double multiple;
    int passes;
  };
  bool isForCoins() const { return !race_ || race_->forCoins; }
  static Rules& allRules();
  static Catches& allCatches();
  void sit(Seat& seat, int64_t player, const Value& nick);  // and tells the others
  Value recordOf(const Seat& seat);
  Fish letIn(const Value& row, int64_t starts);
  Value newRound();
  void playWave();
  Value mixed(const Value& all);
  void inviteGuest();
  void guestPlays(Seat& seat);

  GameServer& server_;
  const Value zoneData_, waves_, guests_, news_, drops_;  // the room's own tables
  const Value kinds_, types_;                             // and the game's
  Value round_ = Value::list();                           // the waves to come
  const FishPathConfig paths_;
  const TableCannonSkin skins_;
  const TableChiBangSkin wings_;
  const RaceRules* const race_ = raceIn(zone);  // null: it is none
  const double opened_;
  int64_t time_ = 0, zero_ = 0;
  std::multimap<int64_t, std::function<void()>> plans_;
  std::map<int, Bullet> bullets_;  // in flight
  int lastFish_ = 0, lastBullet_ = 0, lastGuest_ = 0;
  std::minstd_rand chance_;
  std::mt19937 order_;  // of the waves, whatever the players do
};
