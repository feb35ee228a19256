// Badges above the props for bonuses that improve the player's chances for a limited time. Each
// bonus has a higher and a lower grade. Active ones are side by side.
#include "engine/anim/Skeleton.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/skills/SkillBar.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr float kStep = 35, kScale = 0.85f;
constexpr Vec2 kFirstOffset{-23, 58};  // relative to the first prop

// In zones with the phoenix: a bonus for players who hit it, and one for those who have caught it.
const ZoneBuff kPhoenixBuffs[] = {{Grow::HIGH_PHOENIX_BUFF_TIME_ID, Grow::LOW_PHOENIX_BUFF_TIME_ID,
                                   "popup/phoenixRank/fhbuff", "ffbuff1", "ffbuff2"},
                                  {Grow::HIGH_PHOENIX_KILL_TIME_ID, Grow::LOW_PHOENIX_KILL_TIME_ID,
                                   "popup/phoenixRank/jjbuff_er", "jjbuff_1", "jjbuff_2"}};

class Buffs : public Node {
 public:
  explicit Buffs(Room& room) : room_(room), buffs_{room.zone.buff, room.zone.secondBuff} {
    if (room.zone.worldBoss)
      buffs_.insert(buffs_.end(), std::begin(kPhoenixBuffs), std::end(kPhoenixBuffs));
    std::erase_if(buffs_, [](const ZoneBuff& buff) { return !buff.high; });
    schedule([this] { refresh(); }, 0.5);
  }

 private:
  void refresh() {
    setPosition(room_.part<SkillBar>()->firstPosition() + kFirstOffset);
    const int64_t now = VQTimeUtil::getCurrentSecondInt();
    std::vector<std::pair<std::string, std::string>> activeBadges;
    for (const ZoneBuff& buff : buffs_)
      if (data().player.grow(buff.high) > now)
        activeBadges.emplace_back(buff.art, buff.highArt);
      else if (data().player.grow(buff.low) > now)
        activeBadges.emplace_back(buff.art, buff.lowArt);
    if (activeBadges == activeBadges_) return;
    activeBadges_ = std::move(activeBadges);
    removeAllChildren();
    for (const auto& [skeleton, animation] : activeBadges_) {
      auto& badge = addChild(make<Skeleton>(tables().resources.figure(skeleton)), 0, "Buff");
      badge.setPosition(kStep * float(getChildren().size() - 1), 0);
      badge.setScale(kScale);
      badge.play(animation, Skeleton::Play::Loop);
    }
  }

  Room& room_;
  std::vector<ZoneBuff> buffs_;
  std::vector<std::pair<std::string, std::string>> activeBadges_;  // skeleton, animation
};
REGISTER_ROOM_PART(Buffs, RoomLayer::Seats);

}  // namespace
