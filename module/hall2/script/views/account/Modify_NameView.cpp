// Changes the player's name. A guest's first change is free.
#include "engine/ui/TextField.h"
#include "module/hall2/script/component/kit.h"

namespace {

// Checks the length of the name, asks for confirmation with the price, and only then sends it.
// Success closes the window, while a refusal empties the field and leaves it open for another try.
class Modify_NameView : public ViewBase {
 public:
  Modify_NameView() : ViewBase("hall2/res/Personal/Modify_Name.csb") {}

 protected:
  void onCreate() override {
    setText("Text_cost", isChangeFree() ? "首次修改免费" : "消耗20钻石");
    click("Button_qrxg", SoundCue::Open, [this] { submitName(); });
    pressOnEnterKey("Button_qrxg");
  }

 private:
  // Goes by the guest word in the current name, so a name that still contains it stays free.
  static bool isChangeFree() {
    return data().player.getPlayer()["nick"].toText().find("游客") != std::string::npos;
  }

  void submitName() {
    // A Chinese character takes three bytes, so this allows two to seven of them, or 6 to 21 plain
    // letters.
    constexpr size_t kMinNameBytes = 6, kMaxNameBytes = 21;  // as the server counts them
    const std::string name = part<TextField>("name").getText();
    if (name.empty()) return newTip("请输入修改的名字！");
    if (name.size() < kMinNameBytes || name.size() > kMaxNameBytes)
      return newTip("名字长度不符合规范！");
    newDialog(*this, isChangeFree() ? "首次修改昵称免费，确定修改？" : "确认消耗20钻石更改昵称？",
              [this, name] {
                askServer(
                    *this, "modify_nick", {{"nick", name}}, [this](const Value&) { removeSelf(); },
                    {}, {}, [this](const Value&) { part<TextField>("name").setText(""); });
              });
  }
};

}  // namespace

REGISTER_VIEW(Modify_NameView);
