// Invited VIP players enter how they can be contacted, once, and get a gift for it. The form is in
// a separate window, or on a page of the VIP shop.
#include "engine/ui/TextField.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/public/script/utils/Validate.h"
#include "module/sdk/util/VQInterface.h"

namespace {

constexpr size_t kMaxContactLength = 30;

class VipCerForm : public ViewBase {
 public:
  explicit VipCerForm(std::string layout = "hall2/res/VipShopLayer/VIPCER/VIPCERForm.csb")
      : ViewBase(std::move(layout)) {}

 protected:
  void onCreate() override {
    fillPanel("Panel_items", "Panel_item",
              itemsOf(data().player.getPlayer()["privilegeAuthPopupInfo"]), showItem);
    click("Button_Award", SoundCue::Open, [this] { submitContact(); });
    click("Image_wxB", SoundCue::Open,
          [] { vqInterface().savePicture("hall2/res/service/wx.jpgno", "wx.jpg"); });
  }
  virtual void onContactSent() {}

 private:
  std::string enteredText(const char* field) const { return part<TextField>(field).getText(); }

  void submitContact() {
    const std::string mobile = enteredText("Text_mobile"), wechat = enteredText("Text_wechat"),
                      qq = enteredText("Text_qq");
    if (!mobile.empty() && !isMobileNumber(mobile)) return newTip("请填写正确的手机号");
    if (wechat.size() > kMaxContactLength || (!wechat.empty() && !isWeChatAccount(wechat)))
      return newTip("请填写正确的微信号");
    if (qq.size() > kMaxContactLength || (!qq.empty() && !isOnlyNumber(qq)))
      return newTip("请填写正确的QQ号");
    if (mobile.empty() && wechat.empty() && qq.empty()) return newTip("请填写联系方式");
    // Not claim(), since the gift may contain VIP credits, which aren't shown as an item.
    askServer(
        *this, "privilege_auth_get_award", {{"mobile", mobile}, {"wechat", wechat}, {"qq", qq}},
        [this](const Value&) {
          setClaimButton(part<Button>("Button_Award"), AwardState::Claimed, {}, {"", "", "已认证"});
          onContactSent();
        },
        {}, [](const Value& reply) { addAndShowItems(ShopData::getResetItems(reply)); });
  }
};

class VipCerView : public VipCerForm {
 public:
  VipCerView() : VipCerForm("hall2/res/VipShopLayer/VIPCER/VIPCERNode.csb") {}

 private:
  void onCreate() override {
    VipCerForm::onCreate();
    pressOnEnterKey("Button_Award");
    if (data().player.getPlayer()["privilegeAuthPopupInfo"]["secondConfirm"].toBool())
      click("Button_close", SoundCue::Close, [this] {
        newDialog(
            *this, "关闭后将无法再次进行特权认证，是否放弃认证和奖励", [this] { removeSelf(); },
            [] {}, {"放弃", "继续认证"});
      });
  }
  void onContactSent() override {
    closeBy("Button_close");  // the player no longer loses anything by closing it
    if (ViewBase* rewardView = hall().getView("CurrentAwardView"))
      rewardView->onClose.connect(this, [this] { removeSelf(); });
  }
};

}  // namespace

REGISTER_VIEW(VipCerForm);
REGISTER_VIEW(VipCerView);
