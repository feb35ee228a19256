// The lobby's stores. A message manager hands a reply to its store, which turns it into records
// once, keeps them, lights the red dot that follows from them and sends changed(). Views observe
// that, read the records and redraw. What can be told from a record is a function, not another
// record.
//
// Who uses a store includes its header; all know the player's. So a change to one of them rebuilds
// only those who ask it.
#pragma once

#include <forward_list>
#include <functional>
#include <memory>
#include <vector>

#include "module/hall2/script/data/PlayerStore.h"

struct Data {
  Data();

  void loggedIn(const Value& reply);
  void resetData();  // back to the login screen

 private:
  template <class Store, class... With>
  Store& keep(With&&... with);  // in Data.cpp, which alone knows them all
  template <class Store, class... With>
  Store& own(With&&... with);  // the same, and its resetData() empties it for the next player
  std::forward_list<std::shared_ptr<void>> stores_;  // the last one goes first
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
