// The services of the program. Another one is its header and its line.
#include "module/App.h"
#include "module/config/config.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/MyApp.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/pb/HallCmd.h"
#include "module/public/script/core/MainController.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/utils/RedManager.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/ConnectManager.h"
#include "module/sdk/network/DownloadManager.h"
#include "module/sdk/pb/PBManager.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "module/sdk/ui/VQToast.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"
#include "module/upgrade/script/AppUpgrade.h"
#include "module/upgrade/script/libs/NetworkHelper.h"
#include "module/upgrade/script/managers/ServerConfigManager.h"
#include "module/upgrade/script/managers/UpgradeManager.h"

AppUpgrade& appUpgrade() { return App::service<AppUpgrade>(); }
Config& config() { return App::service<Config>(); }
ConnectManager& connectManager() { return App::service<ConnectManager>(); }
void cmd(std::string_view request, Value record, const Object* owner, BaseMsg::Reply reply) {
  App::service<HallCmd>().send(request, std::move(record), owner, std::move(reply));
}
Data& data() { return App::service<Data>(); }
DownloadManager& downloadManager() { return App::service<DownloadManager>(); }
Hall& hall() { return App::service<Hall>(); }
LoginManager& loginManager() { return App::service<LoginManager>(); }
MainController& mainController() { return App::service<MainController>(); }
Event& netEventDispatch() { return App::service<Event>(); }
NetworkHelper& networkHelper() { return App::service<NetworkHelper>(); }
PayWayManager& payWayManager() { return App::service<PayWayManager>(); }
PBManager& pbManager() { return App::service<PBManager>(); }
RedManager& redManager() { return App::service<RedManager>(); }
SceneStack& sceneStack() { return App::service<SceneStack>(); }
ServerConfigManager& serverConfig() { return App::service<ServerConfigManager>(); }
SoundManager& soundManager() { return App::service<SoundManager>(); }
UpgradeManager& upgradeManager() { return App::service<UpgradeManager>(); }
Util& util() { return App::service<Util>(); }
VQInterface& vqInterface() { return App::service<VQInterface>(); }
VQSDK& vqsdk() { return App::service<VQSDK>(); }
VQToast& vqToast() { return App::service<VQToast>(); }
