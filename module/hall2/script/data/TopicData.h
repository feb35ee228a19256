// The timed topics. Each is a separate package, which is downloaded when the player opens it. Here
// are its number, its version, and the cannon level that a player needs to see it. The server's
// records are in the player record.
#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

enum class Topic { Active, Small, Elf };

class TopicData : public Object {
 public:
  Signal<Topic> changed;

  void update(Topic topic, const Value& fields);  // the fields that have changed

  static std::string getVersion(Topic topic);  // "2.15"; "0.0" if there is none
  static int getGroup(Topic topic);            // the number of its current package
  static int getMinCannonLevel(Topic topic);
  static int getCoinSkin();  // the number of the main topic's coin picture
  static std::string getFolderName(Topic topic);
  static Value getFigure(Topic topic);  // {skeleton, animation} of its button, if it has one
  // The topic in the form of the server's games: {gameId, gameName, gameOpen, major, minor, …}. By
  // default with its known version.
  static Value getVersionInfo(Topic topic, const std::string& version = {});
  static Value getVdqInfo();  // the same for "vdq", which isn't a topic
};
