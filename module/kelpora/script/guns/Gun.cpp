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

constexpr Color kOwn{254, 254, 254}, kOther{118, 179, 219};

// The artists draw everything pointing up.
float rotationOf(float degrees) { return 90 - degrees; }

Skeleton& put(Node& holder, const std::string& figure, float scale) {
  auto& skeleton = holder.addChild(make<Skeleton>(tables().resources.figure(figure)));
  skeleton.setScale(scale);
  return skeleton;
}

}  // namespace

Gun::Gun(bool isBelow) : isBelow_(isBelow), figure_(loadLayout("kelpora/res/guns/Gun.csb")) {
  addChild(figure_);
  if (!isBelow)
    for (const auto& part : figure_->getChildren()) part->setPositionY(-part->getPositionY());
  for (const char* turned : {"base", "seat"}) figure_->child(turned).setRotation(isBelow ? 0 : 180);
}

void Gun::show(const SeatRecord& player, int cannonLevel) {
  const int barrels = tables().skins.worn(player.skinId).shots(player.runningProp).ghostNum;
  dress({player.skinId, player.wing.id, player.runningProp, size_t(std::max(barrels, 1))});
  showWeapon(player.weapon);

  const std::string level = std::to_string(cannonLevel);
  Node& label = figure_->child("Text_level");
  Parts(*figure_).setText("Text_level", level);
  label.setScale(level.size() > 5 ? 0.48f : 0.55f);
  label.setColor(player.isSelf ? kOwn : kOther);
}

// The new gun points in the same direction as the old one.
void Gun::dress(const Looks& looks) {
  if (looks == looks_) return;
  const float aim = degrees();
  const bool newWings = looks.wing != looks_.wing;
  if (looks.prop != looks_.prop) showCircle(looks.prop);
  looks_ = looks;

  const CannonSkin& skin = tables().skins.worn(looks.skin);
  Node &barrels = figure_->child("barrels"), &seat = figure_->child("seat");
  barrels.removeAllChildren();
  barrels_.clear();
  for (size_t i = 0; i < looks.barrels; ++i) {
    Skeleton& barrel = put(barrels, skin.spineName, skin.bodyScale);
    barrel.setPosition(skin.gamePaoAddPos);
    barrels_.emplace_back(&barrel);
  }
  seat.removeAllChildren();
  figure_->child("base").setOpacity(skin.seatName.empty() ? 255 : 0);
  if (!skin.seatName.empty())
    put(seat, skin.seatName, skin.seatScale).setPosition(skin.gameSeatAddPos);

  if (newWings) {
    Node& wings = figure_->child("wings");
    wings.removeAllChildren();
    if (const Wing* wing = tables().wings.getRecordBygrowId(looks.wing)) {
      Skeleton& figure = put(wings, wing->spineName, wing->spineScale);
      figure.on(Skeleton::Event::End,
                [&figure](auto&) { figure.play("daiji", Skeleton::Play::Loop); });
      figure.play("ruchang", Skeleton::Play::Once);
    }
  }
  for (size_t i = 0; i < barrels_.size(); ++i) turn(aim, i);
}

void Gun::showWeapon(const SeatRecord::Weapon& weapon) {
  using Weapon = SeatRecord::Weapon;
  if (weapon.is(weapon_) && weapon.fired == weapon_.fired) return;
  weapon_ = weapon;
  const Parts parts(*figure_);
  for (const char* plain : {"barrels", "wings", "own"}) parts.setShown(plain, !weapon);
  for (const char* foot : {"base", "seat", "Text_level", "plate"})
    parts.setShown(foot, weapon.kind != Weapon::SuperWeapon);

  Node& holder = figure_->child("weapon");
  holder.removeAllChildren();
  if (weapon.kind == Weapon::Drill && !weapon.fired) {
    put(holder, "BY_PANGXIE_zuantou", 1).play("BY_PANGXIE_ZT");
  } else if (weapon.kind == Weapon::SkyGun) {
    Skeleton& gun = put(holder, "jkxkp_fashe", 1);
    weapon.fired ? gun.play("jkxkp_fashe", Skeleton::Play::Once) : gun.play("jkxkp_djzt");
  } else if (weapon.kind == Weapon::SuperWeapon) {
    const RoomItem* item = tables().items.getRecordById(weapon.item);
    put(holder, "cnwq", 1).play(item ? item->beam : "");
  }
  turn(degrees());
}

// The circle turns under the gun while the prop is active.
void Gun::showCircle(int prop) {
  Node& holder = figure_->child("circle");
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
  for (const char* turned : {"wings", "weapon"})
    figure_->child(turned).setRotation(rotationOf(degrees));
}

void Gun::kick(size_t barrel) {
  if (barrel < barrels_.size()) barrels_[barrel]->play("sheji", Skeleton::Play::Once);
  clearMuzzle();
}

// A button that the gun points at fades while the gun shoots.
void Gun::clearMuzzle() {
  constexpr int kFaded = 1, kPale = 70;
  constexpr float kBeneath = 35;
  for (const auto& [name, heading] : {std::pair{"Button_more", 0.f}, {"Button_less", 180.f}}) {
    if (std::abs(degrees() - heading) > kBeneath) continue;
    Node& button = figure_->child("own").child(name);
    button.stopActionByTag(kFaded);
    button.runAction(sequence(fadeTo(0.05, kPale), wait(0.4), fadeTo(0.2, 255)), kFaded);
  }
}

void Gun::nod() {
  constexpr int kNod = 1;
  for (const char* part : {"wings", "barrels"}) {
    Node& turned = figure_->child(part);
    turned.stopActionByTag(kNod);
    turned.runAction(sequence(scaleTo(0.1, 0.8f), scaleTo(0.1, 1)), kNod);
  }
}

void Gun::celebrate(int level) {
  figure_->child("plate").runAction(sequence(scaleTo(0.15, 1.5f), scaleTo(0.2, 1)));
  auto& word = figure_->addChild(make<Label>("解锁" + std::to_string(level) + "倍炮", 34));
  word.setPosition(0, isBelow_ ? 238 : -238);
  word.setOutline(Color::parse("#7a3200"), 2);
  word.setTextColor(Color::parse("#ffe9a8"));
  word.runAction(sequence(wait(3), removeSelf()));
}

void Gun::showTitle(const SeatRecord& player) {
  const Title* title = titleOf(player.useTitleType);
  if (!title) return;
  auto& figure = figure_->addChild(make<Skeleton>(title->figure), 1);
  // The buttons next to the player's own gun are open at that time.
  figure.setPosition(0, !isBelow_ ? -230 : player.isSelf ? 380 : 260);
  figure.play(title->movement);
  figure.runAction(sequence(wait(3), removeSelf()));
}
