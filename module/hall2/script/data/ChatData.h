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
  void addMessagesAndNotices(const Value& messages);
  // A notice was shown or queued: restarts its interval.
  void restartRepeatTimer(const Value& notice);
  void emitDueNotices();  // emits the notices whose interval has ended
  void addPlayerMessage(const Value& message);

  // The latest of each kind, the newest at the end.
  const Value& getSystemData() const { return notices_; }
  const Value& getTextData() const { return messages_; }
  void clearHistory();

  // How many seconds a player must wait after a message, or after throwing something, and when he
  // did it last, by the steady clock.
  static constexpr double kMinRepeatSeconds = 5;
  double messageSentAt = -kMinRepeatSeconds - 1, itemThrownAt = messageSentAt;

  // An item that players can throw: {icon, vla}. vla is the VIP level that it needs.
  // getGoldUseZoneId() is what it costs in the current room.
  static const Value& getThrownItem(int faceId);
  static int64_t getGoldUseZoneId();

  const Value resources;  // hall2/res/talk/talk.json: phrases, expressions, colours, titles

  // Notices that a screen hadn't shown when it closed. The next screen starts with them.
  Value unshownNotices = Value::list();

  void resetData() {
    unshownNotices = Value::list();
    cyclicNotices_.clear();
    clearHistory();
  }

 private:
  // By index, with the second it was shown.
  std::map<int64_t, std::pair<Value, int64_t>> cyclicNotices_;
  Value notices_ = Value::list(), messages_ = Value::list();
};
