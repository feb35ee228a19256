/*
 * Draws one seat's gun by filling the named nodes of a layout with skeletons picked from the
 * tables. show() takes a seat's record; setAppearance() and showWeapon() each compare their part
 * of it with what they drew last, so repeated calls with the same data don't restart animations.
 * The aim has no field of its own: turnTo() writes it into the rotation of the barrels and
 * degrees() reads it back from there. Code that replaces barrels must therefore carry the angle
 * over.
 */
#include "module/kelpora/script/guns/Gun.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/layout/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/node/Animation.h"
#include "engine/node/Label.h"
#include "engine/node/Sprite.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Titles.h"
#include "module/public/script/mvc/Parts.h"

namespace {

constexpr Color kOwnColor{254, 254, 254}, kOtherColor{118, 179, 219};

// The artists draw everything pointing up.
float rotationOf(float degrees) { return 90 - degrees; }

Skeleton& addSkeleton(Node& holder, const std::string& name, float scale) {
  auto& skeleton = holder.addChild(make<Skeleton>(tables().resources.figurePath(name)));
  skeleton.setScale(scale);
  return skeleton;
}

}  // namespace

Gun::Gun(bool isAtBottom)
    : isAtBottom_(isAtBottom), layout_(loadLayout("kelpora/res/guns/Gun.csb")) {
  addChild(layout_);
  // Mirrors the positions instead of turning the whole layout, so the level text stays upright. Of
  // the parts, `base` and `seat` are turned here, while turnTo() gives barrels, wings and weapon
  // their direction.
  if (!isAtBottom)
    for (const auto& part : layout_->getChildren()) part->setPositionY(-part->getPositionY());
  for (const char* name : {"base", "seat"}) layout_->child(name).setRotation(isAtBottom ? 0 : 180);
}

void Gun::show(const SeatRecord& player, int cannonLevel) {
  // The number of barrels depends on the skin and on the running prop. It is raised to at least 1
  // below, so the first call differs from the initial `appearance_` and builds the gun.
  const int barrelCount =
      tables().skins.skinOrDefault(player.skinId).shotRules(player.runningPropId).ghostNum;
  setAppearance(
      {player.skinId, player.wing.id, player.runningPropId, size_t(std::max(barrelCount, 1))});
  showWeapon(player.specialWeapon);

  const std::string levelText = std::to_string(cannonLevel);
  Node& label = layout_->child("Text_level");
  Parts(*layout_).setText("Text_level", levelText);
  // 10000 has five characters and keeps 0.55; 100000 gets 0.48.
  label.setScale(levelText.size() > 5 ? 0.48f : 0.55f);
  label.setColor(player.isSelf ? kOwnColor : kOtherColor);
}

// The new gun points in the same direction as the old one.
void Gun::setAppearance(const Appearance& appearance) {
  if (appearance == appearance_) return;
  // The angle and both comparisons must be taken before `barrels_` and `appearance_` change.
  // Without barrels degrees() returns the resting direction, and the gun would jump back to it at
  // each change of skin or prop.
  const float angle = degrees();
  const bool hasNewWings = appearance.wingId != appearance_.wingId;
  if (appearance.propId != appearance_.propId) showMagicCircle(appearance.propId);
  appearance_ = appearance;

  const CannonSkin& skin = tables().skins.skinOrDefault(appearance.skinId);
  Node &barrelHolder = layout_->child("barrels"), &seatHolder = layout_->child("seat");
  // Nodes and references go together: `barrels_` would otherwise keep the detached skeletons and
  // count them in barrelCount().
  barrelHolder.removeAllChildren();
  barrels_.clear();
  for (size_t i = 0; i < appearance.barrelCount; ++i) {
    Skeleton& barrel = addSkeleton(barrelHolder, skin.spineName, skin.bodyScale);
    barrel.setPosition(skin.gamePaoAddPos);
    barrels_.emplace_back(&barrel);
  }
  seatHolder.removeAllChildren();
  // A skin with its own seat hides the standard base through its opacity, because showWeapon()
  // switches the same node with setShown().
  layout_->child("base").setOpacity(skin.seatName.empty() ? 255 : 0);
  if (!skin.seatName.empty())
    addSkeleton(seatHolder, skin.seatName, skin.seatScale).setPosition(skin.gameSeatAddPos);

  // A change of skin or prop leaves the wings alone, so their arrival isn't played again. A wing
  // id without a record leaves the holder empty.
  if (hasNewWings) {
    Node& wings = layout_->child("wings");
    wings.removeAllChildren();
    if (const Wing* wing = tables().wings.getRecordBygrowId(appearance.wingId)) {
      Skeleton& skeleton = addSkeleton(wings, wing->spineName, wing->spineScale);
      // First the animation of its arrival, then the normal one.
      skeleton.on(Skeleton::Event::End,
                  [&skeleton](auto&) { skeleton.play("daiji", Skeleton::Play::Loop); });
      skeleton.play("ruchang", Skeleton::Play::Once);
    }
  }
  // All new barrels start at the angle of the old first one.
  for (size_t i = 0; i < barrels_.size(); ++i) turnTo(angle, i);
}

