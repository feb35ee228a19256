/*
 * Plays an endless demonstration: every 0.8 seconds the gun recoils and a bullet flies up, bursts
 * into a net and removes itself. setEquipment() changes the gun's look at once, while the shots
 * pick up the new skin from the next one on.
 */
#include "module/kelpora/script/guns/wardrobe/GunPreview.h"

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/room/SeatRecord.h"

GunPreview::GunPreview() : gun_(addChild(make<Gun>(true), 1)) {
  pictures().loadSheet("game/effect/bulletAtlas");
  runAction(repeatForever(sequence(call([this] { fire(); }), wait(0.8))));
}

void GunPreview::setEquipment(int skinId, int wingId) {
  // The gun takes its look from a seat's record, so a temporary one is filled with just the skin
  // and the wing.
  SeatRecord appearance;
  appearance.skinId = skinId_ = skinId;
  appearance.wing.id = wingId;
  gun_.show(appearance, int(data().player.count(Grow::KELPORA_GROW_GUNMAX)));
}

void GunPreview::fire() {
  const CannonSkin* skin = tables().skins.getRecordById(skinId_);
  // An id without a record skips this shot, but the loop goes on.
  if (!skin) return;
  gun_.showRecoil();
  auto& bullet = addChild(make<Sprite>(skin->bulletImage + ".png"));
  bullet.setScale(skin->bulletScale);
  bullet.setRotation(-90);
  bullet.setPosition(0, 110);
  // The frames named below belong to this skin's sheet, so it is loaded before the animation is
  // made.
  pictures().loadSheet("game/effect/" + skin->bombAnim);
  const auto netAnimation =
      make<Animation>(skin->bombAnim + "_%02d.png", 0, 30, 1. / skin->bombFrameSpeed);
  // The reference to the bullet stays valid in the callback, because the bullet itself runs the
  // sequence and is removed only in its last step.
  bullet.runAction(sequence(moveBy(0.25, {0, 60}), call([&bullet, skin] {
                              bullet.setRotation(0);
                              bullet.setScale(skin->bombScale * 0.6f);
                            }),
                            animate(netAnimation), removeSelf()));
}
