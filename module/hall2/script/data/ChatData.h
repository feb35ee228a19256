// Chat messages and notices. A notice of the server moves over the screen: {text, color, level,
// index}. A smaller level is more important. With the cycle -1 it is repeated every intervalTime
// seconds. A player's message is a line: {faceId, playerId, name, toPlayerId, toName, color}.
// ChatLine.h explains faceId. Notices have none, or one from 400 to 499.
#pragma once

#include <map>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ChatData : public Object {
 public:
  ChatData();

  Signal<const Value&> noticeReceived, messageReceived;  // emitted for each one

  // New ones from the server. Those of games that aren't offered are skipped.
  void broadcast(const Value& messages);
  void noticeShown(const Value& notice);  // a notice was shown or queued: restarts its interval
  void emitDueNotices();                  // emits the notices whose interval has ended
  void addMessage(const Value& message);

  // The latest of each kind, the newest at the end.
  const Value& getSystemData() const { return notices_; }
  const Value& getTextData() const { return messages_; }
  void clear();

  // How many seconds a player must wait after a message, or after throwing something, and when he
  // did it last, by the steady clock.
  static constexpr double kMinRepeatSeconds = 5;
  double sentAt = -kMinRepeatSeconds - 1, thrownAt = sentAt;

  // An item that players can throw: {icon, vla}. vla is the VIP level that it needs.
  // getGoldUseZoneId() is what it costs in the current room.
  static const Value& getThing(int faceId);
  static int64_t getGoldUseZoneId();
  static void showTips();  // tells the player that he has too little gold for it

  const Value table;  // hall2/res/talk/talk.json: phrases, expressions, colours, titles

  // Notices that a screen hadn't shown when it closed. The next screen starts with them.
  Value pendingNotices = Value::list();

  void resetData() {
    pendingNotices = Value::list();
    cyclicNotices_.clear();
    clear();
  }

 private:
  // By index, with the second it was shown.
  std::map<int64_t, std::pair<Value, int64_t>> cyclicNotices_;
  Value notices_ = Value::list(), messages_ = Value::list();
};
