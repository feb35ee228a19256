// The skins of cannons, kelporaconfig/skins.json: their looks, and what the lock and the fury prop
// do with each.
#pragma once

#include <cstdint>

#include "engine/core/Geometry.h"
#include "module/kelpora/script/data/Wardrobe.h"

// How a cannon shoots while a prop runs.
struct PropShots {
  int fireFrequencyAddedPercent = 0;
  int ghostNum = 1;        // barrels, each with a fish of its own
  int passThroughNum = 0;  // fish that a bullet passes through
  double costMuti = 1;     // of a shot's cost
  double DeadProb = 1;     // divides what wings add to it

  // Of a plain shot's cost, with wings that add so many percent.
  double multiple(int surcharge) const { return costMuti * (1 + surcharge / DeadProb / 100); }
};

int64_t roundedUp(double price);  // what skins and wings make of one, in whole coins or diamonds

struct CannonSkin : Wearable {
  std::string spineName;  // its figure
  float bodyScale = 0.7f;
  std::string seatName;  // the figure of its base; "" for none
  float seatScale = 0.7f;
  Vec2 gameSeatAddPos, gamePaoAddPos;           // moved by
  std::string bulletImage, violentBulletImage;  // the second "" for the same
  float bulletScale = 0.5f;
  std::string bombAnim;  // where a bullet hits
  float bombScale = 1;
  int bombFrameSpeed = 15;
  std::string fireSound = "SendBullet";
  double skillcut = 1;  // of the diamond price of the common props

  bool autoLock = true;  // fury locks a fish as well; else the shots go where the finger is
  PropShots lock, fury;
  const PropShots& shots(int prop) const;  // plain ones for any other prop
};

class TableCannonSkin {
 public:
  TableCannonSkin();
  const std::vector<CannonSkin>& getRecords() const { return records_; }
  const CannonSkin* getRecordById(int growId) const;  // null when there is none
  const CannonSkin& worn(int growId) const;           // the first one for an unknown id
  std::vector<const CannonSkin*> getOrderCannon() const;

 private:
  std::vector<CannonSkin> records_;
};
