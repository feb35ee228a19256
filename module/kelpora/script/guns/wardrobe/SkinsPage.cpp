// The cannon skins: a page of the personal centre, and of the shop, which shows only those that it
// sells.
#include "engine/layout/Skeleton.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/wardrobe/WardrobePage.h"

namespace {

// Supplies the skins and their commands to the shared page. A skin can't be taken off, only
// replaced by another, because canTakeOff() keeps its default of false.
class SkinsPage : public WardrobePage {
 private:
  std::vector<const Wearable*> allItems() const override {
    const auto skins = tables().skins.getOrderCannon();
    return {skins.begin(), skins.end()};
  }
  int equippedId() const override { return equippedSkinId(); }
  void equip(int growId) override {
    // The command isn't sent while a prop runs. The player gets a hint instead.
    if (isPropActive()) return newTip("锁定或狂暴状态中无法切换炮台", 3);
    cmd("fish_switch_cannon_type", {{"cannonType", growId}});
  }
  // Wing 0 stands for none, so the skin is shown on its own.
  void tryOn(GunPreview& preview, int growId) override { preview.setEquipment(growId, 0); }
  Ref<Node> figureOf(const Wearable& item) const override {
    // The item comes from this same table in allItems(), which is why its record is used without a
    // check.
    const CannonSkin& skin = *tables().skins.getRecordById(item.growId);
    auto figure = make<Skeleton>(tables().resources.figurePath(skin.spineName));
    figure->setScale(skin.bodyScale * 0.6f);
    figure->setPositionY(-28);
    return figure;
  }
};

}  // namespace

REGISTER_VIEW(SkinsPage);
