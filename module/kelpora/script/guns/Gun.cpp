#include "module/kelpora/script/guns/Gun.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/anim/Animation.h"
#include "engine/anim/Skeleton.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guns/Titles.h"
#include "module/public/script/mvc/Parts.h"

namespace {

constexpr Color kOwnColor{254, 254, 254}, kOtherColor{118, 179, 219};

// The artists draw everything pointing up.
float rotationOf(float degrees) { return 90 - degrees; }

Skeleton& addSkeleton(Node& holder, const std::string& name, float scale) {
  auto& skeleton = holder.addChild(make<Skeleton>(tables().resources.figure(name)));
  skeleton.setScale(scale);
  return skeleton;
}

}  // namespace

Gun::Gun(bool isBelow) : isBelow_(isBelow), layout_(loadLayout("kelpora/res/guns/Gun.csb")) {
  addChild(layout_);
  if (!isBelow)
    for (const auto& part : layout_->getChildren()) part->setPositionY(-part->getPositionY());
  for (const char* name : {"base", "seat"}) layout_->child(name).setRotation(isBelow ? 0 : 180);
}

void Gun::show(const SeatRecord& player, int cannonLevel) {
  const int barrels = tables().skins.equipped(player.skinId).shots(player.runningProp).ghostNum;
  setAppearance({player.skinId, player.wing.id, player.runningProp, size_t(std::max(barrels, 1))});
  showWeapon(player.weapon);

  const std::string level = std::to_string(cannonLevel);
  Node& label = layout_->child("Text_level");
  Parts(*layout_).setText("Text_level", level);
  label.setScale(level.size() > 5 ? 0.48f : 0.55f);
  label.setColor(player.isSelf ? kOwnColor : kOtherColor);
}

// The new gun points in the same direction as the old one.
void Gun::setAppearance(const Appearance& appearance) {
  if (appearance == appearance_) return;
  const float angle = degrees();
  const bool hasNewWings = appearance.wing != appearance_.wing;
  if (appearance.prop != appearance_.prop) showCircle(appearance.prop);
  appearance_ = appearance;

  const CannonSkin& skin = tables().skins.equipped(appearance.skin);
  Node &barrels = layout_->child("barrels"), &seat = layout_->child("seat");
  barrels.removeAllChildren();
  barrels_.clear();
  for (size_t i = 0; i < appearance.barrels; ++i) {
    Skeleton& barrel = addSkeleton(barrels, skin.spineName, skin.bodyScale);
    barrel.setPosition(skin.gamePaoAddPos);
    barrels_.emplace_back(&barrel);
  }
  seat.removeAllChildren();
  layout_->child("base").setOpacity(skin.seatName.empty() ? 255 : 0);
  if (!skin.seatName.empty())
    addSkeleton(seat, skin.seatName, skin.seatScale).setPosition(skin.gameSeatAddPos);

  if (hasNewWings) {
    Node& wings = layout_->child("wings");
    wings.removeAllChildren();
    if (const Wing* wing = tables().wings.getRecordBygrowId(appearance.wing)) {
      Skeleton& skeleton = addSkeleton(wings, wing->spineName, wing->spineScale);
      skeleton.on(Skeleton::Event::End,
                  [&skeleton](auto&) { skeleton.play("daiji", Skeleton::Play::Loop); });
      skeleton.play("ruchang", Skeleton::Play::Once);
    }
  }
  for (size_t i = 0; i < barrels_.size(); ++i) turn(angle, i);
}

void Gun::showWeapon(const SeatRecord::Weapon& weapon) {
  using Weapon = SeatRecord::Weapon;
  if (weapon.is(weapon_) && weapon.fired == weapon_.fired) return;
  weapon_ = weapon;
  const Parts parts(*layout_);
  for (const char* gunPart : {"barrels", "wings", "own"}) parts.setShown(gunPart, !weapon);
  for (const char* basePart : {"base", "seat", "Text_level", "plate"})
    parts.setShown(basePart, weapon.kind != Weapon::SuperWeapon);

  Node& holder = layout_->child("weapon");
  holder.removeAllChildren();
  if (weapon.kind == Weapon::Drill && !weapon.fired) {
    addSkeleton(holder, "BY_PANGXIE_zuantou", 1).play("BY_PANGXIE_ZT");
  } else if (weapon.kind == Weapon::SkyGun) {
    Skeleton& gun = addSkeleton(holder, "jkxkp_fashe", 1);
    weapon.fired ? gun.play("jkxkp_fashe", Skeleton::Play::Once) : gun.play("jkxkp_djzt");
  } else if (weapon.kind == Weapon::SuperWeapon) {
    const RoomItem* item = tables().items.getRecordById(weapon.item);
    addSkeleton(holder, "cnwq", 1).play(item ? item->beam : "");
  }
  turn(degrees());
}

