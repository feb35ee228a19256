// One game of the lobby: its picture, how it stands with it, and the way in. A game whose package
// is not here or too old is downloaded first.
#pragma once

#include "engine/scene/Node.h"
#include "module/hall2/script/managers/GameItemManager.h"
#include "module/public/script/mvc/Parts.h"

class GameItemView : public Node, private Parts {
 public:
  GameItemView(const Value& game, Size room, int style);  // there are three frames, 1 to 3

  int gameId() const { return int(manager_.game["gameId"].toInt()); }
  void onIcon();  // a tap

 private:
  void fill(Size room, int style);
  void refreshDownloadStatus();
  void showName(float scale);
  void showOnly(std::string_view status);
  void download();

  GameItemManager manager_;
};