void Gun::showWeapon(const SeatRecord::Weapon& weapon) {
  using Weapon = SeatRecord::Weapon;
  // `isFired` is compared as well, so that firing the same weapon redraws it.
  if (weapon.isSame(weapon_) && weapon.isFired == weapon_.isFired) return;
  weapon_ = weapon;
  const Parts parts(*layout_);
  // The barrels are hidden, not removed. They keep the aim while a weapon is shown, and turnTo()
  // needs the first one to turn the weapon.
  for (const char* gunPart : {"barrels", "wings", "own"}) parts.setShown(gunPart, !weapon);
  for (const char* basePart : {"base", "seat", "Text_level", "plate"})
    parts.setShown(basePart, weapon.kind != Weapon::SuperWeapon);

  Node& holder = layout_->child("weapon");
  holder.removeAllChildren();
  // A drill that has been fired matches no branch, which leaves the holder empty.
  if (weapon.kind == Weapon::Drill && !weapon.isFired) {
    addSkeleton(holder, "BY_PANGXIE_zuantou", 1).play("BY_PANGXIE_ZT");
  } else if (weapon.kind == Weapon::SkyGun) {
    Skeleton& gun = addSkeleton(holder, "jkxkp_fashe", 1);
    weapon.isFired ? gun.play("jkxkp_fashe", Skeleton::Play::Once) : gun.play("jkxkp_djzt");
  } else if (weapon.kind == Weapon::SuperWeapon) {
    const RoomItem* item = tables().items.getRecordById(weapon.itemId);
    addSkeleton(holder, "cnwq", 1).play(item ? item->superWeaponAnimation : "");
  }
  turnTo(degrees());
}

// The circle turns under the gun while the prop is active.
void Gun::showMagicCircle(int propId) {
  Node& holder = layout_->child("circle");
  holder.removeAllChildren();
  const bool isLock = propId == KelporaDef::ItemID::Prop_Lock;
  // For 0 and for other props the holder stays empty. This is how the circle disappears when a
  // prop ends.
  if (!isLock && propId != KelporaDef::ItemID::Prop_Violent) return;
  pictures().loadSheet(isLock ? "game/effect/lockMagic" : "game/effect/magicCircleGlow");
  holder.addChild(make<Sprite>(isLock ? "lockMagicBig.png" : "magicCircle.png"))
      .runAction(repeatForever(rotateBy(3, 360)));
  holder.addChild(make<Sprite>(""))
      .runAction(repeatForever(animate(make<Animation>(
          isLock ? "lockMagicGlow_%02d.png" : "magicCircleGlow_%02d.png", 0, 30, 0.125))));
}

float Gun::degrees(size_t barrelIndex) const {
  // Without that barrel the gun counts as pointing straight into the field: 90 at the bottom, -90
  // at the top.
  if (barrelIndex >= barrels_.size()) return isAtBottom_ ? 90 : -90;
  return 90 - barrels_[barrelIndex]->getRotation();
}

// The first barrel takes wings and weapon with it; the others turn alone. An angle of 30 becomes a
// rotation of 60, which degrees() turns back into 30. An index without a barrel changes nothing.
void Gun::turnTo(float degrees, size_t barrelIndex) {
  if (barrelIndex >= barrels_.size()) return;
  barrels_[barrelIndex]->setRotation(rotationOf(degrees));
  if (barrelIndex > 0) return;
  for (const char* name : {"wings", "weapon"})
    layout_->child(name).setRotation(rotationOf(degrees));
}

void Gun::showRecoil(size_t barrelIndex) {
  if (barrelIndex < barrels_.size()) barrels_[barrelIndex]->play("sheji", Skeleton::Play::Once);
  fadeAimedButton();
}

// A button that the gun points at fades while the gun shoots.
void Gun::fadeAimedButton() {
  constexpr int kFadeTag = 1, kFadedOpacity = 70;
  constexpr float kMaxAngle = 35;
  for (const auto& [name, heading] : {std::pair{"Button_more", 0.f}, {"Button_less", 180.f}}) {
    // At 20 degrees `Button_more` fades, at 150 `Button_less` does, being 30 away from 180, and at
    // 90 neither.
    if (std::abs(degrees() - heading) > kMaxAngle) continue;
    Node& button = layout_->child("own").child(name);
    // Each shot restarts the fade. Otherwise an older sequence would bring the button back to 255
    // during steady fire.
    button.stopActionByTag(kFadeTag);
    button.runAction(sequence(fadeTo(0.05, kFadedOpacity), wait(0.4), fadeTo(0.2, 255)), kFadeTag);
  }
}

void Gun::animateTap() {
  constexpr int kTapTag = 1;
  for (const char* part : {"wings", "barrels"}) {
    Node& node = layout_->child(part);
    // The scales are absolute, so a tap that interrupts an earlier one still ends at full size.
    node.stopActionByTag(kTapTag);
    node.runAction(sequence(scaleTo(0.1, 0.8f), scaleTo(0.1, 1)), kTapTag);
  }
}

void Gun::showUnlockedLevel(int level) {
  layout_->child("plate").runAction(sequence(scaleTo(0.15, 1.5f), scaleTo(0.2, 1)));
  auto& label = layout_->addChild(make<Label>("解锁" + std::to_string(level) + "倍炮", 34));
  // The label is added after the constructor has mirrored the layout, so its height needs its own
  // sign.
  label.setPosition(0, isAtBottom_ ? 238 : -238);
  label.setOutline(Color::parse("#7a3200"), 2);
  label.setTextColor(Color::parse("#ffe9a8"));
  label.runAction(sequence(wait(3), removeSelf()));
}

void Gun::showTitle(const SeatRecord& player) {
  const Title* title = titleOf(player.useTitleType);
  if (!title) return;
  auto& skeleton = layout_->addChild(make<Skeleton>(title->skeletonPath), 1);
  // The buttons next to the player's own gun are open at that time.
  skeleton.setPosition(0, !isAtBottom_ ? -230 : player.isSelf ? 380 : 260);
  skeleton.play(title->animation);
  skeleton.runAction(sequence(wait(3), removeSelf()));
}
