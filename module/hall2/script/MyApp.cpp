/*
 * Runs the lobby as an application whose views are found by name. An opener is looked up in
 * openers.json, checked against its switch and turned into a view, or into "ComingView" if no such
 * view is registered. The main controller gets callbacks that lead back to the lobby, or to the
 * login in single mode.
 */
#include "module/hall2/script/MyApp.h"

#include "engine/file/Files.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/views/CurrentAwardView.h"
#include "module/public/script/core/MainController.h"

namespace {

const std::string kViews = "hall2.script.views";

}  // namespace

Hall::Hall()
    : AppBase({{kViews}, "LoginView", "hall2", 2}),
      openers_(files().readJson("hall2/res/json/openers.json")) {
  mainController().isSingle = [] { return data().games.isSingle(); };
  mainController().showHall = [this] {
    if (data().games.isSingle())
      showLogin();
    else
      replaceScene("HallView");
  };
}

void Hall::showLogin() {
  mainController().disconnect();
  data().resetData();
  mainController().uninit();
  replaceScene("LoginView", {{"autoLogin", false}});
}

void Hall::open(std::string_view opener, const Value& arguments) {
  const Value& row = openers_[opener];
  // An opener without a "switch" is always allowed. If the switch is off, nothing opens and the
  // caller isn't told.
  if (row.has("switch") && !data().switches.isOn(row["switch"].toText())) return;
  const std::string view = row["view"].toText();
  if (ViewRegistry::find(kViews + "." + view))
    addView(view, arguments);
  else
    addView("ComingView", {{"title", row["title"].toText(opener)}});
}

void Hall::show_RewardList(const Value& items, std::function<void()> onClosed) {
  // The high order puts the rewards above views with a lower one.
  auto& view = addView("CurrentAwardView", {}, nullptr, 999);
  dynamic_cast<CurrentAwardView&>(view).init(items, std::move(onClosed));
}
