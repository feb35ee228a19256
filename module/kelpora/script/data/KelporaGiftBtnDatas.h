// The buttons at the sides of a room that lead to events, on the left, and to gift packs, on the
// right: kelporaconfig/gift-buttons.json, and each zone's own packs. Of those on show the highest
// event and the highest pack stand in a place of their own, with a countdown.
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
  std::string funcType;  // by which the server knows it
  // Where it leads: a popup of the room, a window of the lobby or a topic.
  std::string popup, opener;
  std::optional<Topic> topic;
  std::string outdated;  // a room is no place to download a topic in: what is said instead
  std::string stateKey;  // the switch of its feature, and its red dot; "" for none
  int rank = 0;
  int groupType = 0;       // of a pack: the shop's goods in it
  int64_t limitTimes = 0;  // of a pack: server ms when it ends
};

class KelporaGiftBtnDatas {
 public:
  KelporaGiftBtnDatas();

  std::vector<GiftButton> left() const;
  std::vector<GiftButton> right(const Zone& zone) const;  // none in a zone without own packs
  std::vector<GiftButton> promoted() const;               // the event first

  void setGiftBagTime(int groupType, int64_t endTime) { ends_[groupType] = endTime; }  // 0: over

  Value records = Value::record();  // of the packs on offer, by the popups that sell them

 private:
  std::vector<GiftButton> events() const, gifts() const;  // by rank

  std::vector<GiftButton> events_, gifts_;
  std::map<int, int64_t> ends_;
};
