// One fish on its way. Where it is follows from the room's clock alone: its path at the time since
// it set off, mirrored once for who sits above. A freeze moves that time, the server's word for its
// place moves the path. What it looks like and how it behaves is its kind's,
// kelporaconfig/fish.json.
//
// A formation is one fish, too: its members keep their places about it, and whoever meets one of
// them has met them all.
#pragma once

#include <array>

#include "engine/overlap/Shape.h"
#include "module/kelpora/script/fish/FishBody.h"

class FishBadge;
class FishPath;
class Room;

// As the server announces it. Times are seconds of the room's clock.
struct Spawn {
  int64_t id = 0;
  const FishKind* kind = nullptr;
  int type = 0;  // a FishType
  const FishPath* path = nullptr;
  Vec2 offset;                // of its path, in the server's points
  double starts = 0;          // when it sets off; earlier than now for one on its way
  bool waitsForThaw = false;  // sent during a freeze
  bool summoned = false;
  int secondary = 0;  // what it pays, by its grow id; 0: coins
  int64_t score = 0, monkeyCoin = 0;
  // Of a formation: its members, one after the other.
  std::vector<std::pair<int64_t, const FishKind*>> members;
  int formation = 0;
};

class Fish : public Node {
 public:
  Fish(Room& room, const Spawn& spawn);

  const int64_t id;
  const FishKind& kind;
  const int type;
  const int secondary;
  const bool isFormation;  // of more than one
  const bool summoned;     // by a player

  // --- Where it is, in points of the field ---
  Vec2 aim() const;                        // where locks and hooks take hold
  bool isInView() const { return seen_; }  // has come in, so bullets can meet it
  bool isTouchedAt(Vec2 point) const;      // by a finger
  std::vector<Shape> outline() const;      // what bullets hit, in its own coordinates

  bool isLocked = false;  // by the gun of whoever plays here

  // --- What happens to it ---
  void flinch();               // a bullet has hit it
  void gather(int64_t coins);  // one that counts what its hits have cost
  void gathered(int64_t all);  // as the server has counted it; never less than is on show
  void setScore(int64_t score);
  // In ice until then. The server has seen it stop at `since`, which may be a while ago.
  void freeze(double since, double until);
  void stun(double seconds);
  void moveTo(Vec2 place);       // and its way goes on from there
  void hasSwum(double seconds);  // as the server says; a little less is its word's time on the way

  // --- Its end: off the field already, it goes when its show ends ---
  void flee();  // before a tide
  void die(double delay = 0);
  void sink(Vec2 hole);  // round and round into a black hole

  enum class Mark { Ice, Stars, Hook, Torpedo, Wanted };
  void wear(Mark mark, bool on = true);

  bool swim();  // to where it is by now; false when it has left
  bool isStopped() const;
  void shift(double seconds);  // the room's clock is a new one, so many ahead

 private:
  // Each of a formation has a node of its own, which keeps its place; one alone is the fish itself.
  struct Member {
    Node& node;
    FishBody& body;
    Vec2 berth;
  };
  void addMember(const FishKind& kind, Vec2 berth, const std::string& disc);
  Vec2 placeOf(const Member& member) const {
    return isFormation ? member.node.getPosition() : Vec2{};
  }
  void stop(double since, double until);
  void turn(float heading);
  void thaw();
  void tint(Color color);
  void undress();
  void end();
  bool isIn(float margin) const;

  Room& room_;
  const FishPath* path_;
  Vec2 offset_;
  double starts_;
  double stoppedAt_ = -1e9, shownAt_ = -1e9;  // on its path, as the server counts and as seen here
  double iceUntil_ = 0, starsUntil_ = 0;
  bool runsOn_ = false;  // behind the end of its path, until it is out of sight
  bool seen_ = false;
  bool isSigned_;      // a boss that stands wholly in sight is pointed out, once
  float facing_ = 0;   // 1 as its kind is drawn, -1 mirrored, between them while it turns round
  double turned_ = 0;  // when
  float halfLength_ = 0;
  std::vector<Member> members_;
  FishBadge* badge_ = nullptr;
  std::array<Node*, 5> marks_{};
};
