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

  void loggedIn(const Value& reply);
  void resetData();  // on the way back to the login screen

 private:
  // Creates a store. Defined in Data.cpp, the only file that includes all stores.
  template <class Store, class... With>
  Store& keep(With&&... with);
  // The same for a store of the player's data: Data::resetData() also resets this store.
  template <class Store, class... With>
  Store& own(With&&... with);
  std::forward_list<std::shared_ptr<void>> stores_;  // destroyed in reverse order of creation
  std::vector<std::function<void()>> resets_;

 public:
  class ChannelData& channelData = keep<ChannelData>();
  class CsvData& csv = keep<CsvData>();
  class SwitchData& switches = keep<SwitchData>();
  PlayerStore& player = own<PlayerStore>();
  class OfferData& offers = own<OfferData>();
  class TopicData& topics = keep<TopicData>();
  class GamesData& games = own<GamesData>();
  class LoginData& login = keep<LoginData>();
  class IndulgeData& indulge = own<IndulgeData>();
  class SeaTaskData& seaTasks = own<SeaTaskData>();
  class TreasureHuntData& treasureHunt = own<TreasureHuntData>();
  class ZoneData& zones = own<ZoneData>();
  class FishRooms& fishRooms = own<FishRooms>();
  class ShopData& shop = own<ShopData>();
  class ShowAwardData& showAward = keep<ShowAwardData>();
  class RankData& rank = own<RankData>();
  class ReliefAllData& relief = own<ReliefAllData>();
  class MailData& mail = own<MailData>();
  class TaskData& task = own<TaskData>();
  class WelfareData& welfare = own<WelfareData>(player);
  class ExMallData& change = own<ExMallData>();
  class InviteData& invites = own<InviteData>();
  class ChatData& chat = own<ChatData>();
  class ActiveData &activeData = own<ActiveData>("btnActivity"),
                   &newerTopic = own<ActiveData>("btnNewPlayerAct");
};

Data& data();
