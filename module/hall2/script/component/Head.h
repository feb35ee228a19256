// How players look wherever they are shown: their head in its frame, and the badge of their VIP
// level.
#pragma once

#include <string>

#include "engine/scene/Node.h"

// The frames that can be worn: each is also the item that lets the player wear it.
constexpr int kHeadFrames[] = {62001, 62002, 62003, 62004, 62005, 62006, 62007, 62008};

std::string get_head_img(int id);  // 0 to 13
std::string get_vip_img(int level);
// A frame by its type; 0 and one without a picture are that of the VIP level.
std::string changeFrame(int frameType, int vipLevel);

Ref<Node> newHeadCell();
// Fills what the cell has of iv_head, iv_frame and iv_vip.
void showHead(Node& cell, int head, int vipLevel, int frameType = 0);
void showOwnHead(Node& cell);  // and follows the player's choice
