// The wings. All of them have the same level, and each has a hidden skill that can be unlocked.
// Both cost feather stones. Twenty splinters replace a missing stone.
#include "engine/layout/Skeleton.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Attributes.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/kelpora/script/guns/wardrobe/WardrobePage.h"

namespace {

// The counts hold more than amounts: the page also reads the id of the equipped wing and the
// common level through this.
int64_t ownedAmount(int growId) { return data().player.count(growId); }

// Asks the player before he spends feather stones, or tells him that he has too few.
void askBeforeSpending(const Node& page, int64_t stoneCost, const std::string& question,
                       const char* confirmText, std::function<void()> onConfirmed) {
  constexpr int64_t kSplintersPerStone = 20;
  // With a cost of 5 and 3 stones owned, 2 are missing and take 40 splinters. With enough stones
  // the difference is cut off at 0, and no splinters are needed.
  const int64_t splinterCost =
      std::max<int64_t>(0, stoneCost - ownedAmount(Grow::FEATHER_STONE_ID)) * kSplintersPerStone;
  // Too few splinters for the gap end the matter with a hint, and no dialog opens.
  if (splinterCost > ownedAmount(Grow::FEATHER_STONE_DEBRIS_ID))
    return newTip("羽皇石不足，需要" + std::to_string(stoneCost) + "个羽皇石", 2);
  const std::string stonesText = std::to_string(stoneCost) + "个羽皇石";
  // The question ends with the full price in stones. The sentence about splinters is added only if
  // some are needed.
  newDialog(
      page,
      question + stonesText +
          (splinterCost ? "，是否消耗" + std::to_string(splinterCost) + "个羽皇石碎片来合成补足？"
                        : ""),
      std::move(onConfirmed), [] {}, {confirmText});
}

// Unlike a cannon skin, a wing can be taken off, so 0 is a valid id here and means none. The page
// also adds the panel for raising the common level and for unlocking the chosen wing's skill.
class WingsPage : public WardrobePage {
 private:
  std::vector<const Wearable*> allItems() const override {
    const auto wings = tables().wings.getOrderChiBang();
    return {wings.begin(), wings.end()};
  }
  int equippedId() const override {
    const int wingId = int(ownedAmount(Grow::USE_WING_ID));
    // The count may still name a wing that has expired. It is treated as none, so it isn't marked
    // as equipped.
    return ShopData::getItemLastTime(wingId) == 0 ? 0 : wingId;
  }
  void equip(int growId) override {
    if (isPropActive()) return newTip("锁定或狂暴状态中无法切换翅膀", 3);
    cmd("fish_switch_wing", {{"wingId", growId}});
  }
  // Goes through equip(), so an active prop prevents taking off as well.
  void takeOff() override { equip(0); }
  bool canTakeOff() const override { return true; }
  void tryOn(GunPreview& preview, int growId) override {
    // The wing is tried on together with the skin that the player really uses.
    preview.setEquipment(equippedSkinId(), growId);
  }
  Ref<Node> figureOf(const Wearable& item) const override {
    const Wing& wing = *tables().wings.getRecordBygrowId(item.growId);
    auto figure = make<Skeleton>(tables().resources.figurePath(wing.spineName));
    figure->setScale(wing.spineScale * 0.45f);
    figure->setPositionY(-10);
    figure->play("daiji", Skeleton::Play::Loop);
    return figure;
  }

  void showDetails() override {
    const int wingLevel = int(ownedAmount(Grow::WING_LV_ID));
    // Null at the highest level. The price, the button's text and whether it is enabled all depend
    // on this: at level 3 of 10 it reads 3/10, and at the top it says that the level is full.
    const WingLevel* nextLevel = tables().wings.getLevel(wingLevel + 1);
    const Attributes attributes = attributesOf(chosenId());
    setShown("Panel_more", true);
    const std::string costText =
        nextLevel ? "\n消耗" + std::to_string(nextLevel->stoneCost) + "个羽皇石" : "";
    setText("Text_own",
            "持有羽皇石：" + std::to_string(ownedAmount(Grow::FEATHER_STONE_ID)) + costText, 144);
    setText("Button_up", nextLevel ? "强化 " + std::to_string(wingLevel) + "/" +
                                         std::to_string(tables().wings.maxLevel())
                                   : "已满级");
    // The click handler uses nextLevel without a check, so the button has to be disabled when
    // there is no next level.
    setEnabled("Button_up", nextLevel);
    // Depends on the skill alone and not on ownership, so the button can also appear for a wing
    // that the player doesn't have. unlockSkill() deals with that case.
    setShown("Button_unlock", attributes.isSkillLocked);
    click("Button_up", SoundCue::Open, [this, nextLevel] {
      askBeforeSpending(*this, nextLevel->stoneCost, "升级至下一档需要消耗", "强化", [this] {
        claim(*this, "fish_wing_upgrade", {}, [this](const Value&) {
          newTip("强化成功", 2);
          part("Button_up").setScale(2);
          part("Button_up").runAction(scaleTo(0.5, 1));
        });
      });
    });
    click("Button_unlock", SoundCue::Open,
          [this, stoneCost = attributes.unlockCost] { unlockSkill(stoneCost); });
    click("Button_help", SoundCue::Open, [] { showRules(tables().zoneLists.rules("WingsRule")); });
  }

  void unlockSkill(int stoneCost) {
    if (!ShopData::hasItem(chosenId())) return newTip("尚未拥有该翅膀，无法解锁隐藏技能", 2);
    // The wing's id is copied when the question is asked, so the answer still applies to that wing
    // if the choice changes meanwhile.
    askBeforeSpending(*this, stoneCost, "解锁该翅膀的隐藏技能需消耗", "解锁",
                      [this, wingId = chosenId()] {
                        // The page is drawn again after the reply, because the unlock button and
                        // the attributes depend on whether the skill is still locked.
                        askServer(*this, "fish_unlock_wing", {{"wingId", wingId}},
                                  [this](const Value&) { refresh(); });
                      });
  }
};

}  // namespace

REGISTER_VIEW(WingsPage);
