// Popups about zones: the introduction before the player chooses a room, and the offers to go to a
// better zone.
#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/offers/Packs.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/room/ZoneEntry.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Shared by the introduction and the upgrade offer, whose layouts must therefore use the same
// names for the panel and its parts.
void showRewards(const Parts& parts, const Zone& zone) {
  // The values stay empty and serve only to give the number of rows. Each row finds its reward by
  // its index.
  const std::vector<Value> rewards(zone.rewards.size());
  parts.fillPanel("Panel_rewards", "Panel_reward", rewards, [&zone](Row row, const Value&) {
    const Zone::Reward& reward = zone.rewards[row.index];
    showItemIcon(row.part<Sprite>("Image_icon"), reward.id);
    row.setText("Text_count", reward.name, 116);
  });
}

// Gives an empty text for a fish without a base value, or one whose value must not be shown.
std::string scoreText(const FishKind& fish) {
  return fish.baseValue && fish.isValueShown ? std::to_string(fish.baseValue) : "";
}

// The argument is the id of the zone, which also becomes the tag of this view.
struct FishIntroduceView : ViewBase {
  FishIntroduceView() : ViewBase("kelpora/res/popup/Introduce.csb") {}

  void onCreate() override {
    const int zoneId = int(arguments().toInt(1));
    const Zone& zone = tables().zones[zoneId];
    setTag(zoneId);
    setText("Text_title", zone.name);
    setText("Text_desc", zone.desc);
    // This is null if the table has no fish with the zone's boss id. The figure, name and score
    // are then left as the layout has them.
    const FishKind* boss = tables().fish.getRecordById(zone.bossFishId);
    if (boss) {
      const bool paysConches = boss->conchRange[1] > 0;  // then its value isn't a score
      const std::string score = paysConches ? "" : scoreText(*boss);
      showFish(part("Node_boss"), boss->id, {330, 200});
      setText("Text_name", boss->chinesename);
      setText("Text_score", score.empty() ? "" : "分数：" + score);
    }
    showRewards(*this, zone);
    Value kindIds = Value::list();
    // Unknown ids are dropped here, since the row callback below dereferences the record without
    // another check.
    for (const int kindId : zone.introducedFishIds)
      if (tables().fish.getRecordById(kindId)) kindIds.push(kindId);
    fillGrid("ListView_1", "Panel_1", kindIds, [](Row row, const Value& kindId) {
      const FishKind& fish = *tables().fish.getRecordById(int(kindId.toInt()));
      showFish(row.part("Node_fish"), fish.id, {130, 110});
      row.setText("Text_name", fish.chinesename, 136);
      row.setText("Text_type", scoreText(fish));
      // Without a sign item the row is finished, and the icon gets neither a picture nor a
      // movement.
      if (!fish.sign.itemId) return;
      auto& icon = row.part<Sprite>("Image_icon");
      showItemIcon(icon, fish.sign.itemId);
      // Five points up in one second and five down in the next bring the icon back to its start,
      // so it doesn't drift however often this repeats.
      icon.runAction(repeatForever(sequence(moveBy(1, {0, 5}), moveBy(1, {0, -5}))));
    });

    click("Button_enter", SoundCue::Open, [this, zoneId] { enterZone(*this, zoneId); });
    click("Button_unlock", SoundCue::Open, [zoneId, &zone] {
      // The VIP offer needs both a coupon zone and a VIP room pack on sale. Otherwise the player
      // can unlock the cannon levels. Both popups take the zone id as their argument.
      showPopup(zone.isCouponZone && isVipRoomPackOnSale() ? "popupvipunlockconfirm"
                                                           : "popupOneClickUnlockTip",
                zoneId);
    });
    // The zone can open through a change of the player or of the rooms, so both signals lead here.
    // The number that comes with the player's signal isn't needed.
    const auto refreshLockState = [this, zoneId] { showLockState(zoneId); };
    observe(data().player.changed, [refreshLockState](int) { refreshLockState(); });
    observe(data().fishRooms.changed, refreshLockState);
    refreshLockState();
  }

