// Avatars: a player's picture in its frame, and the badge of his VIP level.
#pragma once

#include <string>

#include "engine/node/Node.h"

std::string get_head_img(int headId);  // 0 to 13
std::string get_vip_img(int level);
// The frame's picture. If the type is 0 or has no picture, the frame of the VIP level is used.
std::string changeFrame(int frameType, int vipLevel);

Ref<Node> newHeadCell();
// Fills iv_head, iv_frame and iv_vip, if the cell has them.
void showHead(Node& cell, int headId, int vipLevel, int frameType = 0);
void showOwnHead(Node& cell);  // and updates it when the player changes it
