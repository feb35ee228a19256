// A fish that swims along its path. Its position depends only on the room's clock: it is the point
// of the path for the time since the start, mirrored for players in the upper seats. A freeze
// changes this time, moveTo() shifts the path. The appearance and the behaviour are defined by its
// kind, see kelporaconfig/fish.json.
//
// A formation is also one Fish. Its members keep their places in it, and a hit on one of them is a
// hit on all.
#pragma once

#include <map>

#include "engine/overlap/Shape.h"
#include "module/kelpora/script/fish/FishBody.h"

class FishBadge;
class FishPath;
class Room;

// A fish as the server announces it. Times are in seconds of the room's clock.
struct Spawn {
  int64_t id = 0;
  const FishKind* kind = nullptr;
  int type = 0;  // a FishType
  const FishPath* path = nullptr;
  Vec2 offset;                // of its path, in the server's points
  double startsAt = 0;        // start time; in the past if it already swims
  bool waitsForThaw = false;  // sent during a freeze
  bool isSummoned = false;
  int prizeItem = 0;  // grow id of the item that it pays; 0 for coins
  int64_t score = 0, monkeyCoin = 0;
  // The members of a formation, each with its id.
  std::vector<std::pair<int64_t, const FishKind*>> members;
  int formation = 0;
};

class Fish : public Node {
 public:
  Fish(Room& room, const Spawn& spawn);

  const int64_t id;
  const FishKind& kind;
  const int type;
  const int prizeItem;
  const bool isFormation;  // has more than one member
  const bool isSummoned;   // by a player

  // --- Position, in points of the field ---
  Vec2 aimPoint() const;                      // the point for locks and hooks
  bool isInView() const { return wasSeen_; }  // it has been visible, so bullets can hit it
  bool isTouchedAt(Vec2 point) const;         // by a finger
  std::vector<Shape> outline() const;         // for hits by bullets, in its own coordinates

  bool isLocked = false;  // by the player's own gun

  // --- Hits and effects ---
  void flinch();                       // a bullet has hit it
  void addToCounter(int64_t coins);    // adds the cost of a hit to its coin counter
  void raiseCounterTo(int64_t coins);  // the server's value for this counter, which never decreases
  void setScore(int64_t score);
  // Covers it with ice until that time. The server has stopped it at `since`, which may be past.
  void freeze(double since, double until);
  void stun(double seconds);
  void moveTo(Vec2 position);  // its path continues from there
  // Corrects the time that it has swum, as the server reports it. Small differences are ignored:
  // they are only the delay of the message.
  void correctStart(double seconds);

  // --- Its end. It was removed from the field; its node exists until the animation ends ---
  void flee();  // before a tide
  void die(double delay = 0);
  void sink(Vec2 hole);  // in a spiral, into a black hole

  enum class Mark { Ice, Stars, Hook, Torpedo, Wanted };
  void setMark(Mark mark, bool isOn = true);

  bool swim();  // moves it to its current position; false if it has left
  bool isStopped() const;
  void shiftTimes(double seconds);  // adds this to all times, after the room's clock was changed

 private:
  // Each member of a formation has a separate node at its place. For a single fish this is the
  // Fish.
  struct Member {
    Node& node;
    FishBody& body;
    Vec2 offset;
  };
  void addMember(const FishKind& kind, Vec2 offset, const std::string& disc);
  Vec2 positionOf(const Member& member) const {
    return isFormation ? member.node.getPosition() : Vec2{};
  }
  void stop(double since, double until);
  void turn(float heading);
  void thaw();
  void tint(Color color);
  void removeEffects();
  void showDeath();
  bool isInField(float margin) const;
  FishBadge& badge();  // adds it to a fish that has none

  Room& room_;
  const FishPath* path_;
  Vec2 offset_;
  double startsAt_;
  // The time on its path at which it was stopped: for the server, and as visible here.
  double stoppedPathTime_ = -1e9, shownPathTime_ = -1e9;
  double iceUntil_ = 0, starsUntil_ = 0;
  bool swimsPastEnd_ = false;  // continues after the end of its path until it is out of sight
  bool wasSeen_ = false;
  bool hadBossSign_;     // the boss sign was shown: once, when the whole boss is visible
  float facing_ = 0;     // 1 as its kind is drawn, -1 if mirrored, in between while it turns around
  double turnedAt_ = 0;  // time of the last change
  float halfLength_ = 0;
  std::vector<Member> members_;
  FishBadge* badge_ = nullptr;
  std::map<Mark, Node*> marks_;
};
