/*
 * Fills one list with the agreement and another with the privacy policy, then sets up the buttons
 * according to how the view was opened. Agreeing removes the view and announces the choice as an
 * event. The view does not call saveAcceptance() itself, but a later opening uses
 * isAcceptanceSaved() to choose its buttons.
 */
#include "module/upgrade/script/views/XieyiView.h"

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "engine/node/Label.h"
#include "engine/scene/Director.h"
#include "engine/ui/ListView.h"
#include "host/Host.h"
#include "module/public/script/event/NetEventDispatch.h"

namespace {

constexpr const char* kAcceptedSetting = "STATE_AGREE";

// Reads a text and replaces the names of the app and of the company with those of this edition.
std::string editionText(const char* file) {
  const auto& facts = host().facts;
  std::string text = files().read(file).value_or("");
  if (!facts.copyright.empty()) text = replaceAll(text, "本公司", facts.copyright);
  return replaceAll(text, "Tessarin", facts.appTitle);
}

}  // namespace

REGISTER_VIEW(XieyiView);

// Anything but "ok" counts as not accepted, including the "not" of a refusal.
bool XieyiView::isAcceptanceSaved() { return userDefault().getString(kAcceptedSetting) == "ok"; }

void XieyiView::saveAcceptance(bool accepted) {
  userDefault().set(kAcceptedSetting, accepted ? "ok" : "not");
}

void XieyiView::onCreate() {
  fillList("ListView_1", editionText("upgrade/res/agreement.txt"));
  std::string privacyText = editionText("upgrade/res/privacy.txt");
  if (host().facts.appTitle == "Tessarin")
    privacyText += files().read("upgrade/res/contact.txt").value_or("");
  fillList("ListView_2", privacyText);
  click("Button_yh", [this] { showPage(1); });
  click("Button_ys", [this] { showPage(2); });
  click("Button_agree", [this] {
    // Keeps the view alive until the event is dispatched, since removeSelf() may drop the last
    // other reference to it.
    const Ref<ViewBase> self(this);
    removeSelf();
    netEventDispatch().dispatch(NetEventName::CONTIUNE_GAME, {{"STATE_AGREE", "ok"}});
  });
  showPage(int(arguments()["tab"].toInt(1)));
  // At the first start Button_ju ends the program. The return skips the setup below, where the
  // same button only closes the view.
  if (arguments()["isFirst"].toBool()) return click("Button_ju", [] { director().quit(); });

  const bool isAgreed = isAcceptanceSaved();
  setShown("Button_agree", !isAgreed);
  setShown("Button_ju", !isAgreed);
  setShown("Button_sure", isAgreed);
  closeBy("Button_ju", "Image_mask");
  closeBy("Button_sure");
}

void XieyiView::fillList(const char* listName, const std::string& text) {
  auto& list = part<ListView>(listName);
  const float width = list.getContentSize().width;
  // One row per paragraph, since the whole text would be too large for one texture.
  for (const std::string& paragraph : split(text, "\n")) {
    // A blank line of the text stays as a row of its own, with one space in it.
    auto row = make<Label>(paragraph.empty() ? " " : paragraph, 20, Color{230, 246, 255});
    row->setTextArea({width - 20, 0});
    list.push(std::move(row));
  }
}

void XieyiView::showPage(int pageNumber) {
  setShown("ListView_1", pageNumber == 1);
  setShown("ListView_2", pageNumber == 2);
  part("Image_btnbg")
      .setPositionX(part(pageNumber == 1 ? "Button_yh" : "Button_ys").getPositionX());
}
