// The older form for the player's identity, for builds that ask for it in the lobby. It also
// explains what the identity means for the player.
#include <algorithm>

#include "engine/core/Text.h"
#include "engine/ui/TextField.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/IndulgeData.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// Two to ten Chinese characters.
bool isChineseName(const std::string& text) {
  return text.size() >= 6 && text.size() <= 30 &&
         std::ranges::all_of(text, [](unsigned char byte) { return byte >= 127; });
}

// 17 digits and a check digit, which may be an X.
bool isIdentityNumber(const std::string& text) {
  return text.size() == 18 && text.find_first_not_of("0123456789") >= 17 &&
         std::string_view("0123456789Xx").find(text.back()) != std::string_view::npos;
}

// Younger than 18, by the date of birth within the number.
bool isMinor(const std::string& identityNumber) {
  constexpr int64_t kAdultAge = 18'00'00;  // years, months, days, as in the date 20240131
  const std::string today = replaceAll(VQTimeUtil::getCurrentServerDateString(), "-", "");
  return Value(identityNumber.substr(6, 8)).toInt() > Value(today).toInt() - kAdultAge;
}

class IndulgeView : public ViewBase {
 public:
  IndulgeView() : ViewBase("hall2/res/indulge/IndulgeView.csb") {}

 protected:
  void onCreate() override {
    click("Button_confirm", SoundCue::Close, [this] { submit(); });
    pressOnEnterKey("Button_confirm");
    click("Button_SuccConfirm", SoundCue::Close, [this] { hall().openInstead(*this, "showSign"); });
    click("Button_FailConfirm", SoundCue::Close, [this] { setShown("Failground", false); });
    click("Button_ChildConfirm", SoundCue::Close, [this] { setShown("Childground", false); });
  }
  void onExit() override { data().playTime.isReal = true; }

 private:
  void submit() {
    const std::string name = part<TextField>("TextField_name").getText(),
                      identityNumber = part<TextField>("TextField_num").getText();
    if (!isChineseName(name)) return newTip("名字输入有误");
    if (!isIdentityNumber(identityNumber)) return newTip("身份证号码输入格式错误");
    askServer(
        *this, "real_name", {{"realName", name}, {"identityCard", identityNumber}},
        [this, identityNumber](const Value&) {
          setShown("Registerground", false);
          setShown("Successground", true);
          setShown("Childground", isMinor(identityNumber));
        },
        {}, {}, [this](const Value&) { setShown("Failground", true); });
  }
};

}  // namespace

REGISTER_VIEW(IndulgeView);
