// Badges above the props for bonuses that improve the player's chances for a limited time. Each
// bonus has a higher and a lower grade. Active ones are side by side.
#include "engine/layout/Skeleton.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/weapons/SkillBar.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr float kBadgeStep = 35, kBadgeScale = 0.85f;
constexpr Vec2 kFirstBadgeOffset{-23, 58};  // relative to the first prop

// In zones with the phoenix: a bonus for players who hit it, and one for those who have caught it.
const ZoneBuff kPhoenixBuffs[] = {{Grow::HIGH_PHOENIX_BUFF_TIME_ID, Grow::LOW_PHOENIX_BUFF_TIME_ID,
                                   "popup/phoenixRank/fhbuff", "ffbuff1", "ffbuff2"},
                                  {Grow::HIGH_PHOENIX_KILL_TIME_ID, Grow::LOW_PHOENIX_KILL_TIME_ID,
                                   "popup/phoenixRank/jjbuff_er", "jjbuff_1", "jjbuff_2"}};

class Buffs : public Node {
 public:
  explicit Buffs(Room& room) : room_(room), buffs_{room.zone.buff, room.zone.secondBuff} {
    if (room.zone.hasWorldBoss)
      buffs_.insert(buffs_.end(), std::begin(kPhoenixBuffs), std::end(kPhoenixBuffs));
    std::erase_if(buffs_, [](const ZoneBuff& buff) { return !buff.highItemId; });
    schedule([this] { refresh(); }, 0.5);
  }

 private:
  // The count of a bonus item is the time when the bonus ends.
  void refresh() {
    setPosition(room_.part<SkillBar>()->firstButtonPosition() + kFirstBadgeOffset);
    const int64_t now = VQTimeUtil::getCurrentSecondInt();
    std::vector<std::pair<std::string, std::string>> activeBadges;
    for (const ZoneBuff& buff : buffs_)
      if (data().player.count(buff.highItemId) > now)
        activeBadges.emplace_back(buff.figure, buff.highAnimation);
      else if (data().player.count(buff.lowItemId) > now)
        activeBadges.emplace_back(buff.figure, buff.lowAnimation);
    if (activeBadges == activeBadges_) return;
    activeBadges_ = std::move(activeBadges);
    removeAllChildren();
    for (const auto& [figureName, animationName] : activeBadges_) {
      auto& badge = addChild(make<Skeleton>(tables().resources.figurePath(figureName)), 0, "Buff");
      badge.setPosition(kBadgeStep * float(getChildren().size() - 1), 0);
      badge.setScale(kBadgeScale);
      badge.play(animationName, Skeleton::Play::Loop);
    }
  }

  Room& room_;
  std::vector<ZoneBuff> buffs_;
  std::vector<std::pair<std::string, std::string>> activeBadges_;  // names of figure and animation
};
REGISTER_ROOM_PART(Buffs, RoomLayer::Seats);

}  // namespace
