// The lobby's main screen.
#include "module/hall2/script/MyApp.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/component/Bars.h"
#include "module/public/script/component/FeatureButton.h"
#include "module/public/script/core/MainController.h"
#include "module/public/script/pb/Cmd.h"
#include "module/upgrade/script/views/Sea.h"

namespace {

class HallView : public ViewBase {
 public:
  HallView() : ViewBase("hall2/res/main/LayerHall.csb") {}

 protected:
  void onCreate() override {
    addChild(makeSea(), -1);
    Node& bars = part("Node_bars");
    createTopBar(bars);
    createTopBtns(bars);
    createBottomBar(bars);
    createLeftBtns(bars);
    bindFeature(part("btn_mall"), "btnMall");
    // Starts the first game of the list, whatever else the list holds.
    click("Button_game", Cue::Open, [] {
      const Value& games = data().games.getGames();
      mainController().startGameByName(games[0]["gameName"].toText());
    });
    // The click reads games[0], so the button is shown when the list of games has changed.
    observe(data().games.changed, [this] { setShown("Button_game", true); });
    // Comes after observe, so that a change it brings about finds the observer in place.
    cmd("games");
  }
};

}  // namespace

REGISTER_VIEW(HallView);