// The circle turns under the gun while the prop is active.
void Gun::showCircle(int prop) {
  Node& holder = layout_->child("circle");
  holder.removeAllChildren();
  const bool isLock = prop == KelporaDef::ItemID::Prop_Lock;
  if (!isLock && prop != KelporaDef::ItemID::Prop_Violent) return;
  pictures().loadSheet(isLock ? "game/effect/lockMagic" : "game/effect/magicCircleGlow");
  holder.addChild(make<Sprite>(isLock ? "lockMagicBig.png" : "magicCircle.png"))
      .runAction(repeatForever(rotateBy(3, 360)));
  holder.addChild(make<Sprite>(""))
      .runAction(repeatForever(animate(make<Animation>(
          isLock ? "lockMagicGlow_%02d.png" : "magicCircleGlow_%02d.png", 0, 30, 0.125))));
}

float Gun::degrees(size_t barrel) const {
  if (barrel >= barrels_.size()) return isBelow_ ? 90 : -90;
  return 90 - barrels_[barrel]->getRotation();
}

void Gun::turn(float degrees, size_t barrel) {
  if (barrel >= barrels_.size()) return;
  barrels_[barrel]->setRotation(rotationOf(degrees));
  if (barrel > 0) return;
  for (const char* name : {"wings", "weapon"})
    layout_->child(name).setRotation(rotationOf(degrees));
}

void Gun::kick(size_t barrel) {
  if (barrel < barrels_.size()) barrels_[barrel]->play("sheji", Skeleton::Play::Once);
  fadeAimedButton();
}

// A button that the gun points at fades while the gun shoots.
void Gun::fadeAimedButton() {
  constexpr int kFadeTag = 1, kFadedOpacity = 70;
  constexpr float kMaxAngle = 35;
  for (const auto& [name, heading] : {std::pair{"Button_more", 0.f}, {"Button_less", 180.f}}) {
    if (std::abs(degrees() - heading) > kMaxAngle) continue;
    Node& button = layout_->child("own").child(name);
    button.stopActionByTag(kFadeTag);
    button.runAction(sequence(fadeTo(0.05, kFadedOpacity), wait(0.4), fadeTo(0.2, 255)), kFadeTag);
  }
}

void Gun::animateTap() {
  constexpr int kTapTag = 1;
  for (const char* part : {"wings", "barrels"}) {
    Node& node = layout_->child(part);
    node.stopActionByTag(kTapTag);
    node.runAction(sequence(scaleTo(0.1, 0.8f), scaleTo(0.1, 1)), kTapTag);
  }
}

void Gun::showUnlockedLevel(int level) {
  layout_->child("plate").runAction(sequence(scaleTo(0.15, 1.5f), scaleTo(0.2, 1)));
  auto& label = layout_->addChild(make<Label>("解锁" + std::to_string(level) + "倍炮", 34));
  label.setPosition(0, isBelow_ ? 238 : -238);
  label.setOutline(Color::parse("#7a3200"), 2);
  label.setTextColor(Color::parse("#ffe9a8"));
  label.runAction(sequence(wait(3), removeSelf()));
}

void Gun::showTitle(const SeatRecord& player) {
  const Title* title = titleOf(player.useTitleType);
  if (!title) return;
  auto& skeleton = layout_->addChild(make<Skeleton>(title->skeleton), 1);
  // The buttons next to the player's own gun are open at that time.
  skeleton.setPosition(0, !isBelow_ ? -230 : player.isSelf ? 380 : 260);
  skeleton.play(title->animation);
  skeleton.runAction(sequence(wait(3), removeSelf()));
}
