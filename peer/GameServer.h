// A stand-in for the game server. Most requests are answered from files: answers/heart.json holds
// the replies to "heart" by their names, so a new request takes one new file; until it has one, it
// is answered with an empty record. A few need a rule.
//   { "HEART_ACKC": { "systemTime": "$now", "online": 1288 } }
// "@GOLD" is the grow id of that name. "$now" is the time and "$now+60" a minute later, "$player"
// who asks. "$zoneId" is what the request said under that name, or a fact, or with the name of a
// grow id how many of it the player has: "$GOLD+3000". "$bought.5601" is a field of a fact, and
// "$vitality|1" is 1 until that fact is there. An answer can leave facts and counts behind, so that
// a gift is only given once. What such an answer says was won is counted, and the player told:
//   { "DAILY_ACTIVITY_AWARD_ACKC": { "growId": ["@GOLD"], "growValue": [3000] },
//     "then": { "today.taskBox.$activityId": 2 } }
// Who has had it before hears what "again" says: "again": {"resultId": 3}.
// What is kept in "today" is forgotten at midnight, and "$midnight" is when that comes.
// Of several gifts "then": { "fund.$id": 2 } keeps which one it was, and "$fund.7|1" reads it.
// Where two activities ask alike, answers/NAME-214.json answers the one of type 214.
// What a client names has to be there: a request for goods, a task or a prop that nobody has told
// of is an error in the log and stays without an answer.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <random>
#include <string>

#include "engine/core/Value.h"
#include "engine/net/Frames.h"
#include "peer/Counts.h"
#include "peer/Messages.h"
#include "peer/Mood.h"
#include "peer/Told.h"
#include "peer/net/TcpServer.h"

class GameServer {
 public:
  explicit GameServer(std::string folder, int port = 0);

  const std::string folder;  // of its answers and its rooms
  int port() const { return port_; }
  void poll();

  // Sees the request and the replies of the file, and answers what is to be sent.
  using Rule = std::function<Value(const Value& request, Value replies)>;
  std::map<std::string, Rule, std::less<>> rules;
  Value answersTo(const std::string& request) const;  // what its file says, for a rule of another
  Value filled(const Value& record) const;            // with what a file could not know
  // The same rule, but what its replies say was won is the player's, unless the rule has counted it
  // itself, and he is told of all that he has more or less of than before.
  Rule counting(Rule rule);
  // And for a rule that sends by itself: its reply with those totals, as the mood has them.
  Value settled(Value reply);

  // Who asks, while a rule runs: a connection, and whose account it is (0 before the login).
  int client() const { return asking_; }
  int64_t player() const { return playerOf(asking_); }
  void logIn(int64_t player);  // an older line of his ends
  int64_t playerOf(int client) const;
  int clientOf(int64_t player) const;  // 0 when he is not there
  std::function<void(int client)> onLeft;

  void push(std::string_view message, const Value& record);  // to everybody who is connected
  void push(int client, std::string_view message, const Value& record);
  void sendRaw(std::string_view bytes);  // to everybody, whatever the bytes are
  void goDown();                         // nobody gets through any more
  void comeUp();
  bool silent = false;  // stays connected and says nothing

  void setMood(const std::string& words);  // how it says what it says: see Mood.h
  const Mood& mood() const { return mood_; }
  // Everything it sends is under way for so many seconds, now more and now less, but in order.
  void setLag(double least, double most) { lag_ = {least, most}; }

  std::map<std::string, int, std::less<>> asked;  // how often, by request
  Value lastRequest;
  std::function<void(const std::string& request, const Value& record)> onAsked;
  // What was bought, done and given of the player who asked last. For a new one that is what was
  // there before anybody logged in.
  Value facts = Value::record();
  void turnTo(int64_t player);  // to his facts
  Value factsOf(int64_t player) const;
  std::map<int64_t, Counts> purses;  // by player

 private:
  struct Client {
    FrameReader reader;
    int64_t player = 0;
    std::deque<std::pair<double, std::string>> underWay;  // and when it arrives
  };
  void leave(int client);
  void answer(int client, int id, std::string_view body);
  Value emptyReply(const std::string& request) const;
  Value counted(Value replies);
  Value known(const std::string& words) const;
  void keep(const Value& facts);
  Value& factAt(const std::string& name);
  void send(int client, std::string bytes);

  const Messages messages_;
  Told told_;
  std::unique_ptr<TcpServer> server_;  // none while it is down
  int port_;
  std::map<int, Client> clients_;
  int asking_ = 0;
  Counts before_;  // what he had when he asked
  int64_t factsOf_ = 0;
  std::map<int64_t, Value> factsBy_;  // by player, while others ask
  Mood mood_;
  std::pair<double, double> lag_;
  std::minstd_rand chance_;
};
