#include "module/hall2/script/data/Data.h"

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
#include "module/hall2/script/data/RankData.h"
#include "module/hall2/script/data/ReliefAllData.h"
#include "module/hall2/script/data/SeaTaskData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TaskData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/data/TreasureHuntData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/hall2/script/data/ZoneData.h"

template <class Store, class... Args>
Store& Data::addStore(Args&&... args) {
  return *static_cast<Store*>(stores_.emplace_front(std::make_shared<Store>(args...)).get());
}

template <class Store, class... Args>
Store& Data::addResettableStore(Args&&... args) {
  Store& store = addStore<Store>(args...);
  resetFunctions_.push_back([&store] { store.resetData(); });
  return store;
}

Data::Data() = default;

void Data::applyLogin(const Value& reply) {
  player.applyLogin(reply);
  if (!reply["playerInfo"]) return;  // after a reconnection the server may omit it
  login.lastLoginReply = reply;
  switches.setFuncs(reply["functions"]);
  offers.set_redPacket(reply["redPacket"]);
}

void Data::resetData() {
  for (const auto& reset : resetFunctions_) reset();
}
