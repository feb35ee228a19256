// The test game server. It answers most requests from files: answers/heart.json has the replies to
// the request "heart", by message name. To support a new request, add a file. Without one, the
// reply is an empty record. A few requests need code, which is called a handler: see `handlers`.
//   { "HEART_ACKC": { "systemTime": "$now", "online": 1288 } }
//
// The files can contain placeholders:
//   "@GOLD"           the grow id with this name
//   "$now", "$now+60" the current time, and one minute later
//   "$midnight"       the time when the next day begins. "$midnight+60" is one minute later
//   "$player"         the id of the player who sent the request
//   "$zoneId"         the request's field with this name; if it has none, the player's fact
//   "$GOLD+3000"      how many of an item the player owns, plus 3000. "$GOLD-6" subtracts
//   "$GOLD>=500"      1 if the player owns at least that much, otherwise 0
//   "$bought.5601"    a field of a fact
//   "$vitality|1"     a fact, or 1 if it isn't set. This can also be a placeholder:
//                     "$fund.7|$GOLD>=500"
//   "$counts.fish"    how many fish the player has caught. "$counts.najia" and "$counts.EFT_Gold"
//                     count fish of one kind or type, "$counts.KELPORA_GROW_ICE" a used prop, and
//                     "$today.counts.fish" only those of today, "$week.counts.fish" of this week.
//                     "$counts.COUPON7" counts the coupons that fish have dropped in zone 7
//
// Facts are values that the server stores for each player. "then" sets facts, for example to
// remember that a gift was claimed. It can also set how many of an item the player owns. If a file
// has a "then" and the request has no handler, the items that the reply lists as won are given to
// the player, and the new totals are sent.
//   { "DAILY_ACTIVITY_AWARD_ACKC": { "growId": ["@GOLD"], "growValue": [3000] },
//     "then": { "today.taskBox.$activityId": 2 } }
// - "again": {"resultId": 3} is the reply if "then" changes nothing, since the gift was claimed
//   before.
// - "then": { "fund.$id": 2 } stores a value for each id. "$fund.7|1" reads it.
// - Facts in "today" are deleted at midnight, and so are those that "forget" in update_info.json
//   lists. Those in "forgetWeekly" are deleted on Monday. "$today.number" is 1 on the first day.
//
// If two activities share a request, answers/NAME-214.json has the replies for activity type 214.
//
// The server doesn't answer a request for goods, a task or an item that it has never offered, or
// for a reward that the player can't claim yet. It logs an error instead: the client has probably
// mixed up two ids.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <random>
#include <string>

#include "engine/core/Value.h"
#include "engine/net/MessageFraming.h"
#include "peer/net/TcpServer.h"
#include "peer/server/Inventory.h"
#include "peer/server/Messages.h"
#include "peer/server/Mood.h"
#include "peer/server/OfferedIds.h"

class GameServer {
 public:
  explicit GameServer(std::string folder, int port = 0);

  const std::string dataFolder;  // contains answers/ and room/
  bool areVisitsRandom = false;  // if false, each visit to a room is the same: see RoomServer.h
  int port() const { return port_; }
  void poll();

  // Handles a request in code. Gets the request and the replies from its file, returns the replies
  // to send.
  using Handler = std::function<Value(const Value& request, Value repliesFromFile)>;
  std::map<std::string, Handler, std::less<>> handlers;
  // For requests that claim a reward: whether the player can claim it, or has already done so.
  std::map<std::string, std::function<bool(const Value& request)>, std::less<>> claimConditions;
  Value repliesFromFile(const std::string& request) const;  // the replies in the request's file
  Value fillPlaceholders(const Value& original) const;  // the record with its placeholders replaced
  // Returns a handler that calls this one and then does the accounting. It adds the items that the
  // replies list as won to what the player owns, unless the handler has already done so. It also
  // sends the new totals of everything that has changed.
  Handler withInventoryUpdate(Handler handler);
  // The same for a handler that sends its reply itself: returns the reply together with the message
  // about the new totals, in the order that Mood.h requires.
  Value withNewItemCounts(Value replies);

  // The connection and the player of the current request. The player is 0 before the login.
  int clientId() const { return currentClient_; }
  int64_t playerId() const { return playerOf(currentClient_); }
  void logIn(int64_t player);  // closes the player's older connection
  int64_t playerOf(int client) const;
  int clientOf(int64_t player) const;  // 0 if the player isn't connected
  std::function<void(int client)> onDisconnected;

  void push(std::string_view messageName, const Value& record);  // to all clients
  void push(int client, std::string_view messageName, const Value& record);
  void sendRaw(std::string_view bytes);  // to all clients, even if the bytes are no valid message
  void stop();                           // closes all connections and accepts no new ones
  void start();
  bool isSilent = false;  // if true, the server stays connected but doesn't reply

  void setMood(const std::string& words);  // changes the style of its replies: see Mood.h
  const Mood& mood() const { return mood_; }
  // Delays each message by a random number of seconds. Messages stay in order.
  void setLag(double minSeconds, double maxSeconds) { delayRange_ = {minSeconds, maxSeconds}; }

  std::map<std::string, int, std::less<>> requestCounts;  // how often each request was received
  Value lastRequestRecord;
  std::function<void(const std::string& request, const Value& record)> onRequest;
  // The facts of the current player, who sent the last request. New players start with the facts
  // that were set before the first login.
  Value playerFacts = Value::record();
  void setCurrentPlayer(int64_t player);  // makes this the current player
  Value factsOf(int64_t player) const;
  std::map<int64_t, Inventory> inventories;  // what each player owns, by player id

 private:
  struct Client {
    MessageReader reader;
    int64_t player = 0;
    std::deque<std::pair<double, std::string>> delayedMessages;  // when to send, bytes
  };
  void removeClient(int client);
  void handleRequest(int client, int messageId, std::string_view body);
  Value emptyReply(const std::string& request) const;
  Value giveWonItemsAndAddTotals(Value replies);
  Value placeholderValue(const std::string& placeholder) const;
  void storeFactsAndItems(const Value& newFacts);
  Value& factAt(const std::string& path);
  void send(int client, std::string bytes);

  const Messages messageCodec_;
  OfferedIds offeredIds_;
  std::unique_ptr<TcpServer> tcpServer_;  // null while the server is down
  int port_;
  std::map<int, Client> clients_;
  int currentClient_ = 0;
  Inventory previousInventory_;  // what the player owned before the request
  int64_t currentPlayer_ = 0;
  std::map<int64_t, Value> otherPlayersFacts_;  // the facts of the other players, by player id
  Mood mood_;
  std::pair<double, double> delayRange_;
  std::minstd_rand randomGenerator_;
};
