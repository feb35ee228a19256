// The view of a fishing room while the player sits in it: sea, fish, guns, coins and panels.
//
// The room consists of parts. A part is a node that registers itself next to its own code. The room
// creates its parts in its constructor and passes itself to each of them:
//   REGISTER_ROOM_PART(FishField, RoomLayer::Fish);
//   room.part<FishField>()->find(id)
//
// Handlers for server messages are registered in the same way. A handler with a SeatRecord is
// called only if somebody sits in the message's seat. The seat then already has the gold that the
// message reports:
//   const bool shots = Room::addHandlers({
//       {"kvor_bullet_create", Room::SinceState,
//        [](Room& room, SeatRecord& seat, const Value& shot) { … }},
//   });
//
// After a reconnection a new Room replaces this one. What has to outlive it is in RoomData. Timers,
// listeners and sounds that belong to the room or to one of its parts end with it.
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

// The drawing order of the parts, from back to front. Parts of the same layer are drawn in the
// order of their class names.
enum class RoomLayer { Sea, Fish, Bullets, Touch, Seats, Drops, Menu, Hud, Front };

class KelporaPlaySceneController;
struct FishKind;
struct Zone;

class Room : public VQMatchView {
 public:
  explicit Room(KelporaPlaySceneController& controller);

  static Room* current();  // null if no room is open

  RoomData& roomData;
  const Zone& zone;
  const FieldView fieldView;  // never changes: if the player changes sides, a new Room is created
  RoomClock clock;

  // The part of this type, or null if the zone doesn't have it. The constructor of a part finds
  // only the parts that are drawn behind it.
  template <class Part>
  Part* part() const {
    return static_cast<Part*>(findPart(typeid(Part)));
  }

  // --- Seats. A part that shows a seat redraws it from its record when these are emitted ---
  Signal<SeatRecord&> playerSeated;  // a player came, or the server sent the whole record again
  Signal<SeatRecord&> seatChanged;   // gold, gun or items of a player changed
  Signal<int> playerLeft;            // the seat is empty now
  SeatRecord* seat(int number) const { return roomData.getPlayerInfo(number); }
  SeatRecord* ownSeat() const { return roomData.getPlayerSelf(); }
  void requestSeat();                            // asks the server to confirm the player's own seat
  void setGold(SeatRecord& seat, int64_t gold);  // the total that the server reports
  void addGold(SeatRecord& seat, int64_t change);  // a change that the server reports: see Purse.h

  // A fish was caught by any seat. Tasks, races and the lottery count these.
  struct Caught {
    SeatRecord& seat;
    const FishKind& kind;
    int64_t value;         // in coins
    bool forTasks = true;  // false if the catch doesn't count for tasks, such as one by a torpedo
    int64_t credits = 0;   // what a gold fish adds to the lottery
  };
  Signal<const Caught&> caught;

  // Emitted when fish, bullets and animations have to be removed, because the server sends the
  // state of the room again. Until it arrives, handlers that are registered with SinceState are
  // skipped.
  Signal<> cleared;
  void clear();
  bool awaitsState() const { return awaitsState_; }
  // The state has arrived. "seconds" is the server's time. If messages about new fish were skipped
  // until now, the server is asked for those fish again.
  void begin(double seconds);

  // --- Server messages ---
  enum When { Always, SinceState };  // SinceState: not while the room waits for its state
  struct Handler {
    using Act = std::function<void(Room&, const Value&)>;
    using SeatAct = std::function<void(Room&, SeatRecord&, const Value&)>;

    Handler(std::string_view message, Act act) : Handler(message, Always, std::move(act)) {}
    Handler(std::string_view message, SeatAct act) : Handler(message, Always, std::move(act)) {}
    Handler(std::string_view message, When when, Act act)
        : message(message), when(when), act(std::move(act)) {}
    Handler(std::string_view message, When when, SeatAct act);

    std::string_view message;
    When when;
    Act act;
  };
  static bool addHandlers(std::initializer_list<Handler> rows);
  static std::vector<std::string_view> handledMessages();  // all messages that have a handler
  void handleMsg(const Message& message) override;
  void onBackPressed() override;
  // The seat that a message is about, or null if nobody sits there. If the message has a gold
  // total, the seat gets it.
  SeatRecord* updateSeat(const Value& message);

  // --- Registration ---
  using MakePart = std::function<Ref<Node>(Room&)>;
  using InZone = std::function<bool(const Zone&)>;  // if empty, all zones have the part
  static bool addPart(std::type_index type, std::string_view name, MakePart make, RoomLayer layer,
                      InZone inZone = {});

 private:
  Node* findPart(std::type_index type) const;

  std::unordered_map<std::type_index, Node*> parts_;
  bool awaitsState_ = true, hasMissedFish_ = false;
};

#define REGISTER_ROOM_PART(Part, ...)                  \
  static const bool is##Part##InRooms = Room::addPart( \
      typeid(Part), #Part, [](Room& room) -> Ref<Node> { return make<Part>(room); }, __VA_ARGS__)
