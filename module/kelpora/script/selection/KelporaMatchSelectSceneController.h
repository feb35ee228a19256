// The controller of the room selection. It remembers the last view, so a player who leaves a room
// returns to the list from which he has entered it.
#pragma once

#include "module/game/ui/controller/MatchSelectSceneController.h"

enum class SelectionPage { Home, Classical, Pvp, DragonHalls, SpecialZones };

class KelporaMatchSelectSceneController : public MatchSelectSceneController {
 public:
  explicit KelporaMatchSelectSceneController(const Value& params);

  void transferView(SelectionPage page);
  void showView();  // the last view, in a new scene

  void onBackPressed() override;
  void handleMsg(const Message& message) override;

 private:
  SelectionPage currentPage_ = SelectionPage::Home;
};

void transferView(SelectionPage page);  // of the controller in front

void showDragonHalls(const Node& owner);  // opens their selection, if the halls are open
bool checkDragonHallsAreOpen();           // by the server's last reply; if not, a tip says why
