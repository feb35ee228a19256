/*
 * Builds the picture paths for a head, its frame and its VIP badge, and sets them on the sprites
 * of a cell. showOwnHead takes the values from the player data, passes them to showHead, and does
 * so again when one of them changes.
 */
#include "module/hall2/script/component/Head.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Sprite.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"

namespace {

constexpr int kFrameWithoutPicture = 62005;

std::string publicHeadPath(const std::string& name) { return "PublicHead/" + name + ".png"; }

// A cell that lacks the node, or whose node isn't a Sprite, is left as it is.
void setPicture(const Node& cell, const char* nodeName, const std::string& picture) {
  if (auto* image = dynamic_cast<Sprite*>(cell.findChild(nodeName))) image->setPicture(picture);
}

}  // namespace

std::string get_head_img(int headId) {
  // With this limit, id 20 gives Personal/Heads/13.png.
  constexpr int kMaxHeadId = 13;  // older accounts may have a higher id
  return "Personal/Heads/" + std::to_string(std::min(headId, kMaxHeadId)) + ".png";
}

std::string get_vip_img(int level) { return publicHeadPath("vip" + std::to_string(level)); }

// Returns the path of the frame's picture.
std::string changeFrame(int frameType, int vipLevel) {
  // A type outside kHeadFrames has no picture either, so it also gets the frame named in the row
  // of the VIP level.
  const bool hasPicture = frameType != kFrameWithoutPicture &&
                          std::ranges::find(kHeadFrames, frameType) != std::end(kHeadFrames);
  return publicHeadPath(hasPicture ? std::to_string(frameType)
                                   : data().csv.getMember(vipLevel)["img_header"].toText("frame"));
}

Ref<Node> newHeadCell() { return loadLayout("public/HeadCell.csb"); }

void showHead(Node& cell, int headId, int vipLevel, int frameType) {
  setPicture(cell, "iv_head", get_head_img(headId));
  setPicture(cell, "iv_frame", changeFrame(frameType, vipLevel));
  setPicture(cell, "iv_vip", get_vip_img(vipLevel));
  // At level 0 the sprite has just been given vip0.png, so it must be hidden.
  if (Node* vipBadge = cell.findChild("iv_vip")) vipBadge->setVisible(vipLevel > 0);
}

void showOwnHead(Node& cell) {
  const auto update = [&cell] {
    const auto& player = data().player;
    const int frameType = int(player.count(Grow::FrameType));
    showHead(cell, int(player.count(Grow::PLAYER_LOGO)), player.getMemberInfo().level,
             ShopData::hasItem(frameType) ? frameType : 0);  // an expired frame isn't shown
  };
  update();
  // VIP is watched too, since the level decides both the badge and the frame used when no own
  // frame is shown.
  data().player.changed.connect(&cell, [update](int growId) {
    if (growId == Grow::PLAYER_LOGO || growId == Grow::VIP || growId == Grow::FrameType) update();
  });
}
