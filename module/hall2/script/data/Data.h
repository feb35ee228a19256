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
  void resetData();  // on the way back to the login screen

 private:
  // Creates a store. Defined in Data.cpp, the only file that includes all stores.
  template <class Store, class... Args>
  Store& addStore(Args&&... args);
  // The same for a store of the player's data: Data::resetData() also resets this store.
  template <class Store, class... Args>
  Store& addPlayerStore(Args&&... args);
  std::forward_list<std::shared_ptr<void>> stores_;  // destroyed in reverse order of creation
  std::vector<std::function<void()>> resets_;

 public:
  class ChannelData& channelData = addStore<ChannelData>();
  class CsvData& csv = addStore<CsvData>();
  class SwitchData& switches = addStore<SwitchData>();
  PlayerStore& player = addPlayerStore<PlayerStore>();
  class OfferData& offers = addPlayerStore<OfferData>();
  class TopicData& topics = addStore<TopicData>();
  class GamesData& games = addPlayerStore<GamesData>();
  class LoginData& login = addStore<LoginData>();
  class IndulgeData& indulge = addPlayerStore<IndulgeData>();
  class SeaTaskData& seaTasks = addPlayerStore<SeaTaskData>();
  class TreasureHuntData& treasureHunt = addPlayerStore<TreasureHuntData>();
  class ZoneData& zones = addPlayerStore<ZoneData>();
  class FishRooms& fishRooms = addPlayerStore<FishRooms>();
  class ShopData& shop = addPlayerStore<ShopData>();
  class ShowAwardData& showAward = addStore<ShowAwardData>();
  class RankData& rank = addPlayerStore<RankData>();
  class ReliefAllData& relief = addPlayerStore<ReliefAllData>();
  class MailData& mail = addPlayerStore<MailData>();
  class TaskData& task = addPlayerStore<TaskData>();
  class WelfareData& welfare = addPlayerStore<WelfareData>(player);
  class ExMallData& change = addPlayerStore<ExMallData>();
  class InviteData& invites = addPlayerStore<InviteData>();
  class ChatData& chat = addPlayerStore<ChatData>();
  class ActiveData &activeData = addPlayerStore<ActiveData>("btnActivity"),
                   &newerTopic = addPlayerStore<ActiveData>("btnNewPlayerAct");
};

Data& data();