  // Exactly one of the two buttons is shown, depending on whether the zone is unlocked. This also
  // runs while the popup is open, so the button to enter can replace the other one.
  void showLockState(int zoneId) {
    const bool isOpen = data().fishRooms.isUnlocked(zoneId);
    setText("Text_multiple", levelLimitText(zoneId));
    setText("Text_status", isOpen ? "已开启" : "未开启");
    part("Text_status").setColor(isOpen ? Color{124, 255, 176} : Color{255, 140, 90});
    setShown("Button_enter", isOpen);
    setShown("Button_unlock", !isOpen);
  }
};
REGISTER_POPUP("popupintroduce", FishIntroduceView);

// The argument is the id of the zone. By default it is the next one after the zone of this room.
struct PopupUpgradeScene : ViewBase {
  PopupUpgradeScene() : ViewBase("kelpora/res/popup/UpgradeScene.csb") {}

  void onCreate() override {
    const Room* room = Room::current();
    // An explicit argument takes precedence over the next zone of the current room. Outside a room
    // the default is 0.
    const int zoneId = int(arguments().toInt(room ? room->zone.nextZoneId : 0));
    const Zone& zone = tables().zones[zoneId];
    setText("Text_zone", zone.name);
    setText("Text_desc", zone.desc);
    showFish(part("Node_boss"), zone.bossFishId, {270, 280});
    showRewards(*this, zone);
    closeBy("Button_continue");
    click("Button_go", SoundCue::Open, [this, zoneId] {
      removeSelf();
      // Zone id 0 means that there is nowhere to go, so the button then only closes the popup.
      if (zoneId) roomEntry().enter({Kelpora::kId, zoneId});
    });
  }
};
REGISTER_POPUP("UpgradeScene", PopupUpgradeScene);

// Unlocks all cannon levels that the player needs for a zone, in one step. A diamond replaces each
// missing stone.
struct PopupOneClickUnlockTip : ViewBase {
  PopupOneClickUnlockTip() : ViewBase("kelpora/res/popup/OneClickUnlock.csb") {}

  // The costs are worked out once, when the popup opens, and decide which of the two buttons is
  // shown.
  void onCreate() override {
    const int zoneId = int(arguments().toInt(1));
    // If no minimum is known for the zone, the needed level counts as 0.
    const int neededLevel = int(data().fishRooms.getClassicRoomMinPower(zoneId).value_or(0));
    // Counts the stones from the level the player has unlocked up to the needed one.
    const int64_t neededStones =
        tables().cannons.getUnlockCount(unlockedCannonLevel(), neededLevel);
    // Never more than the player owns. If 8 stones are needed and he has 5, the panel shows 5
    // stones and 3 diamonds. With 10 stones it shows 8 and 0.
    const int64_t usedStones =
        std::min(neededStones, data().player.count(Grow::KVOR_OCEAN_STAR_ID));
    setText("Text_word1", "解锁" + tables().zones[zoneId].name + "还需要" +
                              std::to_string(neededStones) + "个强化石");
    fillPanel("Panel_costs", "Panel_item",
              Value::list({{{"growId", Grow::KVOR_OCEAN_STAR_ID}, {"value", usedStones}},
                           {{"growId", Grow::DIAMOND}, {"value", neededStones - usedStones}}}),
              [](Row row, const Value& item) { showItem(row, item, kFullAmountStyle); });
    // The diamonds only have to cover the missing stones, which are 3 in the example above. With
    // enough stones this holds even without a diamond.
    const bool canPay = data().player.count(Grow::DIAMOND) >= neededStones - usedStones;
    setShown("Button_unlock", canPay);
    setShown("Button_buy", !canPay);
    closeBy("Button_cancel");
    // Only the level goes into the request. The amounts in the panel aren't passed on.
    click("Button_unlock", SoundCue::Open, [this, neededLevel] {
      removeSelf();
      requestUnlock(neededLevel);
    });
    click("Button_buy", SoundCue::Open, [this] {
      removeSelf();
      hall().open("showShop", {{"goodsType", 2}});
    });
  }
};
REGISTER_POPUP("popupOneClickUnlockTip", PopupOneClickUnlockTip);

}  // namespace
