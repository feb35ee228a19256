// Leads a player through what is new to him, a step at a time: the screen lies in the dark but for
// what he is to tap, and his tap does there what it always does. The steps are rows of
// kelporaconfig/guides.json:
//   {"step": 201, "spot": "Node_captain", "lines": ["欢迎光临深海遗迹",
//   "点击这里可以查看房间玩法"]}
//
// The spot is a node by its name or path, of several "Panel_tab#3" the third, and the light follows
// it. A step without one says something until a tap anywhere, or for so many "seconds"; then comes
// the "next" one.
#pragma once

class Room;

// False where the zone has no such step, while its spot can't be seen, or while the player lacks
// what it "needs": nothing leads nowhere.
bool showGuide(int step);
// For the windows of a zone: that step is due when the player has seen the one before it, and only
// once.
void continueGuide(int step);
// The zone's own guide has not begun yet; offers wait for it.
bool isGuideAhead(const Room& room);
bool isGuiding();  // one is seen just now, and takes all taps but its own
