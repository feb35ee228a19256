// The items that a room shows by name and picture, kelporaconfig/items.json.
#pragma once

#include <string>
#include <vector>

struct RoomItem {
  int id = 0;  // its grow id
  std::string name, description;
  std::string icon;         // "" when it goes by its number
  std::string torpedoAnim;  // of a warhead: its movement of the figure "hedantou"

  std::string picture() const {
    return "game/" + (icon.empty() ? "items/" + std::to_string(id) + ".png" : icon);
  }
};

class TableItem {
 public:
  TableItem();
  const RoomItem* getRecordById(int id) const;  // null when there is none
  std::string picture(int id) const;            // a diamond for what has none

 private:
  std::vector<RoomItem> records_;
};
