// How to contact the customer service. This depends on the channel: res/service/contacts.json has
// rows for some channels, and one for all others.
#include "host/Host.h"
#include "module/hall2/script/component/Contacts.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Fills the window from two sources: the contacts row gives the communities and their pictures,
// and the server configuration gives the QQ and telephone numbers. Both halves are filled first,
// and then onCreate decides which panels are visible. The buttons go through two helpers, one that
// copies a text and one that saves a picture.
class ServiceView : public ViewBase {
 public:
  ServiceView() : ViewBase("hall2/res/service/LayerService.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap();
    // Must come before the two methods below, which read contacts_.
    contacts_ = serviceContacts();
    showCommunities();
    showService();
    // Either source is enough to hide the communities. Panel_serviceQQ is shown exactly when the
    // three other panels are hidden.
    const bool showsOnlyService =
        contacts_["onlyService"].toBool() || data().channelData.ishideService();
    for (const char* panelName : {"Panel_wx", "Panel_wxc", "Panel_qq"})
      setShown(panelName, !showsOnlyService);
    setShown("Panel_serviceQQ", showsOnlyService);
  }

 private:
  // Groups and news for players.
  void showCommunities() {
    const std::string weChatAccount = contacts_["account"].toText(),
                      qqGroup = contacts_["group"].toText();
    setText("Text_wx", contacts_["accountName"].toText() + weChatAccount);
    setText("Text_qq", "客服QQ群:" + qqGroup);
    // A row without its own picture keeps the one from the layout. The same holds for the group
    // picture.
    if (contacts_.has("accountPicture"))
      setPicture("Panel_wx/Image_5", contacts_["accountPicture"].toText());
    if (contacts_.has("groupPicture")) setPicture("Image_6", contacts_["groupPicture"].toText());
    copyOnClick("Button_copyWX", weChatAccount);
    copyOnClick("Button_copyWXC", contacts_["news"].toText());
    copyOnClick("Button_copyQQ", qqGroup);
    savePictureOnClick("Button_saveWX", contacts_["saved"].toText(), "wx.jpg");
    savePictureOnClick("Button_saveWXC", "hall2/res/service/wx_gzh.jpgno", "wx_gzh.jpg");
    // Without a link the button is hidden. The handler still gets its own copy of the link,
    // because this local is gone by the time of a tap.
    const std::string link = contacts_["link"].toText();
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
    // The link is read from the configuration at the tap, while the two numbers above are read
    // once, when the window opens.
    click("Button_qq", SoundCue::Open,
          [] { vqInterface().call("orderToService", {{"link", serverConfig().text("qqurl")}}); });
    // With onlyTelephone the QQ controls disappear and the telephone number stays.
    for (const char* name : {"Button_qq", "Text_serviceQQ", "Image_qqNum"})
      setShown(name, !contacts_["onlyTelephone"].toBool());
  }

  void copyOnClick(std::string_view buttonName, const std::string& text) {
    click(buttonName, SoundCue::Open, [text] {
      if (!vqInterface().copyToClipboard(text)) newTip("不支持该平台");
    });
  }
  void savePictureOnClick(std::string_view buttonName, const std::string& picturePath,
                          const std::string& fileName) {
    // Both strings are captured by value, since the references may no longer be valid when the
    // button is tapped.
    click(buttonName, SoundCue::Open, [=] { vqInterface().savePicture(picturePath, fileName); });
  }

  Value contacts_;
};

}  // namespace

REGISTER_VIEW(ServiceView);
