// The kinds of fish, kelporaconfig/fish.json.
//
// Each kind has a type. Values that all kinds of a type have in common are in fish-types.json. The
// server can send a fish with another type than its kind has. Then the values of that type replace
// those of the kind.
//
// Coordinates are design pixels, relative to the fish, which looks to the right. If the fish swims
// to the left, they are mirrored with it.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Value.h"
#include "engine/overlap/Shape.h"
#include "module/kelpora/script/room/TouchCircles.h"

// The sign over a fish that shows what it pays: an item, a picture or a figure.
struct FishSign {
  Vec2 pos;
  std::optional<Vec2> mirrored;  // its position at a mirrored fish; by default "pos" is mirrored
  float scale = 1;               // of the whole sign
  int item = 0;                  // its grow id; 0 for none
  std::string picture, figure;
  float artScale = 1;
  Vec2 artPos;
  std::optional<Vec2> ring;  // the position of the bubble behind the picture, if it has one
  bool bobs = false;         // moves up and down
};

struct FishParticle {
  std::string file;
  Vec2 pos;
  float scale = 1;
};

// How a fish is announced: by a banner with a boss, a dragon that flies in, or a strip of text.
struct FishArrival {
  enum class Kind { none, banner, dragon, strip } kind = Kind::none;
  int reward = 0;  // the grow id of an item that the banner shows
};

struct FishKind {
  int id = 0;
  std::string name;         // the name of its figure: game/fish/spine/NAME/NAME
  std::string figure;       // set if it uses the figure of another fish
  std::string chinesename;  // the name that players see
  int type = 0;             // a FishType
  const std::string& figureName() const { return figure.empty() ? name : figure; }

  // --- Value ---
  int point = 0;                 // coins, multiplied by the cannon level
  std::array<int, 2> conches{};  // minimum and maximum, multiplied by the cannon level / 100
  int lockClass = 5;             // the lock prop aims at the fish with the lowest class first
  int lockValue = 0;             // and of those at the one with the highest value; 0 for "point"
  int pickTimes = 1;             // multiplies "point" when a touch has to choose between fish
  int lockRank() const { return lockValue ? lockValue : point; }
  int pickRank() const { return point * pickTimes; }

  // --- Body ---
  float scale = 1, imageFactor = 0.9f;
  float imageScale() const { return scale * imageFactor; }
  Size size{200, 100};
  Vec2 imageOffset, shadowOffset{-5, -15};
  Vec2 aim;                    // the point that locks and hooks aim at
  std::vector<Shape> crash;    // the shapes that bullets hit; if empty, a box of "size"
  std::vector<float> circles;  // the radii of the circles that a touch hits, see TouchCircles
  TouchCircles touchCircles() const { return {size, circles}; }

  // --- Heading ---
  //   free     turns with its path, and is mirrored if it swims to the left
  //   level    never tilts, only looks to the left or to the right
  //   right    always looks to the right
  //   upright  never turns
  enum class Heading { free, level, right, upright } heading = Heading::free;
  bool isFishFlipX = false;  // the picture of the figure looks to the left

  // --- Looks ---
  int z = -1;
  FishParticle particle;
  FishSign sign;
  bool coinCounter = false;    // its sign shows the coins that hits on it have collected
  std::string bossBackground;  // a figure on its body
  std::string ornament;        // a figure behind it
  Vec2 iceScale, icePos;       // the ice around a frozen fish; by default as large as the fish
  Vec2 kingPos;                // the position of "ornament"
  Vec2 dizzyStars{0, 80};
  Vec2 discOffset;      // the position of the disc under a fish in a formation
  float markScale = 1;  // of the marks for targets, stars and ice

  // --- What can be done to it ---
  enum class Target { no, alone, yes };  // alone: only if it isn't in a formation
  Target hook = Target::no, torpedo = Target::no;
  std::string refusesLightning;  // the message if the lightning can't hit it; "" if it can
  bool ignoresFreeze = false;    // the freeze prop doesn't stop it, but an ice bullet does
  bool staysAtTide = false;      // doesn't flee when a tide comes
  double startsLate = 0;         // s that it starts later than the server says

  FishArrival arrival;
  bool alarm = false, bossMusic = false;

  // --- Death. "own" plays the death animation of the figure; "silent" removes it without one ---
  enum class Death { pop, own, silent, lightning, bomb, hole } death = Death::pop;
  double deathDelay = 0, dropDelay = 0;  // s
  std::string armourBreak;               // the particle file for the moment when armour breaks
  std::vector<std::string> voices;
  // The probability that a voice is played, for the player's own catches and for those of others.
  double voiceOwn = 0, voiceOther = 0;

  // --- When it is caught ---
  double share = 1;  // the part of its value that is paid; the rest goes into the lottery
  bool countsForBounty = true;
  std::string plate;       // a row of plates.json, such as "middle 37"; "" to choose it by value
  double rewardPanel = 0;  // s until the panel with the rewards of a boss; 0 for none

  // --- In the encyclopaedia, tasks and introductions ---
  int goldTwin = 0;          // for the king of a gold fish: the id of that gold fish
  int rank = 0;              // 0 ordinary, 1 elite, 2 boss
  bool taskPicture = false;  // tasks for new players show this fish, not a general picture
  bool cardScore = true;     // the introduction of its zone shows its value
};

class TableFish {
 public:
  TableFish();

  const std::vector<FishKind>& records() const { return records_; }
  const FishKind* getRecordById(int id) const;            // null if there is none
  const FishKind* getRecordById(int id, int type) const;  // with the values of another type
  const FishKind* getRecordByName(std::string_view name) const;

  // For the king of a gold fish the id of that gold fish, otherwise the same id.
  int getGoldFishIdByGoldKingFishId(int id) const;

 private:
  std::map<int, Value> types_;
  std::vector<FishKind> records_;
  mutable std::map<std::pair<int, int>, FishKind> retypedKinds_;
};
