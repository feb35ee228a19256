#include "module/hall2/script/pb/ActiveMsgManager.h"

#include "module/hall2/script/data/Data.h"

ActiveMsgManager::ActiveMsgManager() : BaseMsg("hall2/res/pb/PBActive.pb") {
  on("active_shop_info", [](const Value& reply) { data().shop.setShopActiveData(reply); });
}
