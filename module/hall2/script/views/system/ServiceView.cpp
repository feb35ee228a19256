// How to contact the customer service. This depends on the channel: res/service/contacts.json has
// rows for some channels, and one for all others.
#include "host/Host.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/utils/Contacts.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/util/VQInterface.h"

namespace {

class ServiceView : public ViewBase {
 public:
  ServiceView() : ViewBase("hall2/res/service/LayerService.csb") {}

 protected:
  void onCreate() override {
    closeByMask();
    contact_ = serviceContacts();
    showCommunities();
    showService();
    const bool showsOnlyService =
        contact_["onlyService"].toBool() || data().channelData.ishideService();
    for (const char* panel : {"Panel_wx", "Panel_wxc", "Panel_qq"})
      setShown(panel, !showsOnlyService);
    setShown("Panel_serviceQQ", showsOnlyService);
  }

 private:
  // Groups and news for players.
  void showCommunities() {
    const std::string account = contact_["account"].toText(), group = contact_["group"].toText();
    setText("Text_wx", contact_["accountName"].toText() + account);
    setText("Text_qq", "客服QQ群:" + group);
    if (contact_.has("accountPicture"))
      setPicture("Panel_wx/Image_5", contact_["accountPicture"].toText());
    if (contact_.has("groupPicture")) setPicture("Image_6", contact_["groupPicture"].toText());
    copyOnClick("Button_copyWX", account);
    copyOnClick("Button_copyWXC", contact_["news"].toText());
    copyOnClick("Button_copyQQ", group);
    saveOnClick("Button_saveWX", contact_["saved"].toText(), "wx.jpg");
    saveOnClick("Button_saveWXC", "hall2/res/service/wx_gzh.jpgno", "wx_gzh.jpg");
    const std::string link = contact_["link"].toText();
    setShown("Button_saveQQ", !link.empty());
    click("Button_saveQQ", SoundCue::Open, [link] {
      if (!host().openUrl(link)) newTip("不支持该平台");
    });
  }

  void showService() {
    const std::string qqNumber = serverConfig().text("qq"), telephone = serverConfig().text("tel");
    setText("Text_qqNum", qqNumber);
    setText("Text_telNum", telephone);
    copyOnClick("Image_qqNum", qqNumber);
    copyOnClick("Image_telNum", telephone);
    click("Button_qq", SoundCue::Open,
          [] { vqInterface().call("orderToService", {{"link", serverConfig().text("qqurl")}}); });
    for (const char* name : {"Button_qq", "Text_serviceQQ", "Image_qqNum"})
      setShown(name, !contact_["onlyTelephone"].toBool());
  }

  void copyOnClick(std::string_view button, const std::string& text) {
    click(button, SoundCue::Open, [text] {
      if (!vqInterface().copyToClipboard(text)) newTip("不支持该平台");
    });
  }
  void saveOnClick(std::string_view button, const std::string& picture, const std::string& name) {
    click(button, SoundCue::Open, [=] { vqInterface().savePicture(picture, name); });
  }

  Value contact_;
};

}  // namespace

REGISTER_VIEW(ServiceView);
