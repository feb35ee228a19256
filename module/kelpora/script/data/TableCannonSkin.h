// The skins of cannons, kelporaconfig/skins.json: their appearance, and how they shoot while the
// lock or the fury prop is active.
#pragma once

#include <cstdint>

#include "engine/core/Geometry.h"
#include "module/kelpora/script/data/Wardrobe.h"

// How a cannon shoots while a prop is active.
struct PropShotRules {
  int fireFrequencyAddedPercent = 0;
  int ghostNum = 1;        // barrels; each aims at a separate fish
  int passThroughNum = 0;  // fish that a bullet passes through
  double costMuti = 1;     // multiplies the cost of a shot
  double DeadProb = 1;     // divides the percentage that wings add to the cost

  // The cost as a multiple of a plain shot. `surchargePercent` is what the wings add, in percent.
  double costFactor(int surchargePercent) const {
    return costMuti * (1 + surchargePercent / DeadProb / 100);
  }
};

int64_t roundedUp(double price);  // a price after all factors, in whole coins or diamonds

struct CannonSkin : Wearable {
  std::string spineName;  // its figure
  float bodyScale = 0.7f;
  std::string seatName;  // the figure of its base; "" for none
  float seatScale = 0.7f;
  Vec2 gameSeatAddPos, gamePaoAddPos;           // offsets of the base and of the barrel
  std::string bulletImage, violentBulletImage;  // for plain shots, and for fury; "" for the same
  float bulletScale = 0.5f;
  std::string bombAnim;  // the net where a bullet hits
  float bombScale = 1;
  int bombFrameSpeed = 15;
  std::string fireSound = "SendBullet";
  double propPriceFactor = 1;  // multiplies the diamond price of the common props

  // Whether the fury prop also locks on a fish. If not, the shots go where the finger is.
  bool autoLock = true;
  PropShotRules lockShotRules, furyShotRules;
  const PropShotRules& shotRules(int activePropId) const;  // normal ones for any other prop
};

class TableCannonSkin {
 public:
  TableCannonSkin();
  const std::vector<CannonSkin>& getRecords() const { return records_; }
  const CannonSkin* getRecordById(int growId) const;  // null if there is none
  const CannonSkin& skinOrDefault(int growId) const;  // the first skin if there is none
  std::vector<const CannonSkin*> getOrderCannon() const;

 private:
  std::vector<CannonSkin> records_;
};
