// Every kind of fish, kelporaconfig/fish.json. A kind has a type, and what all of one type have in
// common stands once, with the types. The server may send a kind in another type than its own: then
// that type's word counts before the kind's.
//
// Points are design pixels in the fish's own frame, its nose to the right; those with a y are
// mirrored with it, unless a name says otherwise.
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

// What hangs over a fish to tell what it gives: an item, a picture or a figure, in a bubble or not.
struct FishSign {
  Vec2 pos;
  std::optional<Vec2> mirrored;  // where it stands then, if that is no mirror image
  float scale = 1;               // of all of it
  int item = 0;
  std::string picture, figure;
  float artScale = 1;
  Vec2 artPos;
  std::optional<Vec2> ring;  // the bubble behind it
  bool bobs = false;
};

struct FishParticle {
  std::string file;
  Vec2 pos;
  float scale = 1;
};

// What announces it: a banner with the picture of a boss, the entrance of a dragon, or a strip.
struct FishArrival {
  enum class Kind { none, banner, dragon, strip } kind = Kind::none;
  int reward = 0;  // an item that it gives, by its grow id
};

struct FishKind {
  int id = 0;
  std::string name;         // its figure is game/fish/spine/NAME/NAME
  std::string figure;       // that of another fish; "" for its own
  std::string chinesename;  // as players know it
  int type = 0;             // a FishType
  const std::string& figureName() const { return figure.empty() ? name : figure; }

  // --- What it is worth ---
  int point = 0;                 // coins, times the cannon's level
  std::array<int, 2> conches{};  // least and most, times the level / 100
  int lockClass = 5;             // which ones auto-lock takes first, from 1
  int lockValue = 0;             // and which within the class; 0: by its points
  int pickTimes = 1;             // of its points, where a finger has several to choose from
  int lockRank() const { return lockValue ? lockValue : point; }
  int pickRank() const { return point * pickTimes; }

  // --- Body ---
  float scale = 1, imageFactor = 0.9f;
  float imageScale() const { return scale * imageFactor; }
  Size size{200, 100};
  Vec2 imageOffset, shadowOffset{-5, -15};
  Vec2 aim;                    // where locks and hooks take hold
  std::vector<Shape> crash;    // what bullets hit; without any the whole size
  std::vector<float> circles;  // what fingers hit, as radii of a chain
  TouchCircles touchCircles() const { return {size, circles}; }

  // --- Heading ---
  // Free ones turn with their path, and are mirrored while that leads to the left. Level ones only
  // look left or right, those to the right never left, upright ones never turn.
  enum class Heading { free, level, right, upright } heading = Heading::free;
  bool isFishFlipX = false;  // its figure looks to the left

  // --- Looks ---
  int z = -1;
  FishParticle particle;
  FishSign sign;
  bool coinCounter = false;    // counts the coins that its hits gather
  std::string bossBackground;  // a figure on its body
  std::string ornament;        // one behind it
  Vec2 iceScale, icePos;       // without a scale the ice is as large as the fish
  Vec2 kingPos;                // of a fish king's ornament
  Vec2 dizzyStars{0, 80};
  Vec2 discOffset;  // under it, as one of a formation
  float markScale = 1;

  // --- What can be done to it ---
  enum class Target { no, alone, yes };  // alone: when it swims without a formation
  Target hook = Target::no, torpedo = Target::no;
  std::string refusesLightning;  // the tip that says so
  bool ignoresFreeze = false;    // the prop; an ice bullet still holds it
  bool staysAtTide = false;      // when the others flee
  double startsLate = 0;         // s after its time

  FishArrival arrival;
  bool alarm = false, bossMusic = false;

  // --- Death: it pops, plays its own, is simply gone, or takes others along ---
  enum class Death { pop, own, silent, lightning, bomb, hole } death = Death::pop;
  double deathDelay = 0, dropDelay = 0;  // s
  std::string armourBreak;               // particles
  std::vector<std::string> voices;
  double voiceOwn = 0, voiceOther = 0;  // how probable one is, for the own catch and another's

  // --- Its catch ---
  double share = 1;  // of its worth is paid; the rest goes into the lottery
  bool countsForBounty = true;
  std::string plate;       // a row of plates.json in place of that for its points: "middle 37"
  double rewardPanel = 0;  // s until that of a boss; 0: none

  // --- Cards and books ---
  int goldTwin = 0;          // of a king: the kind whose king it is
  int rank = 0;              // 0 ordinary, 1 elite, 2 boss
  bool taskPicture = false;  // a newcomer's task shows it, and not just any fish
  bool cardScore = true;     // the introduction of its zone tells its worth
};

class TableFish {
 public:
  TableFish();

  const std::vector<FishKind>& records() const { return records_; }
  const FishKind* getRecordById(int id) const;  // null when there is none
  const FishKind* getRecordById(int id, int type) const;
  const FishKind* getRecordByName(std::string_view name) const;

  // A king counts as the gold fish whose king it is; any other kind as itself.
  int getGoldFishIdByGoldKingFishId(int id) const;

 private:
  std::map<int, Value> types_;
  std::vector<FishKind> records_;
  mutable std::map<std::pair<int, int>, FishKind> inOtherTypes_;
};
