// Shows the next cannon level with its reward and price, between the levels before and after it.
#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Such as 1.20w.
constexpr AmountStyle kShortAmountStyle{10'000, 2, "w", "y"};

struct PopupUnlockCannon : ViewBase {
  PopupUnlockCannon() : ViewBase("kelpora/res/popup/UnlockCannon.csb") {}

  void onCreate() override {
    const UnlockPlan plan = nextUnlock();
    const TableCannonUpgrade& cannons = tables().cannons;
    const int currentLevel = unlockedCannonLevel();
    // Compares addresses, so nextLevel has to refer to the record in the table itself. A copy
    // would never count as the last one.
    const bool isNextLevelLast = &plan.nextLevel == &cannons.getLastRecord();
    // With the levels 10, 20, 30 and 40, a player at 20 sees 20, 30 and 40. At 30 the next level
    // is the last, so the lower neighbour fills the row: again 20, 30 and 40.
    Value levels = Value::list({currentLevel, plan.nextLevel.level});
    if (isNextLevelLast)
      levels = Value::list(
          {cannons.getLowerLevelRecord(currentLevel).level, currentLevel, plan.nextLevel.level});
    else
      levels.push(cannons.getHigherLevelRecord(plan.nextLevel.level).level);
    fillPanel("Panel_boxes", "Panel_box", levels,
              [currentLevel, &plan](Row box, const Value& boxLevel) {
                showLevel(box, *tables().cannons.getRecordByLevel(int(boxLevel.toInt())),
                          currentLevel, plan.nextLevel.level);
              });

    showItemIcon(part<Sprite>("Image_stone_1"), plan.currencyId);
    // A cost of 0 leaves the bar empty instead of dividing by zero.
    part<LoadingBar>("LoadingBar_pro")
        .setPercent(plan.cost ? 100.f * float(plan.ownedAmount) / float(plan.cost) : 0);
    setText("Text_pro", std::to_string(plan.ownedAmount) + "/" + std::to_string(plan.cost));
    setText("Text_word", plan.nextLevel.costType ? "不足时碎片自动合成" : "不足时可用钻石补足");
    // The popup closes before the attempt, and the callback uses no member after removeSelf().
    click("Button_unlock", SoundCue::Open, [this] {
      removeSelf();
      tryUnlock();
    });
  }

  // The reward is shown in any case, the price only while the level is locked. Its icon follows
  // the costType of this record, so the boxes can show different currencies.
  static void showLevel(const Row& box, const CannonLevel& record, int currentLevel,
                        int nextLevel) {
    const bool isUnlocked = record.level <= currentLevel;
    box.setText("Text_mutil", std::to_string(record.level) + "倍");
    showItemIcon(box.part<Sprite>("Image_coin"), Grow::GOLD);
    box.setText("Text_count", "x" + amountText(record.rewardGold, kShortAmountStyle));
    box.setShown("Text_success", isUnlocked);
    box.setShown("Image_stone", !isUnlocked);
    box.setText("Text_cost", isUnlocked ? "" : "x" + std::to_string(record.oceanStarNum));
    if (!isUnlocked)
      showItemIcon(box.part<Sprite>("Image_stone"),
                   record.costType ? Grow::SEA_EAGLE_STONE : Grow::KVOR_OCEAN_STAR_ID);
    // Levels other than the next one end here, opaque if unlocked and paler if they come later.
    // The next one gets a blinking light.
    if (record.level != nextLevel) return box.node.setOpacity(isUnlocked ? 255 : 170);
    Node& light = box.part("Image_light");
    light.setVisible(true);
    light.runAction(repeatForever(sequence(fadeOut(0.5), fadeIn(0.5))));
  }
};
REGISTER_POPUP("UnlockCannon", PopupUnlockCannon);

}  // namespace
