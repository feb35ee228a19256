// What is said. A notice of the server runs over the screen: {text, color, level, index}, where
// smaller levels matter more; one with the cycle -1 comes again every intervalTime seconds. What a
// player says is a line: {faceId, playerId, name, toPlayerId, toName, color}; ChatLine.h tells what
// a faceId stands for. Notices have none, or one from 400 to 499.
#pragma once

#include <map>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ChatData : public Object {
 public:
  ChatData();

  Signal<const Value&> notice, line;  // one by one

  void broadcast(const Value& told);  // notices and lines, but those of games that are not offered
  void shown(const Value& notice);    // or it waits to be: its interval begins anew
  void repeat();                      // tells those whose interval is over
  void say(const Value& line);

  // The last ones of each, the newest at the end.
  const Value& getSystemData() const { return notices_; }
  const Value& getTextData() const { return lines_; }
  void clear();

  // Who has just said something waits a moment before the next; who threw something, too. By the
  // steady clock.
  static constexpr double kPause = 5;
  double saidAt = -kPause - 1, thrownAt = saidAt;

  // What can be thrown at somebody, {icon, vla} with the VIP level that it takes, and what that
  // costs in the room where the player is.
  static const Value& getThing(int faceId);
  static int64_t getGoldUseZoneId();
  static void showTips();  // there is too little gold for it

  const Value words;  // hall2/res/talk/talk.json: phrases, expressions, colours, titles

  // What a screen had not shown when it went; the next one begins with it.
  Value waiting = Value::list();

  void resetData() {
    waiting = Value::list();
    cyclic_.clear();
    clear();
  }

 private:
  std::map<int64_t, std::pair<Value, int64_t>> cyclic_;  // by index, with the second it was shown
  Value notices_ = Value::list(), lines_ = Value::list();
};
