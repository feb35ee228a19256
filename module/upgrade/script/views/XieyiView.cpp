// The user agreement and the privacy policy, before the first start goes on. Who does not agree
// leaves the program.
#include "engine/core/Text.h"
#include "engine/draw/Label.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"
#include "engine/ui/ListView.h"
#include "host/Host.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/upgrade/script/mvc/ViewBase.h"

namespace {

// The texts name the app and the company by words that each edition replaces.
std::string edition(const char* file) {
  const auto& facts = host().facts;
  std::string text = files().read(file).value_or("");
  if (!facts.copyright.empty()) text = replaceAll(text, "本公司", facts.copyright);
  return replaceAll(text, "Tessarin", facts.appTitle);
}

class XieyiView : public ViewBase {
 public:
  XieyiView() : ViewBase("hall2/res/login/LayerXieyi.csb") {}

 protected:
  void onCreate() override {
    fill("ListView_1", edition("upgrade/res/agreement.txt"));
    std::string privacy = edition("upgrade/res/privacy.txt");
    if (host().facts.appTitle == "Tessarin")
      privacy += files().read("upgrade/res/contact.txt").value_or("");
    fill("ListView_2", privacy);
    click("Button_yh", [this] { showTab(1); });
    click("Button_ys", [this] { showTab(2); });
    click("Button_agree", [this] {
      const Ref<ViewBase> open(this);
      removeSelf();
      netEventDispatch().dispatch(NetEventName::CONTIUNE_GAME, {{"STATE_AGREE", "ok"}});
    });
    click("Button_ju", [] { director().quit(); });
    RefreshSize();
    showTab(int(arguments()["tab"].toInt(1)));
  }

 private:
  void fill(const char* list, const std::string& text) {
    auto& view = part<ListView>(list);
    const float width = view.getContentSize().width;
    // One row a paragraph: a text of pages would be too large for one picture.
    for (const std::string& paragraph : split(text, "\n")) {
      auto row = make<Label>(paragraph.empty() ? " " : paragraph, 20, Color{70, 50, 40});
      row->setBox({width - 20, 0});
      view.push(std::move(row));
    }
  }

  void showTab(int tab) {
    part("ListView_1").setVisible(tab == 1);
    part("ListView_2").setVisible(tab == 2);
    part("Image_btnbg").setPositionX(part(tab == 1 ? "Button_yh" : "Button_ys").getPositionX());
  }
};

}  // namespace

REGISTER_VIEW(XieyiView);
