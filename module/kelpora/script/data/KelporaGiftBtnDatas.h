// The buttons in a room for events, on the left, and for gift packs, on the right. They are defined
// in event-buttons.json, gift-buttons.json and by the zone. The visible event and the pack with the
// highest priority are promoted: they have separate places with a countdown.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Value.h"

struct Zone;
enum class EventTopic;

struct OfferButton {
  std::string btnImage, name;
  std::string funcType;  // the server's name for it
  // What it opens: a popup of the room, a window of the lobby or a topic.
  std::string popupKey, windowName;
  std::optional<EventTopic> topic;
  std::string updateNeededText;  // the message if the topic must be updated: a room can't do that
  std::string stateKey;          // the feature whose switch and red dot it uses; "" for none
  int priority = 0;
  int groupType = 0;    // for packs: the group of the shop's items
  int64_t endTime = 0;  // for packs: the server time in ms when the offer ends
};

class KelporaGiftBtnDatas {
 public:
  KelporaGiftBtnDatas();

  // Both without the promoted button.
  std::vector<OfferButton> eventButtons() const;
  std::vector<OfferButton> packButtons(const Zone& zone) const;  // empty if the zone has no packs
  std::vector<OfferButton> promotedButtons() const;              // the event first

  // An end time of 0 means that the offer is over.
  void setGiftBagTime(int groupType, int64_t endTime) { endTimeByGroup_[groupType] = endTime; }

  Value packRecords = Value::record();     // the server's records of offered packs, by popup
  std::set<std::string> waitingPopupKeys;  // popups that open as soon as nothing covers the room

 private:
  std::vector<OfferButton> visibleEvents() const, offeredPacks() const;  // by priority

  std::vector<OfferButton> events_, packs_;
  std::map<int, int64_t> endTimeByGroup_;
};
