// The lobby's stores. A message manager hands a reply to its store, which turns it into records
// once, keeps them, lights the red dot that follows from them and sends changed(). Views observe
// that, read the records and redraw. What can be told from a record is a function, not another
// record.
#pragma once

#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ExMallData.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/IndulgeData.h"
#include "module/hall2/script/data/InviteData.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/data/MailData.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/PlayerStore.h"
#include "module/hall2/script/data/RankData.h"
#include "module/hall2/script/data/ReliefAllData.h"
#include "module/hall2/script/data/SeaTaskData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/ShowAwardData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TaskData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/data/TreasureHuntData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/hall2/script/data/ZoneData.h"

struct Data {
  ChannelData channelData;
  CsvData csv;
  SwitchData switches;
  PlayerStore player;
  OfferData offers;
  TopicData topics;
  GamesData games;
  LoginData login;
  IndulgeData indulge;
  SeaTaskData seaTasks;
  TreasureHuntData treasureHunt;
  ZoneData zones;
  FishRooms fishRooms;
  ShopData shop;
  ShowAwardData showAward;
  RankData rank;
  ReliefAllData relief;
  MailData mail;
  TaskData task;
  WelfareData welfare{player};
  ExMallData change;
  InviteData invites;
  ChatData chat;
  ActiveData activeData{"btnActivity"}, newerTopic{"btnNewPlayerAct"};

  void loggedIn(const Value& reply);

  void resetData() {  // back to the login screen
    indulge.resetData();
    offers = {};
    player.resetData();
    games.resetData();
    zones.resetData();
    rank.resetData();
    relief.resetData();
    mail.resetData();
    task.resetData();
    welfare.resetData();
    change.resetData();
    invites.resetData();
    chat.resetData();
    activeData.resetData();
    newerTopic.resetData();
  }
};

Data& data();
