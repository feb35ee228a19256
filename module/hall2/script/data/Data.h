// The lobby's data, in one store for each topic: the mailbox, the shop, the player. data() gives
// access to all stores.
//
// A message manager passes a server's reply to the store. The store keeps it as records, updates
// the red dots that depend on it and sends its `changed` signal. Views observe the signal, read the
// records and redraw. If a value can be calculated from a record, write a function for it instead
// of storing it as well.
//
// To use a store, include its header. This file includes only PlayerStore.h, so a change to any
// other store rebuilds only the files that use it.
#pragma once

#include <forward_list>
#include <functional>
#include <memory>
#include <vector>

#include "module/hall2/script/data/PlayerStore.h"

struct Data {
  Data();

  void applyLogin(const Value& reply);
  void resetData();  // before each login, and on the way back to the login screen

 private:
  // Creates a store. Defined in Data.cpp, the only file that includes all stores.
  template <class Store, class... Args>
  Store& addStore(Args&&... args);
  // The same for a store of the player's data: Data::resetData() also resets this store.
  template <class Store, class... Args>
  Store& addResettableStore(Args&&... args);
  std::forward_list<std::shared_ptr<void>> stores_;  // destroyed in reverse order of creation
  std::vector<std::function<void()>> resetFunctions_;

 public:
  class ChannelData& channelData = addStore<ChannelData>();
  class CsvData& csv = addStore<CsvData>();
  class SwitchData& switches = addStore<SwitchData>();
  PlayerStore& player = addResettableStore<PlayerStore>();
  class OfferData& offers = addResettableStore<OfferData>();
  class TopicData& eventTopics = addStore<TopicData>();
  class GamesData& games = addResettableStore<GamesData>();
  class LoginData& login = addStore<LoginData>();
  class IndulgeData& playTime = addResettableStore<IndulgeData>();
  class SeaTaskData& seaTasks = addResettableStore<SeaTaskData>();
  class TreasureHuntData& treasureHunt = addResettableStore<TreasureHuntData>();
  class ZoneData& zoneRecords = addResettableStore<ZoneData>();
  class FishRooms& fishRooms = addResettableStore<FishRooms>();
  class ShopData& shop = addResettableStore<ShopData>();
  class RankData& rank = addResettableStore<RankData>();
  class ReliefAllData& relief = addResettableStore<ReliefAllData>();  // the relief centre
  class MailData& mail = addResettableStore<MailData>();
  class TaskData& task = addResettableStore<TaskData>();
  class WelfareData& welfare = addResettableStore<WelfareData>(player);
  class ExMallData& exchangeMall = addResettableStore<ExMallData>();
  class InviteData& invites = addResettableStore<InviteData>();
  class ChatData& chat = addResettableStore<ChatData>();
  // The activity centre, and the newcomer centre.
  class ActiveData &activeData = addResettableStore<ActiveData>("btnActivity"),
                   &newerTopic = addResettableStore<ActiveData>("btnNewPlayerAct");
};

Data& data();
