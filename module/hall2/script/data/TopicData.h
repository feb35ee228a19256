// The timed topics, each a package of its own that is downloaded when it is wanted: which one is
// current, its version, and from which cannon level on a player sees it. The server's records stand
// in the player record.
#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

enum class Topic { Active, Small, Elf };

class TopicData : public Object {
 public:
  Signal<Topic> changed;

  void update(Topic topic, const Value& news);  // the fields that have changed

  static std::string getVersion(Topic topic);  // "2.15"; "0.0" for none
  static int getGroup(Topic topic);            // which of its packages
  static int getMinCannonLevel(Topic topic);
  static int getCoinSkin();  // how the main topic's coin looks
  static std::string getFolderName(Topic topic);
  static Value getFigure(Topic topic);  // {skeleton, movement} of its button, if it has one
  // As the server's games are described: {gameId, gameName, gameOpen, major, minor, …}. With the
  // version known now, or the one given.
  static Value getVersionInfo(Topic topic, const std::string& version = {});
  static Value getVdqInfo();  // the same of another package that is no topic
};
