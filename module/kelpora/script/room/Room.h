// The room while the player sits in it: sea, fish, guns, coins, panels. It is a node, so whatever
// belongs to it (timers, listeners, held coins, sounds) ends with it.
//
// What it consists of are nodes, too. Each registers beside its own code, and is made with the room
// and given it:
//   REGISTER_ROOM_PART(FishField, RoomLayer::Fish);
//   room.part<FishField>()->find(id)
//
// So does whoever hears the server. A handler with a seat hears of taken ones only, and finds the
// gold that the message brings in its purse already:
//   const bool shots = Room::hears({
//       {"kvor_bullet_create", Room::SinceState,
//        [](Room& room, SeatRecord& seat, const Value& shot) { … }},
//   });
#pragma once

#include <functional>
#include <initializer_list>
#include <string_view>
#include <typeindex>
#include <unordered_map>

#include "engine/core/Signal.h"
#include "module/game/ui/view/VQMatchView.h"
#include "module/kelpora/script/room/RoomClock.h"
#include "module/kelpora/script/room/RoomData.h"

// What is drawn over what. Parts of one layer stand in the order of their names.
enum class RoomLayer { Sea, Fish, Bullets, Touch, Seats, Drops, Menu, Hud, Front };

class KelporaPlaySceneController;
struct FishKind;
struct Zone;

class Room : public VQMatchView {
 public:
  explicit Room(KelporaPlaySceneController& controller);

  static Room* current();  // null while none is played in

  RoomData& roomData;
  const Zone& zone;
  const Sight sight;  // another seat, or a new line to the server, brings a new room
  RoomClock clock;

  // Those below are there when a part is made, all of them when the room is entered. Null where the
  // zone has none.
  template <class Part>
  Part* part() const {
    return static_cast<Part*>(findPart(typeid(Part)));
  }

  // --- Seats. Whoever shows one redraws from its record ---
  Signal<SeatRecord&> seated;   // a player came, or came back
  Signal<SeatRecord&> changed;  // his gold, gun, items
  Signal<int> left;             // his seat is empty
  SeatRecord* seat(int number) const { return roomData.getPlayerInfo(number); }
  SeatRecord* own() const { return roomData.getPlayerSelf(); }
  void askForSeat();                               // whoever should sit there and does not
  void setGold(SeatRecord& seat, int64_t gold);    // as the server counts it
  void addGold(SeatRecord& seat, int64_t change);  // by what a message says: see Purse.h

  // Somebody's catch, for all who count: tasks, races, the bounty.
  struct Caught {
    SeatRecord& seat;
    const FishKind& kind;
    int64_t value;         // in coins
    bool forTasks = true;  // not one that only lost its armour, or fell to a great weapon
    int64_t credits = 0;   // that a gold fish adds to its lottery
  };
  Signal<const Caught&> caught;

  // Fish, bullets and shows go: a new state of the room follows. Until then some messages count for
  // nothing.
  Signal<> cleared;
  void clear();
  bool awaitsState() const { return awaitsState_; }
  // That state is here, with the server's time. Fish that came before it are asked for again.
  void begin(double seconds);

  // --- What the server says ---
  enum When { Always, SinceState };  // not between a return and the state that follows it
  struct Hearing {
    using Act = std::function<void(Room&, const Value&)>;
    using SeatAct = std::function<void(Room&, SeatRecord&, const Value&)>;

    Hearing(std::string_view message, Act act) : Hearing(message, Always, std::move(act)) {}
    Hearing(std::string_view message, SeatAct act) : Hearing(message, Always, std::move(act)) {}
    Hearing(std::string_view message, When when, Act act)
        : message(message), when(when), act(std::move(act)) {}
    Hearing(std::string_view message, When when, SeatAct act);

    std::string_view message;
    When when;
    Act act;
  };
  static bool hears(std::initializer_list<Hearing> rows);
  static std::vector<std::string_view> heard();  // each message that a hearing waits for
  void handleMsg(const Message& message) override;
  void onBackPressed() override;
  // The seat that a message is about, with its gold taken over; null when nobody sits there.
  SeatRecord* seatOf(const Value& message);

  // --- Registration ---
  using MakePart = std::function<Ref<Node>(Room&)>;
  using InZone = std::function<bool(const Zone&)>;  // none: in all of them
  static bool consistsOf(std::type_index type, std::string_view name, MakePart make,
                         RoomLayer layer, InZone inZone = {});

 private:
  Node* findPart(std::type_index type) const;

  std::unordered_map<std::type_index, Node*> parts_;
  bool awaitsState_ = true, missedFish_ = false;
};

#define REGISTER_ROOM_PART(Part, ...)                     \
  static const bool is##Part##InRooms = Room::consistsOf( \
      typeid(Part), #Part, [](Room& room) -> Ref<Node> { return make<Part>(room); }, __VA_ARGS__)
