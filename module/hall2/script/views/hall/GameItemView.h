// A game in the lobby: its picture, its status, and a tap to enter it. If its package is missing or
// out of date, that is downloaded first.
#pragma once

#include "engine/node/Node.h"
#include "module/hall2/script/managers/GameItemManager.h"
#include "module/public/script/mvc/Parts.h"

class GameItemView : public Node, private Parts {
 public:
  GameItemView(const Value& game, Size itemSize,
               int borderNumber);  // `borderNumber` selects one of three borders, 1 to 3

  int gameId() const { return int(manager_.game["gameId"].toInt()); }
  void handleTap();

 private:
  void build(Size itemSize, int borderNumber);
  void refreshStatus();
  void showName(float nameScale);
  void showStatusNode(std::string_view nodeName);
  void download();

  GameItemManager manager_;
};
