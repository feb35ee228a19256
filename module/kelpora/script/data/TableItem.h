// Names and pictures of items in a room, kelporaconfig/items.json.
#pragma once

#include <array>
#include <string>
#include <vector>

struct RoomItem {
  int id = 0;  // its grow id
  std::string name, description;
  std::string icon;                  // "" if the file name is the id
  std::string torpedoAnim;           // for a torpedo: the animation of the figure "hedantou"
  std::string superWeaponAnimation;  // for a super weapon: the animation of all its figures

  // --- Won in the room ---
  std::array<int, 2> heap{1, 3};  // how many are shown by one icon, and the most icons
  // The x of the point at the upper edge that the player's own ones fly to. 0 for the gun.
  float targetX = 0;
  bool alwaysFliesToGun = false;       // always to the gun, even if the catch names a target
  int redDotModule = 0;                // a module of the lobby whose red dot may change with it
  bool isVisibleToWinnerOnly = false;  // other players don't see it
  // For normal catches, the server sends the new total separately.
  bool isTotalSentSeparately = false;

  std::string picture() const;  // that of the lobby if the room has none
};

class TableItem {
 public:
  TableItem();
  const RoomItem* getRecordById(int id) const;  // null if there is none
  std::string picture(int id) const;            // a diamond if it has none

 private:
  std::vector<RoomItem> records_;
};
