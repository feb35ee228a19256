// Guides (tutorials) for new players. A step darkens the screen except for the control that the
// player has to tap. His tap also has its usual effect there. The steps are rows of
// kelporaconfig/guides.json:
//   {"step": 201, "spot": "Node_captain",
//    "lines": ["欢迎光临深海遗迹", "点击这里可以查看房间玩法"]}
//
// "spot" is the name or path of a node; "Panel_tab#3" is the third visible one with this name. A
// step without a spot only shows its text, until the player taps anywhere or for some "seconds".
// "next" is the step that follows.
#pragma once

class Room;

// Shows a step. Returns false if it can't be shown now: the zone doesn't have it, another step is
// open, its spot isn't visible, or the player doesn't have the items that it "needs".
bool showGuide(int stepNumber);
// For the windows of a zone: shows the step if the last step that the player has seen is the one
// before it.
void showGuideIfNext(int stepNumber);
// Whether the zone's guide is still to come. Offers wait for it.
bool isGuidePending(const Room& room);
bool isGuideVisible();  // whether a step is visible: it blocks all taps except those on its spot
