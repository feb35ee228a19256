// A fish that swims along its path. Its position depends only on the room's clock: it is the point
// of the path for the time since the start, mirrored for players in the upper seats. A freeze
// changes this time, moveTo() shifts the path. The appearance and the behaviour are defined by its
// kind, see kelporaconfig/fish.json.
//
// A formation is also one Fish. Its members keep their places in it, and a hit on one of them is a
// hit on all.
#pragma once

#include <map>

#include "engine/core/Shape.h"
#include "module/kelpora/script/fish/FishBody.h"

class FishBadge;
class FishPath;
class Room;

// A fish as the server announces it. Times are in seconds of the room's clock.
struct NewFish {
  int64_t id = 0;
  const FishKind* kind = nullptr;
  int type = 0;  // a FishType; the server may send another one than that of the kind
  const FishPath* path = nullptr;
  Vec2 pathOffset;            // in the server's points
  double startsAt = 0;        // start time; in the past if it already swims
  bool waitsForThaw = false;  // sent during a freeze
  bool isSummoned = false;
  int prizeItemId = 0;  // grow id of the item that it pays; 0 for coins
  int64_t multiplier = 0, coinCounterValue = 0;
  // The members of a formation, each with its id.
  std::vector<std::pair<int64_t, const FishKind*>> members;
  int formationId = 0;
};

class Fish : public Node {
 public:
  Fish(Room& room, const NewFish& newFish);

  const int64_t id;
  const FishKind& kind;
  const int type;
  const int prizeItemId;
  const bool isFormation;  // has more than one member
  const bool isSummoned;   // by a player

  // --- Position, in points of the field ---
  Vec2 aimPoint() const;  // the point for locks and hooks
  // It has been visible, so bullets can hit it.
  bool hasBeenInView() const { return hasBeenInView_; }
  bool isTouchedAt(Vec2 point) const;    // by a finger
  std::vector<Shape> hitShapes() const;  // for hits by bullets, in its own coordinates

  bool isLockedOn = false;  // by the player's own gun

  // --- Hits and effects ---
  void showHit();                        // a bullet has hit it
  void addToCoinCounter(int64_t coins);  // adds the cost of a hit to its coin counter
  // Sets this counter to the server's value, but never decreases it.
  void raiseCoinCounterTo(int64_t coins);
  void setMultiplier(int64_t multiplier);
  // Covers it with ice until that time. The server has stopped it at `frozenAt`, which may be past.
  void freeze(double frozenAt, double thawsAt);
  void stun(double seconds);
  void moveTo(Vec2 position);  // its path continues from there
  // Corrects the time that it has swum, as the server reports it. Small differences are ignored:
  // they are only the delay of the message.
  void adjustSwumSeconds(double swumSeconds);

  // --- Its end. It was removed from the field; its node exists until the animation ends ---
  void flee();  // before a tide
  void die(double delay = 0);
  void spiralInto(Vec2 holePosition);  // in a spiral, into a black hole

  enum class Mark { Ice, Stunned, Hook, Torpedo, Wanted };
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
  // `discFigure` is the disc below a member of a formation; "" for none.
  void addMember(const FishKind& kind, Vec2 offset, const std::string& discFigure);
  Vec2 positionOf(const Member& member) const {
    return isFormation ? member.node.getPosition() : Vec2{};
  }
  void stop(double stoppedAt, double continuesAt);
  void turnTo(float heading);
  void thaw();
  void tint(Color color);
  void removeEffects();
  void showDeath();
  bool isInField(float margin) const;
  FishBadge& badge();  // adds it to a fish that has none

  Room& room_;
  const FishPath* path_;
  Vec2 pathOffset_;
  double startsAt_;
  // The time on its path at which it was stopped last. It may have swum farther on the screen.
  double stopPathTimeOnServer_ = -1e9, stopPathTimeOnScreen_ = -1e9;
  double iceEndsAt_ = 0, stunEndsAt_ = 0;
  bool swimsPastEnd_ = false;  // continues after the end of its path until it is out of sight
  bool hasBeenInView_ = false;
  bool wasBossSignShown_;  // when the whole boss was visible; true if the fish has no sign
  float facing_ = 0;  // 1 as its kind is drawn, -1 if mirrored, in between while it turns around
  double facingUpdatedAt_ = 0;  // the last call of turnTo()
  float halfLength_ = 0;
  std::vector<Member> members_;
  FishBadge* badge_ = nullptr;
  std::map<Mark, Node*> marks_;
};
