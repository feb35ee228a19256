// The timed topics: events with a theme. Each is a separate package, which is downloaded when the
// player opens it. Here are its number, its version, and the cannon level that a player needs to
// see it. The server's records are in the player record.
#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

enum class EventTopic { Main, Small, Elf };

class TopicData : public Object {
 public:
  Signal<EventTopic> changed;

  void update(EventTopic topic, const Value& fields);  // the fields that have changed

  static std::string getVersion(EventTopic topic);  // "2.15"; "0.0" if there is none
  static int getPackageId(EventTopic topic);        // the number of its current package
  static int getMinCannonLevel(EventTopic topic);
  static int getCoinPictureNumber();  // the number of the main topic's coin picture
  static std::string getFolderName(EventTopic topic);
  // {skeleton, animation} of its button, if it has one.
  static Value getButtonAnimation(EventTopic topic);
  // The topic in the form of the server's games: {gameId, gameName, gameOpen, major, minor, …}. By
  // default with its known version.
  static Value getVersionInfo(EventTopic topic, const std::string& version = {});
  static Value getVdqInfo();  // the same for the event "vdq", which isn't a topic
};
