// The kinds of fish, kelporaconfig/fish.json. Some columns have other names than the fields here:
// TableFish.cpp lists them. For example, "crash" sets hitShapes.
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

#include "engine/core/Shape.h"
#include "engine/core/Value.h"
#include "module/kelpora/script/data/TouchCircles.h"

// The sign over a fish that shows what it pays: an item, a picture or a figure.
struct FishSign {
  Vec2 pos;
  std::optional<Vec2> mirroredPos;  // its position at a mirrored fish; by default "pos" is mirrored
  float scale = 1;                  // of the whole sign
  int itemId = 0;                   // its grow id; 0 for none
  std::string picture, figure;
  float artScale = 1;             // of the item, picture or figure alone
  Vec2 artPos;                    // its position in the sign
  std::optional<Vec2> bubblePos;  // the position of the bubble behind the picture, if it has one
  bool bobs = false;              // moves up and down
};

struct FishParticle {
  std::string file;
  Vec2 pos;
  float scale = 1;
};

// How a fish is announced: by a banner with a boss, a dragon that flies in, or a strip of text.
struct FishArrival {
  enum class Style { none, banner, dragon, strip } style = Style::none;
  int rewardItemId = 0;  // the grow id of an item that the banner shows
};

struct FishKind {
  int id = 0;
  std::string name;         // the name of its figure: game/fish/spine/NAME/NAME
  std::string figure;       // set if it uses the figure of another fish
  std::string chinesename;  // the name that players see
  int type = 0;             // a FishType
  const std::string& figureName() const { return figure.empty() ? name : figure; }

  // --- Value ---
  int baseValue = 0;                // coins, multiplied by the cannon level
  std::array<int, 2> conchRange{};  // minimum and maximum, multiplied by the cannon level / 100
  int lockClass = 5;                // the lock prop aims at the fish with the lowest class first
  int lockValue = 0;    // and of those at the one with the highest value; 0 for baseValue
  int touchFactor = 1;  // multiplies baseValue when a touch has to choose between fish
  int lockPriority() const { return lockValue ? lockValue : baseValue; }
  int touchPriority() const { return baseValue * touchFactor; }

  // --- Body ---
  float scale = 1, imageFactor = 0.9f;
  float imageScale() const { return scale * imageFactor; }
  Size size{200, 100};
  Vec2 imageOffset, shadowOffset{-5, -15};
  Vec2 aimPoint;                  // the point that locks and hooks aim at
  std::vector<Shape> hitShapes;   // the shapes that bullets hit; if empty, a box of "size"
  std::vector<float> touchRadii;  // the radii of the circles that a touch hits, see TouchCircles
  TouchCircles touchCircles() const { return {size, touchRadii}; }

  // --- Heading ---
  //   free     turns with its path, and is mirrored if it swims to the left
  //   level    never tilts, only looks to the left or to the right
  //   right    always looks to the right
  //   upright  never turns
  enum class Orientation { free, level, right, upright } orientation = Orientation::free;
  bool isFishFlipX = false;  // the picture of the figure looks to the left

  // --- Looks ---
  int zOrder = -1;
  FishParticle particle;
  FishSign sign;
  bool hasCoinCounter = false;  // its sign shows the coins that hits on it have collected
  std::string frontFigure;      // a figure on its body
  std::string backFigure;       // a figure behind it
  Vec2 iceScale, icePos;        // the ice around a frozen fish; by default as large as the fish
  Vec2 backFigurePos;
  Vec2 dizzyStarsOffset{0, 80};
  Vec2 discOffset;      // the position of the disc under a fish in a formation
  float markScale = 1;  // of the marks for targets of the hook and of torpedoes

  // --- What can be done to it ---
  enum class Targetable { no, alone, yes };  // alone: only if it isn't in a formation
  Targetable targetableByHook = Targetable::no, targetableByTorpedo = Targetable::no;
  std::string lightningRefusalText;  // the message if the lightning can't hit it; "" if it can
  bool ignoresFreeze = false;        // the freeze prop doesn't stop it, but an ice bullet does
  bool staysAtTide = false;          // doesn't flee when a tide comes
  double startDelay = 0;             // s that it starts later than the server says

  FishArrival arrival;
  bool hasAlarm = false, hasBossMusic = false;

  // --- Death. "own" plays the death animation of the figure; "silent" removes it without one ---
  enum class Death { pop, own, silent, lightning, bomb, hole } death = Death::pop;
  double deathDelay = 0, dropDelay = 0;  // s
  bool hasArmour = false;                // players can break its armour before they catch it
  std::vector<std::string> voices;
  // The probability that a voice is played, for the player's own catches and for those of others.
  double ownVoiceChance = 0, otherVoiceChance = 0;

  // --- When it is caught ---
  double paidFraction = 1;  // the part of its value that is paid; the rest goes into the lottery
  bool countsForBounty = true;
  // A row of plates.json, such as "middle 37". "" chooses it by the value of the fish, "level" by
  // the won coins; "none" for no plate.
  std::string plate;
  double rewardPanelDelay = 0;  // s until the panel with the rewards of a boss; 0 for none

  // --- In the encyclopaedia, tasks and introductions ---
  int goldFishId = 0;           // for the king of a gold fish: the id of that gold fish
  int rank = 0;                 // 0 ordinary, 1 elite, 2 boss
  bool hasTaskPicture = false;  // tasks for new players show this fish, not a general picture
  bool isValueShown = true;     // the introduction of its zone shows its value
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
  std::map<int, Value> typeRows_;
  std::vector<FishKind> records_;
  mutable std::map<std::pair<int, int>, FishKind> retypedKinds_;
};
