// The services of the program. To add a service, include its header and add a line below.
#include "module/Service.h"
#include "module/config/config.h"
#include "module/game/controller/MainController.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/managers/ShowAwardData.h"
#include "module/hall2/script/pb/HallCmd.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/DownloadManager.h"
#include "module/sdk/network/NetworkHelper.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/ConnectManager.h"
#include "module/sdk/pb/KeepAlive.h"
#include "module/sdk/pb/Outbox.h"
#include "module/sdk/pb/PBManager.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "module/sdk/ui/VQToast.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"
#include "module/upgrade/script/AppUpgrade.h"
#include "module/upgrade/script/UpgradeManager.h"

// The first call constructs the service. If its constructor calls another of these functions, that
// service is finished and kept first, and therefore deleted later. Two constructors must not need
// each other: an instance is only known once it is complete, so they would call each other without
// end.
AppUpgrade& appUpgrade() { return service<AppUpgrade>(); }
// A restart deletes this object too, so the next call reads the settings again.
// App::startProgram() then puts the address and key that App was given back in.
Config& config() { return service<Config>(); }
ConnectManager& connectManager() { return service<ConnectManager>(); }
// Finds the manager by the name of the request, so callers don't need to know which one handles
// it. The record and the callback are moved on to it.
void cmd(std::string_view request, Value record, const Object* owner, BaseMsg::ReplyCallback done,
         BaseMsg::SendMode sendMode) {
  // Only the side effect matters here. Later calls find the existing instance, and after a restart
  // this line creates a new one.
  service<HallCmd>();  // creates the lobby's message managers before the first request
  pbManager().managerOf(request).send(request, std::move(record), owner, std::move(done), sendMode);
}
// Don't keep the returned reference across a restart: it would refer to the deleted instance.
Data& data() { return service<Data>(); }
DownloadManager& downloadManager() { return service<DownloadManager>(); }
Hall& hall() { return service<Hall>(); }
ShowAwardData& itemDelivery() { return service<ShowAwardData>(); }
KeepAlive& keepAlive() { return service<KeepAlive>(); }
LoginManager& loginManager() { return service<LoginManager>(); }
MainController& mainController() { return service<MainController>(); }
// Instances are told apart by type alone, so another function that returns service<Event>() would
// share this one.
Event& netEventDispatch() { return service<Event>(); }
NetworkHelper& networkHelper() { return service<NetworkHelper>(); }
Outbox& outbox() { return service<Outbox>(); }
PayWayManager& payWayManager() { return service<PayWayManager>(); }
PBManager& pbManager() { return service<PBManager>(); }
RedManager& redManager() { return service<RedManager>(); }
// App::endProgram() calls this first, while the other services still exist. If nothing has used it
// before, it is created just then.
RoomEntry& roomEntry() { return service<RoomEntry>(); }
SceneStack& sceneStack() { return service<SceneStack>(); }
ServerConfigManager& serverConfig() { return service<ServerConfigManager>(); }
SoundManager& soundManager() { return service<SoundManager>(); }
UpgradeManager& upgradeManager() { return service<UpgradeManager>(); }
Util& util() { return service<Util>(); }
VQInterface& vqInterface() { return service<VQInterface>(); }
VQSDK& vqsdk() { return service<VQSDK>(); }
VQToast& vqToast() { return service<VQToast>(); }
