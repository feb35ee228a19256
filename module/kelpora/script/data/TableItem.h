// The items that a room shows by name and picture, kelporaconfig/items.json.
#pragma once

#include <array>
#include <string>
#include <vector>

struct RoomItem {
  int id = 0;  // its grow id
  std::string name, description;
  std::string icon;         // "" when it goes by its number
  std::string torpedoAnim;  // of a warhead: its movement of the figure "hedantou"
  std::string beam;         // of a super weapon: that of all its figures

  // --- Won in the room ---
  std::array<int, 2> heap{1, 3};  // one icon falls for each so many, and at most so many do
  float counter = 0;              // where own ones fly to, at the upper edge; 0: to the gun
  bool toGun = false;             // whatever its catch says
  int redModule = 0;              // of the lobby's red dots, which may change with it
  bool ownOnly = false;           // nobody sees those of others
  bool isPushed = false;          // the server tells the new count of common ones by itself

  std::string picture() const;  // where the room has none of its own, that of the lobby
};

class TableItem {
 public:
  TableItem();
  const RoomItem* getRecordById(int id) const;  // null when there is none
  std::string picture(int id) const;            // a diamond for what has none

 private:
  std::vector<RoomItem> records_;
};
