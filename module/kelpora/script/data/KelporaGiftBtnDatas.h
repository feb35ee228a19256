// The buttons in a room for events, on the left, and for gift packs, on the right. They are defined
// in event-buttons.json, gift-buttons.json and by the zone. The visible event with the highest rank
// and the pack with the highest rank have separate places with a countdown.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Value.h"

struct Zone;
enum class Topic;

struct GiftButton {
  std::string btnImage, name;
  std::string funcType;  // the server's name for it
  // What it opens: a popup of the room, a window of the lobby or a topic.
  std::string popup, opener;
  std::optional<Topic> topic;
  std::string outdated;  // the message if the topic isn't downloaded: a room can't do that
  std::string stateKey;  // the feature whose switch and red dot it uses; "" for none
  int rank = 0;
  int groupType = 0;       // for packs: the group of the shop's items
  int64_t limitTimes = 0;  // for packs: the server time in ms when the offer ends
};

class KelporaGiftBtnDatas {
 public:
  KelporaGiftBtnDatas();

  std::vector<GiftButton> leftButtons() const;
  std::vector<GiftButton> rightButtons(const Zone& zone) const;  // empty if the zone has no packs
  std::vector<GiftButton> promoted() const;                      // the event first

  // An end time of 0 means that the offer is over.
  void setGiftBagTime(int groupType, int64_t endTime) { endTimes_[groupType] = endTime; }

  Value records = Value::record();  // the server's records of offered packs, by popup

 private:
  std::vector<GiftButton> events() const, gifts() const;  // by rank

  std::vector<GiftButton> events_, gifts_;
  std::map<int, int64_t> endTimes_;
};
