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
//   const bool areHandlersAdded = Room::addHandlers({
//       {"kvor_bullet_create", Room::OnlyWithRoomState,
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
// order of their class names. Light has what is drawn over the fish, such as the light of the
// waves. Drops has the flying coins and what appears next to the guns. The panels in Menu are
// behind the buttons in Hud.
enum class RoomLayer { Sea, Fish, Light, Bullets, Touch, Seats, Drops, Menu, Hud, Front };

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
  Signal<int> playerLeft;            // the number of the seat, which is empty now
  SeatRecord* seat(int number) const { return roomData.getPlayerInfo(number); }
  SeatRecord* ownSeat() const { return roomData.getPlayerSelf(); }
  void requestOwnSeat();                         // asks the server to confirm the player's own seat
  void setGold(SeatRecord& seat, int64_t gold);  // the total that the server reports
  void addGold(SeatRecord& seat, int64_t amount);  // a change that the server reports: see Purse.h

  // A fish was caught by any seat. Tasks, races and the lottery count these.
  struct CaughtFish {
    SeatRecord& seat;
    const FishKind& kind;
    int64_t coins;  // what the player wins
    // False if the catch doesn't count for tasks, such as one by a torpedo.
    bool countsForTasks = true;
    int64_t lotteryPoints = 0;  // what a gold fish adds to the lottery
  };
  Signal<const CaughtFish&> fishCaught;

  // Emitted when fish, bullets and animations have to be removed, because the server sends the
  // state of the room again. Until it arrives, handlers that are registered with OnlyWithRoomState
  // are skipped.
  Signal<> cleared;
  void clearAndAwaitState();
  bool awaitsState() const { return awaitsState_; }
  // The state has arrived. "serverSeconds" is the server's time. If messages about new fish were
  // skipped until now, the server is asked for those fish again.
  void startAtServerTime(double serverSeconds);

  // Opens a window after `delay` seconds, as soon as nothing covers the room. If the room is
  // replaced meanwhile because of a reconnection, the window opens in the new one.
  void openLater(double delay, std::function<void()> open);

  Signal<> backPressed;  // the back key, if no window covers the room
  void onBackPressed() override { backPressed(); }

  // --- Server messages ---
  // OnlyWithRoomState: not while the room waits for its state.
  enum When { Always, OnlyWithRoomState };
  struct Handler {
    using HandleMessage = std::function<void(Room&, const Value&)>;
    using HandleSeatMessage = std::function<void(Room&, SeatRecord&, const Value&)>;

    Handler(std::string_view messageName, HandleMessage handleMessage)
        : Handler(messageName, Always, std::move(handleMessage)) {}
    Handler(std::string_view messageName, HandleSeatMessage handleSeatMessage)
        : Handler(messageName, Always, std::move(handleSeatMessage)) {}
    Handler(std::string_view messageName, When when, HandleMessage handleMessage)
        : messageName(messageName), when(when), handleMessage(std::move(handleMessage)) {}
    Handler(std::string_view messageName, When when, HandleSeatMessage handleSeatMessage);

    std::string_view messageName;
    When when;
    HandleMessage handleMessage;
  };
  static bool addHandlers(std::initializer_list<Handler> newHandlers);
  static std::vector<std::string_view> handledMessages();  // all messages that have a handler
  void handleMsg(const Message& message) override;
  // The seat that a message is about, or null if nobody sits there. If the message has a gold
  // total, the seat gets it.
  SeatRecord* updateSeatGold(const Value& message);

  // --- Registration ---
  using MakePart = std::function<Ref<Node>(Room&)>;
  using InZone = std::function<bool(const Zone&)>;  // if empty, all zones have the part
  static bool addPart(std::type_index type, std::string_view name, MakePart makePart,
                      RoomLayer layer, InZone isInZone = {});

 private:
  Node* findPart(std::type_index type) const;

  std::unordered_map<std::type_index, Node*> parts_;
  bool awaitsState_ = true, hasMissedFish_ = false;
};

#define REGISTER_ROOM_PART(Part, ...)                  \
  static const bool is##Part##InRooms = Room::addPart( \
      typeid(Part), #Part, [](Room& room) -> Ref<Node> { return make<Part>(room); }, __VA_ARGS__)
